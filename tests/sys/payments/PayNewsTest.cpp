/*
 * Checks when news and terms are shown and what closing them does, with the test server counting
 * the news fetched and marked as read.
 */
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayTest.h"
#include "type/Screens.h"

class PayNewsTest : public PayTest {
protected:
    int read() { return server.callsOf("POST:account/news/"); }
};

TEST_F(PayNewsTest, whoDoesNotAcceptTheTermsIsLoggedOut)
{
    signIn();
    enterPayments();
    PayManager::callPass(password);
    ASSERT_TRUE(waitFor(Screens::ScreenWebViewDialog));
    answer(0, "close");
    // The news closed above are marked as read; this second dialog is the terms.
    ASSERT_TRUE(waitFor(Screens::ScreenWebViewDialog));
    EXPECT_TRUE(untilTrue([&] { return read() == 1; }));
    EXPECT_FALSE(PayAPIManager::needSelectAPI);
    answer(0, "close");
    EXPECT_TRUE(PayAPIManager::needSelectAPI);
    seconds(1);
    EXPECT_FALSE(dialog());
    // Still one: closing the terms marks nothing as read.
    EXPECT_EQ(read(), 1);
}

TEST_F(PayNewsTest, newsWaitForTheDialogThatIsOpen)
{
    signIn();
    enterPayments();
    PayManager::callHistory("first", 1);
    ASSERT_TRUE(waitFor(Screens::ScreenPayPassDialog));
    PayManager::setInsidePaymentsScreenNow(false);
    // Leaving and entering again fetches the news while the password prompt is open.
    PayManager::setInsidePaymentsScreenNow(true);
    ASSERT_TRUE(untilTrue([&] { return server.callsOf("GET:account/news") == 1; }));
    seconds(1);
    EXPECT_EQ(dialog(), &Screens::ScreenPayPassDialog);
    answer(0);
    EXPECT_TRUE(waitFor(Screens::ScreenWebViewDialog));
}
