#include "sys/touchID/TouchIDManager.h"

#include "MobileGui.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/payments/PayTest.h"
#include "sys/payments/payCallID.h"
#include "type/Screens.h"

class TouchIDManagerTest : public PayTest {
protected:
    TouchIDManagerTest()
    {
        pose("ios");
        NativeExtensionController::init();
    }
    // They come with each password, and wait for other dialogs.
    void closeNews()
    {
        ASSERT_TRUE(waitFor(Screens::ScreenWebViewDialog));
        DialogManager::closeDialog();
    }
    // The server wants the password for it.
    QString askHistory()
    {
        server.tell("fail GET:money/history 2010 Password");
        const QString callID = payCallID();
        PayManager::callHistory(callID, 1);
        return callID;
    }
};

TEST_F(TouchIDManagerTest, aFingerGivesThePasswordOnceThenItIsTyped)
{
    signIn();
    enterPayments();
    PayManager::callPass(password);
    ASSERT_TRUE(waitFor(Screens::ScreenUseTouchIDDialog));
    EXPECT_FALSE(MobileGui::touchIDManager->useTouchID());
    answer(1);
    EXPECT_TRUE(MobileGui::touchIDManager->useTouchID());
    closeNews();

    const QString first = askHistory();
    ASSERT_TRUE(until("Touch the reader"));
    EXPECT_FALSE(dialog());
    tap("Touch the reader");
    EXPECT_TRUE(untilTrue([&] { return fateOf(first) == QStringList({"sent again", "answered"}); }));

    closeNews();

    // What the finger gave may have been wrong.
    askHistory();
    EXPECT_TRUE(waitFor(Screens::ScreenPayPassDialog));
}

TEST_F(TouchIDManagerTest, theNextUserStartsAnew)
{
    signIn();
    enterPayments();
    PayManager::callPass(password);
    ASSERT_TRUE(waitFor(Screens::ScreenUseTouchIDDialog));
    answer(1);
    signOut();
    EXPECT_FALSE(MobileGui::touchIDManager->useTouchID());
    EXPECT_EQ(MobileGui::touchIDManager->secret(), "");
}
