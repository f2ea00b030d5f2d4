/*
 * Plays a user of the complete app, who finds his way by the texts on the screen. start() builds
 * the app and waits until its first screen has settled; signIn() then goes through the login,
 * where nearly every tap waits for the text that shows its step has come.
 */
#include "support/AppTest.h"

#include "Main.h"
#include "MobileGui.h"
#include "screens/RootScreen.h"
#include "screens/base/ScreenManager.h"
#include "sys/auth/Auth.h"
#include "sys/store/Store.h"

void AppTest::start()
{
    m_main = make<Main>(&stage());
    EXPECT_TRUE(untilTrue([] {
        return MobileGui::centerScreen && MobileGui::centerScreen->currentScreen() && !MobileGui::centerScreen->busy();
    }));
}

void AppTest::signIn(const QString& phone)
{
    Store::save(Store::VAR_ROOT_SCREEN_TAB, RootScreen::CHATS_SCREEN_ID);
    ASSERT_TRUE(until("+41"));
    tap("Enter your phone...");
    seconds(0.5);
    type(phone);
    tap("Request code");
    ASSERT_TRUE(until("Information"));
    tap("Ok");
    ASSERT_TRUE(until("Verify code"));
    seconds(0.5);
    tap("Enter your 6 digit code...");
    seconds(0.5);
    type(LocalServer::code);
    tap("Verify code");
    // The key reads "web" until the login is through, so any other value means a session.
    EXPECT_TRUE(untilTrue([] { return Auth::key() != "web"; }));
    if (phone == QLatin1String(LocalServer::demoPhone))
        return;
    // Somebody new sees the introduction first.
    ASSERT_TRUE(until("Skip"));
    seconds(1);
    tap("Skip");
    seconds(1);
}
