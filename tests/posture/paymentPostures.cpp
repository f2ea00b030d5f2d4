#include "Posture.h"

#include "MobileGui.h"
#include "langs/Lang.h"
#include "screens/payments/PaymentsScreen.h"
#include "type/Screens.h"
#include "vo/screen/PaymentsScreenData.h"

namespace {
// News of the bank would cover everything; each login asks for them.
void openPayments(Phone& phone)
{
    phone.tell("answer europe/account/news []");
    MobileGui::changeMainScreen(Screens::PaymentsScreen);
    phone.rest();
    if (phone.sees(Lang::loginToEuropeButton))
        phone.tap(Lang::loginToEuropeButton);
    phone.rest();
}

auto tab(const char* id)
{
    return [id](Phone& phone) {
        openPayments(phone);
        PaymentsScreen::showInnerScreen(id, make<PaymentsScreenData>());
    };
}

auto page(const ScreenClass& screen)
{
    return [&screen](Phone& phone) {
        openPayments(phone);
        MobileGui::changeMainScreen(screen);
    };
}

const Posture rows[] = {
    {"wallets", tab(PaymentsScreen::TAB_HOME)},
    {"sendMoney", tab(PaymentsScreen::TAB_SENDMONEY)},
    {"changePassword", page(Screens::PaymentsSettingsChangePassScreen),
        {{"password\" stands at", "the form stays where it was scrolled to the field in use"}}},
};
}

INSTANTIATE_TEST_SUITE_P(payment, PostureTest, testing::ValuesIn(rows), &PostureTest::nameOf);
