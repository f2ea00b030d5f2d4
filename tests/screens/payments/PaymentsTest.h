#pragma once

#include "MobileGui.h"
#include "platform/Clock.h"
#include "support/AppTest.h"
#include "type/Screens.h"

#include <QDateTime>

// The payments, as a customer uses them.
class PaymentsTest : public AppTest {
protected:
    // The payments servers refuse a phone whose clock is wrong.
    PaymentsTest() { Clock::setManual(QDateTime::currentMSecsSinceEpoch()); }

    void enterPayments(const QString& phone = "791234567")
    {
        start();
        signIn(phone);
        openPayments();
    }
    // No news comes in between.
    void openPayments()
    {
        server.tell("fail europe/account/news 5000 Closed");
        server.tell("fail swiss/account/news 5000 Closed");
        MobileGui::changeMainScreen(Screens::PaymentsScreen);
        seconds(1);
    }
    void logInTo(const QString& button)
    {
        ASSERT_TRUE(until(button));
        seconds(1);
        tap(button);
    }
    void enterWallets()
    {
        enterPayments();
        logInTo("Login to Payments account");
        ASSERT_TRUE(until("1234.56 EUR"));
        seconds(1);
    }
    void enterPassword(const QString& password)
    {
        ASSERT_TRUE(until("Please enter Payments password"));
        seconds(1);
        type(password);
        seconds(0.5);
        tap("OK");
    }
    // The user taps what comes up.
    void tapOnce(const QString& text)
    {
        ASSERT_TRUE(until(text));
        seconds(1);
        tap(text);
        seconds(1);
    }
    void back()
    {
        pressKey("back");
        seconds(1);
    }
};
