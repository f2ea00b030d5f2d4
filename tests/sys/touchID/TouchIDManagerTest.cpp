/*
 * Follows a payment password from the moment it is typed, through the offer to use the fingerprint
 * reader, to requests that the reader unlocks. The scripted server refuses a call for want of a
 * password, and the tests watch what happens to that call. The secret belongs to the selected bank
 * and ends with the session.
 */
#include "sys/touchID/TouchIDManager.h"

#include "MobileGui.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayTest.h"
#include "sys/payments/payCallID.h"
#include "type/Screens.h"

class TouchIDManagerTest : public PayTest {
protected:
    TouchIDManagerTest()
    {
        // The platform must be posed before the native extensions are set up for it.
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
        // Has the server fail the coming history call with its password error, so that the app
        // must supply the password and send the call again.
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
    // Being offered the reader is not enough; it is in use after the answer to the dialog.
    EXPECT_FALSE(MobileGui::touchIDManager->useTouchID());
    answer(1);
    EXPECT_TRUE(MobileGui::touchIDManager->useTouchID());
    closeNews();

    const QString first = askHistory();
    ASSERT_TRUE(until("Touch the reader"));
    // The reader is asked in place of the password dialog, not on top of it.
    EXPECT_FALSE(dialog());
    tap("Touch the reader");
    EXPECT_TRUE(untilTrue([&] { return fateOf(first) == QStringList({"sent again", "answered"}); }));

    closeNews();

    // What the finger gave may have been wrong.
    askHistory();
    // A second refusal must not go back to the reader with the same password.
    EXPECT_TRUE(waitFor(Screens::ScreenPayPassDialog));
}

TEST_F(TouchIDManagerTest, aChangedPasswordStaysWithItsBank)
{
    signIn();
    enterPayments();
    PayAPIManager::selectSwissAPI();
    PayManager::callPass(password);
    ASSERT_TRUE(waitFor(Screens::ScreenUseTouchIDDialog));
    answer(2);
    // Holding the answer leaves time to select the other bank while the change is under way.
    server.tell("hold POST:swiss/account/password");
    const QString callID = payCallID();
    PayManager::callChangePassword(password, "river45", callID);
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("POST:swiss/account/password") == 1; }));
    PayAPIManager::selectEuropeAPI();
    server.tell("release");
    ASSERT_TRUE(untilTrue([&] { return fateOf(callID) == QStringList("answered"); }));
    // The new password must not land with the bank that happens to be selected when the answer
    // arrives.
    EXPECT_EQ(MobileGui::touchIDManager->secret(), "");
    PayAPIManager::selectSwissAPI();
    EXPECT_EQ(MobileGui::touchIDManager->secret(), "river45");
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
