#include "MobileGui.h"
#include "langs/Lang.h"
#include "screens/base/ScreenManager.h"
#include "support/EngineTest.h"
#include "sys/callManager/CallManager.h"
#include "sys/callManager/CallsHistoryManager.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "type/Screens.h"

#include <QImage>

namespace {
struct Tab {
    const ScreenClass* screen;
    const char* row; // of its list
};

class InnerListScreenTest : public EngineTest, public testing::WithParamInterface<Tab> {
protected:
    // Something stands in the middle of the screen.
    bool isSpinnerShown()
    {
        const QSize size = stage().size();
        const QImage middle = stage().image().copy(0, size.height() / 2 - 100, size.width(), 200);
        QImage blank = middle;
        blank.fill(middle.pixel(0, 0));
        return middle != blank;
    }
};
}

TEST_P(InnerListScreenTest, aListThatHasNotComeSaysWhy)
{
    MobileGui::centerScreen->setSize(stage().size().width(), stage().size().height());
    CallManager::init();
    CallsHistoryManager::init();
    ChannelsManager::init();
    signIn();
    server.tell("silent on");
    screens.show(*GetParam().screen);
    seconds(2);
    EXPECT_TRUE(isSpinnerShown());
    EXPECT_FALSE(sees(Lang::noInternetConnection));

    server.tell("silent off\naway 4");
    EXPECT_TRUE(until(Lang::noInternetConnection));
    EXPECT_TRUE(until(GetParam().row, 60)) << "a slow phone looks after its connection more rarely";
    EXPECT_FALSE(sees(Lang::noInternetConnection));
}

INSTANTIATE_TEST_SUITE_P(EachTab, InnerListScreenTest,
    testing::Values(Tab {&Screens::InnerChatScreen, "Anna Keller"}, Tab {&Screens::InnerChannelsScreen, "Market news"},
        Tab {&Screens::InnerCallsScreen, "Anna Keller"}, Tab {&Screens::InnerQuestionsScreen, "Who walks my dog"}),
    [](const auto& tab) { return tab.param.screen->name().toStdString(); });
