#pragma once

#include "Config.h"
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
    // It would cover everything. Each login asks for it.
    void readNoNews()
    {
        for (const char* house : {"europe", "swiss"})
            server.tell("answer " + QString(house) + "/account/news []");
    }
    void openPayments()
    {
        readNoNews();
        MobileGui::changeMainScreen(Screens::PaymentsScreen);
        seconds(1);
        if (until("Skip", 2)) { // new users are told what the bank offers
            tap("Skip");
            seconds(1);
        }
    }
    void logInTo(const QString& button)
    {
        ASSERT_TRUE(until(button)) << texts().join(" | ").toStdString();
        readNoNews();
        seconds(1);
        tap(button);
    }
    void enterPassword(const QString& password)
    {
        ASSERT_TRUE(until("Please enter Payments password"));
        readNoNews();
        seconds(1);
        type(password);
        seconds(0.5);
        tap("OK");
    }
    void back()
    {
        pressKey("back");
        seconds(1);
    }
    void enterWallets()
    {
        enterPayments();
        logInTo("Login to Payments account");
        ASSERT_TRUE(until("1234.56 EUR"));
        seconds(1);
    }
    void orderWallet()
    {
        const auto data = make<ScreenData>();
        data->backScreen = &Screens::PaymentsScreen;
        MobileGui::changeMainScreen(Screens::PaymentsCreateWalletScreen, data);
        tapOnce("Choose...");
        tapOnce("CHF");
        tap("Create");
        enterPassword("bank123");
    }
    // By the button at the right end of the top bar.
    void readAgain() { tap(stage().width() - Config::FINGER_SIZE() / 2.0, Config::TOP_BAR_HEIGHT() / 2.0); }
    // Once it has come up.
    void tapOnce(const QString& text)
    {
        ASSERT_TRUE(until(text)) << texts().join(" | ").toStdString();
        seconds(1);
        tap(text);
        seconds(1);
    }
};
