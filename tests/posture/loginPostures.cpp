#include "Posture.h"

#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/dialogManager/DialogManager.h"

namespace {
// With the number of the last time, so that no keypad scrolls the form.
void askForCode(Phone& phone)
{
    phone.signOut();
    Auth::setMyPhone(LocalServer::demoPhone);
    phone.rest();
    phone.tap(Lang::BTN_REQUEST_CODE);
    EXPECT_TRUE(phone.untilTrue([] { return DialogManager::hasOpenedDialog; }));
    DialogManager::closeDialog(); // that it is on its way
}

void waitForCall(Phone& phone)
{
    askForCode(phone);
    phone.seconds(61);
}

const Posture rows[] = {
    {"number", &Phone::signOut},
    {"country",
        [](Phone& phone) {
            phone.signOut();
            phone.rest();
            phone.tap("+41");
        }},
    {"code", &askForCode},
    {"codeByCall", &waitForCall},
};
}

INSTANTIATE_TEST_SUITE_P(login, PostureTest, PostureTest::all(rows), &PostureTest::nameOf);
