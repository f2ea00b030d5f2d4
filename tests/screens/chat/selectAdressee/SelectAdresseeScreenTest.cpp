#include "screens/chat/selectAdressee/SelectAdresseeScreen.h"

#include "MobileGui.h"
#include "screens/base/ScreenManager.h"
#include "support/EngineTest.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"
#include "vo/screen/ChatScreenData.h"

namespace {
class SelectAdresseeScreenTest : public EngineTest {
protected:
    SelectAdresseeScreenTest()
    {
        pose("android", 320, {720, 1280});
        MobileGui::centerScreen->setSize(720, 1280);
        signIn();
        loadList();
        SelectAdresseeScreen::init();
    }
    void choose()
    {
        ChatNeighbours::chooseAddressee([this](const ChatNeighbours::Addressee& addressee) {
            answers += addressee.chatUID + addressee.userUIDs.join(' ');
        });
        ASSERT_TRUE(until("Forward to:"));
        seconds(1);
    }
    QStringList answers {};
};
}

TEST_F(SelectAdresseeScreenTest, givesAChatOrAPersonOnce)
{
    choose();
    tap("Partner");
    tap("Partner");
    seconds(1);
    ASSERT_EQ(answers.size(), 1);
    EXPECT_EQ(answers[0], ChatManager::getChatWithUsersList({"u2000"})->uid());
}

TEST_F(SelectAdresseeScreenTest, newsRightAfterTheTapDontLoseIt)
{
    choose();
    tap("Partner");
    ChatManager::S_LATEST.invoke();
    seconds(1);
    EXPECT_EQ(answers.size(), 1);
}

TEST_F(SelectAdresseeScreenTest, backLeadsToTheChatWithoutAnAnswer)
{
    const auto chat = open();
    const auto left = make<ChatScreenData>();
    left->chatUID = chat->uid();
    MobileGui::changeMainScreen(Screens::ChatScreen, left);
    seconds(1);
    choose();
    MobileGui::S_BACK_PRESSED.invoke();
    EXPECT_TRUE(untilTrue([&] { return screens.shown() == "ChatScreen " + chat->uid(); }))
        << "once its settings are read";
    EXPECT_TRUE(answers.isEmpty());
}
