/*
 * Drives the sign-in pages as a user would, by tapping and typing at what stands on the screen,
 * and checks what is shown afterwards. A local server answers, and server.tell() makes it refuse,
 * slow down or hold its answers; such an order is given before the tap whose request it is meant
 * for. Tests about the code call start() and then enterCodeEntry(), which walks from the phone
 * number to the page for the six digits.
 */
#include "support/AppTest.h"

#include "platform/TextField.h"
#include "platform/simulator/PhoneSide.h"
#include "sys/auth/Auth.h"

class LoginTest : public AppTest {
protected:
    // Needs a started app and leaves one auth.requestCode call behind, with its alert closed. An
    // ASSERT macro returns from the function it stands in, so this helper has to return void.
    void enterCodeEntry()
    {
        ASSERT_TRUE(until("+41"));
        tap("Enter your phone...");
        seconds(0.4);
        type("0041791234567");
        EXPECT_TRUE(sees("0041791234567"));
        tap("Request code");
        ASSERT_TRUE(until("Verification code has been sent"));
        EXPECT_TRUE(server.log().contains("41791234567")) << server.log().toStdString();
        tap("Ok");
        ASSERT_TRUE(until("Enter your 6 digit code..."));
        seconds(0.4);
    }
};

TEST_F(LoginTest, aWrongCodeLeavesTheUserWhereHeWas)
{
    server.tell("expect Wrong code");
    start();
    enterCodeEntry();
    tap("Verify code");
    ASSERT_TRUE(until("Please enter 6 digit code first."));
    tap("Ok"); // and what lies below is there for the next tap
    tap("Enter your 6 digit code...");
    seconds(0.4);
    type("000000");
    tap("Verify code");
    ASSERT_TRUE(until("Wrong code or device"));
    tap("Ok");
    seconds(0.5);
    EXPECT_TRUE(sees("Resend code"));
    // "web" is the key of somebody not signed in; the test of the message with the code waits for
    // it to change.
    EXPECT_EQ(Auth::key(), "web");
}

TEST_F(LoginTest, theCountryIsFoundOnceThereIsAConnection)
{
    server.tell("fail geo.locate io");
    start();
    seconds(1);
    // With the lookup failed there is a prompt instead of a prefix. Nothing is tapped before the
    // next line, so the app has to find the country by itself.
    EXPECT_TRUE(sees("Select your country code...") && !sees("+41"));
    EXPECT_TRUE(until("+41"));
}

TEST_F(LoginTest, cancelGoesBackToTheNumberAndALateAnswerDoesNotReturn)
{
    start();
    enterCodeEntry();
    server.tell("slow 700");
    tap("Resend code");
    tap("Cancel");
    // The late answer still shows its alert, but closing that must not bring the code page back.
    ASSERT_TRUE(until("Verification code has been sent"));
    tap("Ok");
    seconds(0.5);
    EXPECT_TRUE(sees("Request code"));
    EXPECT_TRUE(sees("791234567")) << "the number comes back";
    EXPECT_FALSE(sees("Verify code"));
}

TEST_F(LoginTest, aLateRefusalEndsNoNewRequest)
{
    start();
    enterCodeEntry();
    server.tell("slow 1500");
    server.tell("fail auth.requestCode sms..04 Too soon");
    tap("Resend code");
    tap("Cancel");
    seconds(0.5);
    tap("Request code");
    // This refusal belongs to the cancelled request. The one sent after it is still under way and
    // has to reach the code page all the same.
    ASSERT_TRUE(until("Authorization error"));
    tap("Ok");
    EXPECT_TRUE(until("Enter your 6 digit code..."));
}

TEST_F(LoginTest, lateAnswersStayOnTheLogin)
{
    start();
    enterCodeEntry();
    server.tell("hold auth.requestCode");
    tap("Resend code");
    tap("Enter your 6 digit code...");
    seconds(0.4);
    type(LocalServer::code);
    tap("Verify code");
    ASSERT_TRUE(untilTrue(&Auth::hasSession));
    server.tell("release");
    // until() has to run out here, so a pass takes the full two seconds.
    EXPECT_FALSE(until("Verification code has been sent", 2));
}

TEST_F(LoginTest, aCodeIsSentAgainOnceAMinute)
{
    start();
    enterCodeEntry();
    tap("Resend code");
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("auth.requestCode") == 2; }));
    ASSERT_TRUE(until("Verification code has been sent"));
    tap("Ok");
    seconds(0.5);
    tap("Resend code");
    seconds(2);
    tap("Resend code(58)");
    seconds(60);
    // Two taps have followed the second request, and neither may have sent a third.
    EXPECT_EQ(server.callsOf("auth.requestCode"), 2);
    tap("Resend code");
    EXPECT_TRUE(untilTrue([this] { return server.callsOf("auth.requestCode") == 3; }));
}

TEST_F(LoginTest, theMessageWithTheCodeSignsIn)
{
    pose("android");
    start();
    enterCodeEntry();
    EXPECT_TRUE(PhoneSide::current()->receiveSms("123456 is your code for Morvane"));
    EXPECT_TRUE(untilTrue([] { return Auth::key() != "web"; }));
}

TEST_F(LoginTest, aCallIsOfferedAfterAMinute)
{
    start();
    enterCodeEntry();
    EXPECT_TRUE(sees("You can request call in"));
    seconds(58);
    EXPECT_TRUE(sees("You can request call in"));
    // 58 and 62 seconds lie on either side of the minute.
    seconds(4);
    EXPECT_TRUE(sees("Request call"));
    EXPECT_FALSE(sees("You can request call in"));
}

TEST_F(LoginTest, theBackKeyAsksAndClosesWhatLiesAbove)
{
    start();
    ASSERT_TRUE(until("+41"));
    seconds(0.5);
    tap("+41");
    ASSERT_TRUE(until("Select country"));
    seconds(0.5);
    pressKey("back");
    seconds(0.5);
    EXPECT_FALSE(sees("Select country"));
    EXPECT_TRUE(sees("Request code"));
    pressKey("back");
    ASSERT_TRUE(until("Are you sure"));
    // A back key pressed at the question takes the question away, as it did with the list of
    // countries.
    pressKey("back");
    seconds(0.5);
    EXPECT_FALSE(sees("Are you sure"));
}

TEST_F(LoginTest, aTurnedPhoneStillShowsWhereToGoOn)
{
    start();
    ASSERT_TRUE(until("+41"));
    stage().resize({int(stage().height()), int(stage().width())});
    seconds(0.5);
    tap("Enter your phone...");
    seconds(0.4);
    type("791234567");
    tap("Request code");
    EXPECT_TRUE(until("Verification code has been sent"));
}

TEST_F(LoginTest, aboveTheKeypadOfALowScreenTheNumberIsSeen)
{
    pose("android", 240, {800, 470});
    start();
    ASSERT_TRUE(until("+41"));
    tap("Enter your phone...");
    seconds(0.7);
    const auto field = stage().focus();
    ASSERT_TRUE(field);
    // A negative top would put the field's surroundings beyond the upper edge of the stage.
    EXPECT_GE(field->parent()->measure(&stage()).top(), 0);
}
