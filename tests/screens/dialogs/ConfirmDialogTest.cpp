#include "DialogTest.h"

#include "gui/button/LinkButton.h"
#include "gui/components/ScrollPanel.h"
#include "screens/base/ScreenFactory.h"
#include "screens/dialogs/newDialogs/ConfirmDialogBase.h"
#include "type/Screens.h"

namespace {
constexpr ScreenClass kind {"ConfirmDialog", &Screens::BaseScreen};

QStringList story;

class ConfirmDialog : public ConfirmDialogBase {
public:
    void allow(bool ok) { enableButtons(ok); }

protected:
    void createView() override
    {
        ConfirmDialogBase::createView();
        link = make<LinkButton>(20);
        link->tapCallback = bind<&ConfirmDialog::onLink>(this);
        scrollPanel->addObject(std::shared_ptr<Node>(link));
        enableButtons(false);
    }
    void drawView() override
    {
        link->draw("Show statistics", componentsWidth());
        ConfirmDialogBase::drawView();
    }
    void activateScreen() override
    {
        ConfirmDialogBase::activateScreen();
        link->activate();
    }
    void onOkTap() override { story += "ok"; }
    void onLink()
    {
        story += "link";
        allow(true);
    }

private:
    std::shared_ptr<LinkButton> link {};
};
}

TEST_F(DialogTest, okWaitsUntilThereIsSomethingToConfirm)
{
    ScreenFactory::add(kind, &ScreenFactory::makerOf<ConfirmDialog>);
    const auto data = make<DialogData>();
    data->title = "Secret mode";
    data->callback = [](int code, const QString&, const QString&) { story += QString::number(code); };
    DialogManager::showDialog(kind, data);
    wait();
    EXPECT_EQ(centre("OK").y(), centre("CANCEL").y());
    EXPECT_GT(centre("OK").x(), centre("CANCEL").x());
    tap("OK");
    const QPointF link = centre("Show statistics");
    tap(link.x(), link.y() + 25);
    tap("OK");
    tap("CANCEL");
    EXPECT_EQ(story, (QStringList {"link", "ok", "0"}));
    wait();
    EXPECT_FALSE(DialogManager::hasOpenedDialog);
}
