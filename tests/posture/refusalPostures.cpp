/*
 * Brings the app to states in which the server has just refused what was typed, and hands them as
 * named rows to the shared posture suite. Each row is a function that gets a Phone, scripts the
 * refusal through tell() and only then makes the request.
 */
#include "Posture.h"

#include "langs/Lang.h"
#include "sys/payments/PayManager.h"
#include "sys/promocodes/ReferralProgram.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/softKeyboard/Keyboard.h"
#include "type/Screens.h"

// What was typed has been refused.
namespace {
using Open = std::function<void(Phone&)>;

// --- The payment password ---

void mistypePassword(Phone& phone)
{
    phone.openPayments();
    phone.tell("expect Wrong password");
    // Scripted before the account is asked for, because the refusal has to be the answer to the
    // next call.
    phone.tell("fail GET:account 2010 Password");
    PayManager::callGetAccountInfo();
    EXPECT_TRUE(phone.until(Lang::forgotPassword));
    phone.rest();
    phone.type("wrong1");
    Keyboard::close(); // on a phone that lies on its side there is no button beside it
    phone.rest();
    phone.tap(Lang::textOk);
    EXPECT_TRUE(phone.until(Lang::btnTryAgain));
}

void mistypeAndTryAgain(Phone& phone)
{
    mistypePassword(phone);
    phone.rest();
    phone.tap(Lang::btnTryAgain);
    EXPECT_TRUE(phone.until(Lang::forgotPassword));
}

// --- The code of a friend ---

Open code(const ScreenClass& screen)
{
    // The lambda keeps a reference, and rows holds it for the whole run, so the ScreenClass passed
    // in must live as long.
    return [&screen](Phone& phone) {
        phone.tell("expect Unknown promo code");
        ServiceScreenManager::showScreen(ServiceScreenManager::TYPE_SCREEN, screen);
        phone.rest();
        ReferralProgram::sendCode("ZZZ999");
        phone.rest();
    };
}

const Posture rows[] = {
    {"payPassword", &mistypePassword},
    {"payPasswordAgain", &mistypeAndTryAgain},
    {"promocodeScreen", code(Screens::EnterPromocodeScreen)},
};
}

INSTANTIATE_TEST_SUITE_P(refusal, PostureTest, PostureTest::all(rows), &PostureTest::nameOf);
