/*
 * Leads the phone to the forms, lists and cards of the payments, one posture to a row, for
 * PostureTest to look at. tab(), form(), page(), picker(), card() and after() don't open anything
 * themselves: they return the function that will, with the phone as its argument. Such a function
 * opens the payments first, then the wanted screen, and where the bank may ask for the password,
 * enterPassword() answers. Wallets, cards and past payments come from what PayManager has
 * received, so these ways check that there is one before they show it.
 */
#include "Posture.h"

#include "MobileGui.h"
#include "langs/Lang.h"
#include "screens/payments/PayPicker.h"
#include "screens/payments/PaymentsScreen.h"
#include "screens/payments/settings/PaymentsSettingsWebViewScreen.h"
#include "sys/payments/PayConfig.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayPassPrompt.h"
#include "sys/payments/payCallID.h"
#include "sys/softKeyboard/Keyboard.h"
#include "type/Screens.h"
#include "vo/screen/CardScreenData.h"
#include "vo/screen/PaymentsScreenData.h"

namespace {
// The bank of the test has to know it: it is typed at the prompt, and again as the current
// password in chooseWeakPassword().
constexpr const char* password = "bank123";

void openServers(Phone& phone) { phone.openServers(); }

// The bank asks for it once in each session.
void enterPassword(Phone& phone)
{
    // The prompt may come a little late, so the screen rests before it is looked for. No OK in
    // sight counts as no prompt, and nothing is typed.
    phone.rest();
    if (!phone.sees(Lang::textOk))
        return;
    phone.type(password);
    phone.tap(Lang::textOk);
    phone.closeDialogs();
}

auto tab(const char* id)
{
    return [id](Phone& phone) {
        phone.openPayments();
        PaymentsScreen::showInnerScreen(id, make<PaymentsScreenData>());
        enterPassword(phone);
    };
}

// Another form below the same tab.
auto form(const char* id, std::vector<LangText> way)
{
    // The choices are copied into the function, since the parameter is gone by the time the
    // posture runs. They are tapped in order: depositByOwnCard takes the bank transfer first, then
    // the own cards.
    return [=](Phone& phone) {
        tab(id)(phone);
        for (const LangText choice : way) { // its neighbour brings one into sight
            phone.rest();
            phone.tap(choice);
        }
        enterPassword(phone);
    };
}

void protectMoney(Phone& phone)
{
    tab(PaymentsScreen::TAB_SENDMONEY)(phone);
    // The field has to be in sight before it can be tapped. Going back to the top afterwards gives
    // the posture a fixed place to start from.
    phone.scrollTo(Lang::notSet);
    phone.tap(Lang::notSet);
    phone.scrollToTop();
}

auto page(const ScreenClass& screen, std::shared_ptr<ScreenData> (*makeData)() = nullptr)
{
    return [=, &screen](Phone& phone) {
        phone.openPayments();
        // Without a maker the screen gets no data at all. With one, the data is made now, when the
        // posture runs, and not with the table.
        MobileGui::changeMainScreen(screen, makeData ? makeData() : nullptr);
        enterPassword(phone);
    };
}

auto picker(void (*pick)())
{
    return [pick](Phone& phone) {
        phone.openPayments();
        pick();
    };
}

void openWallet(Phone& phone)
{
    phone.openPayments();
    // The first test guards the second, and both guard front(), which must not be called on an
    // empty list. If they fail, the function ends here.
    ASSERT_TRUE(PayManager::accountInfo() && !PayManager::accountInfo()->accounts.empty());
    MobileGui::changeMainScreen(Screens::PaymentsWalletDetailsScreen, PayManager::accountInfo()->accounts.front());
    enterPassword(phone);
}

void openNewest(Phone& phone, bool (*isWanted)(const PayRecord&))
{
    phone.openPayments();
    std::shared_ptr<PayRecord> payment;
    // Lives as long as this call. The handler bound to it refers to the locals payment and
    // isWanted, so it must not run once the function has returned.
    const auto keep = make<Object>();
    // Added before the history is asked for, so that the answer can't be missed.
    PayManager::S_HISTORY.add(bound(keep.get(), [&](const QString&, const QJsonValue& data) {
        const auto all = PayRecord::list(data["data"]);
        const auto found = std::ranges::find_if(all, [&](const auto& one) { return isWanted(*one); });
        // Takes the first match in the order of the bank. An answer without one leaves null, and
        // the wait below goes on.
        payment = found == all.end() ? nullptr : *found;
    }));
    PayManager::callHistory(payCallID(), 1);
    // The password comes between the question and the wait, because the bank may hold its answer
    // back until it has it.
    enterPassword(phone);
    ASSERT_TRUE(phone.untilTrue([&payment] { return payment != nullptr; }));
    MobileGui::changeMainScreen(Screens::PaymentsTransactionDetailsScreen, payment);
}

void openPayment(Phone& phone)
{
    openNewest(phone, [](const PayRecord&) { return true; });
}

void type(Phone& phone, LangText field, const char* text)
{
    phone.scrollTo(field);
    phone.tap(field);
    phone.rest();
    phone.type(text);
    Keyboard::close(); // on a phone that lies on its side there is no button beside it
    phone.rest();
}

// Its sender has protected the transfer.
void mistypeCode(Phone& phone)
{
    // Not simply the newest payment, but the first that carries this field; the others have no
    // code to mistype.
    openNewest(phone, [](const PayRecord& one) { return one.has("CODE_SECURED"); });
    phone.rest();
    type(phone, Lang::enterSecurityCode, "wrong");
    phone.tap(Lang::textOk);
    EXPECT_TRUE(phone.until("Wrong security code"));
}

// The bank wants another one, but not this one.
void chooseWeakPassword(Phone& phone)
{
    phone.openPayments();
    PayPassPrompt::openChange();
    phone.rest();
    type(phone, Lang::TEXT_ENTER_CURR_PASS, password);
    // Typed twice alike, so that the alert is about the password itself and not about two that
    // differ.
    type(phone, Lang::TEXT_ENTER_NEW_PASS, "111111");
    type(phone, Lang::TEXT_REPEAT_NEW_PASS, "111111");
    phone.tap(Lang::CHANGE);
    EXPECT_TRUE(phone.until(Lang::textAlert));
}

auto card(const std::shared_ptr<PayCards>& (*cards)(), const ScreenClass& screen)
{
    // cards is a function, called after the tab has opened, so it sees what has arrived by then.
    // ASSERT_TRUE returns from the lambda, which therefore must not return a value.
    return [=, &screen](Phone& phone) {
        tab(PaymentsScreen::TAB_CARDS)(phone);
        ASSERT_TRUE(cards() && !cards()->cards.empty());
        MobileGui::changeMainScreen(screen, make<CardScreenData>(cards()->cards.front()));
    };
}

void chooseOwnCard(Phone& phone)
{
    tab(PaymentsScreen::TAB_CARDS)(phone);
    ASSERT_TRUE(PayManager::cachedCardsDataMyCard());
    // The choice leads nowhere; the picker just has to stand open.
    PayPicker::ownCard(PayManager::cachedCardsDataMyCard()->cards, [](const std::shared_ptr<PayRecord>&) {});
}

std::shared_ptr<ScreenData> terms()
{
    const auto data = make<WebPageData>();
    data->url = PayConfig::TERMS_URL();
    data->title = Lang::termsAndConditions;
    return data;
}

// Once another tab has asked for the password, the bank's next answer is this one.
auto after(const char* order, const char* id)
{
    return [=](Phone& phone) {
        // Compares the texts, not the pointers. The first tab has to be another than the wanted
        // one: historyEmpty goes through the cards, cardsEmpty through the history.
        const bool isHistory = id == QLatin1String(PaymentsScreen::TAB_HISTORY);
        tab(isHistory ? PaymentsScreen::TAB_CARDS : PaymentsScreen::TAB_HISTORY)(phone);
        // Told after the first tab is done and before the wanted one asks; any earlier, the first
        // tab could use up the prepared answer.
        phone.tell(order);
        PaymentsScreen::showInnerScreen(id, make<PaymentsScreenData>());
    };
}

// Expected complaints stand behind the opener, with the reason why they may pass. The functions in
// the table are made when the program starts, but touch the phone only when their posture runs.
const Posture rows[] = {
    {"servers", &openServers},
    {"wallets", tab(PaymentsScreen::TAB_HOME)},
    {"wallet", &openWallet},
    {"newWallet", page(Screens::PaymentsCreateWalletScreen)},
    {"sendMoney", tab(PaymentsScreen::TAB_SENDMONEY)},
    {"deposit", tab(PaymentsScreen::TAB_DEPOSIT)},
    {"withdrawal", tab(PaymentsScreen::TAB_WITHDRAWAL)},
    {"ownTransfer", tab(PaymentsScreen::TAB_INTERNALTRANSFER)},
    {"sendMoneyToWallet", form(PaymentsScreen::TAB_SENDMONEY, {Lang::TEXT_WALLET})},
    {"protectedMoney", &protectMoney, {{"differs within", "the scroll bar goes once it was scrolled"}}},
    {"depositByBank", form(PaymentsScreen::TAB_DEPOSIT, {Lang::bank_transfer})},
    {"depositByOwnCard", form(PaymentsScreen::TAB_DEPOSIT, {Lang::bank_transfer, Lang::TEXT_MY_CARDS})},
    {"withdrawalToCard", form(PaymentsScreen::TAB_WITHDRAWAL, {Lang::TEXT_PREPAID_CARD})},
    {"withdrawalToOwnCard", form(PaymentsScreen::TAB_WITHDRAWAL, {Lang::TEXT_PREPAID_CARD, Lang::TEXT_MY_CARDS})},
    {"ownCards", form(PaymentsScreen::TAB_CARDS, {Lang::TEXT_MY_CARDS})},
    {"history", tab(PaymentsScreen::TAB_HISTORY), {{"does not reach it", "the filters scroll away below the bar"}}},
    {"historyEmpty",
        after("answer europe/money/history {\"data\": [], \"page_count\": 0}", PaymentsScreen::TAB_HISTORY)},
    {"historyRefused", after("fail europe/money/history 5000 Closed today", PaymentsScreen::TAB_HISTORY)},
    {"cardsEmpty", after("fail GET:europe/account/cards 3801 No cards", PaymentsScreen::TAB_CARDS)},
    {"cardsRefused", after("fail GET:europe/account/cards 5000 Closed today", PaymentsScreen::TAB_CARDS)},
    {"payment", &openPayment},
    {"wrongSecurityCode", &mistypeCode},
    {"cards", tab(PaymentsScreen::TAB_CARDS)},
    {"newCard", page(Screens::PaymentsCreateCardScreen)},
    {"newPlasticCard",
        [](Phone& phone) {
            // page() returns the function, and the second pair of brackets runs it at once. The
            // tap then changes the form that it has opened.
            page(Screens::PaymentsCreateCardScreen)(phone);
            phone.rest();
            phone.tap(Lang::TEXT_PLASTIC_CARD);
        }},
    {"card", card(&PayManager::cachedCardsData, Screens::PaymentsCardDetailsScreenNew),
        {{"differs within", "the scroll bar was drawn while the buttons were growing"}}},
    {"cardPayments", card(&PayManager::cachedCardsData, Screens::PaymentsCardTransactionsScreen),
        {{"/20", "the last payment was made this second"}}},
    {"ownCard", card(&PayManager::cachedCardsDataMyCard, Screens::PaymentsMyCardDetailsScreenNew)},
    {"questionnaire", page(Screens::PaymentsQENLimitsScreen)},
    {"settings", page(Screens::PaymentsSettingsScreen)},
    {"personalDetails", page(Screens::PaymentsSettingsPersonalDetailsScreen)},
    {"limits", page(Screens::PaymentsSettingsVerificationLimitsScreen)},
    {"emptySettings", page(Screens::PaymentsBaseScreenTemplete)},
    {"oneClick", page(Screens::PaymentsSettingsOneClickScreen)},
    {"changePassword", page(Screens::PaymentsSettingsChangePassScreen),
        {{"stands at", "the form stays where it was scrolled to the field in use"}}},
    {"weakPassword", &chooseWeakPassword},
    {"terms", page(Screens::PaymentsSettingsWebViewScreen, &terms)},
    {"chooseOwnCard", &chooseOwnCard},
    {"chooseWallet", picker([] { PayPicker::wallet([](const std::shared_ptr<PayRecord>&) {}); })},
    {"chooseCurrency", picker([] { PayPicker::currency([](const QString&) {}); })},
};
}

INSTANTIATE_TEST_SUITE_P(payment, PostureTest, PostureTest::all(rows), &PostureTest::nameOf);
