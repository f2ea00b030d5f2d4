/*
 * Checks how payment records are read from JSON: accounts that are updated piece by piece,
 * one-click settings, cards, tip limits and the names of transfer types. No server takes part;
 * each test hands in its JSON or its text directly and looks at the resulting values.
 */
#include "sys/payments/PayLimits.h"
#include "sys/payments/vo/AccountInfoVO.h"
#include "sys/payments/vo/PayCards.h"
#include "type/TransferType.h"

#include "support/StageTest.h"
#include "utils/Json.h"

namespace {
QJsonValue json(const char* text) { return Json::parse(QString::fromUtf8(text)); }
}

TEST(PayRecordsTest, aWalletKeepsItsRecordAndWhatAReplyLeavesOutStays)
{
    const auto account = make<AccountInfoVO>();
    account->update(json(R"({"FIRST_NAME":"Demo","settings":{"PWP_ENABLED":"1"},"yourcard-withdrawal":"0","accounts":[
        {"ACCOUNT_NUMBER":"0003004005000018","BALANCE":"5.00"},{"ACCOUNT_NUMBER":"2"}]})")
                        .toObject());
    const auto wallet = account->accounts.at(0);
    // Set by hand, so that the update below can show what happens to a field the server doesn't
    // mention.
    wallet->set("DESCRIPTION", "mine");
    account->update(
        json(R"({"accounts":[{"ACCOUNT_NUMBER":"3"},{"ACCOUNT_NUMBER":"0003004005000018","BALANCE":"4.00"}]})")
            .toObject());
    // Wallets are matched by ACCOUNT_NUMBER and not by position: the record moves from place 0 to
    // place 1 and stays the same object.
    EXPECT_EQ(account->accounts.at(1), wallet);
    EXPECT_EQ(wallet->text("BALANCE"), "4.00");
    // Within a wallet the new data replaces the old entirely, so the missing DESCRIPTION is gone.
    // Fields of the account itself, such as FIRST_NAME below, stay when a reply leaves them out.
    EXPECT_EQ(wallet->text("DESCRIPTION"), "");
    EXPECT_EQ(account->FIRST_NAME, "Demo");
    EXPECT_TRUE(account->setting->PWP_ENABLED());
    EXPECT_TRUE(account->yourcard_withdrawal);
    // A wallet that is no longer in the list can't be found any more.
    EXPECT_FALSE(account->wallet("2"));

    // Not a number until a reply brings a limit, which keeps "unknown" apart from a limit of 0.
    EXPECT_TRUE(std::isnan(account->LIMIT_AMOUNT));
    account->update(
        json(R"({"LIMIT_AMOUNT":"100.5","pointers":[1],"ppcard_plastic_currencies":{"EUR":1}})").toObject());
    EXPECT_EQ(account->LIMIT_AMOUNT, 100.5);
    EXPECT_EQ(account->pointers.size(), 1);
    EXPECT_TRUE(account->ppcard_plastic_currencies.contains("EUR"));
}

TEST(PayRecordsTest, oneClickSettings)
{
    // Only a setting that is null as a whole counts as empty; null in its fields doesn't. A limit
    // may come as text and loses its fraction, so "7.9" gives 7, and -1 falls back to the maximum.
    struct Case {
        const char* setting;
        bool enabled, empty;
        int limit;
    };
    // Without a limit of his own the server's maximum holds: 0 while nothing is loaded.
    for (const auto& [setting, enabled, empty, limit] : std::initializer_list<Case> {
             {R"({"PWP_ENABLED":"1","PWP_LIMIT_AMOUNT":20})", true, false, 20},
             {R"({"PWP_ENABLED":true,"PWP_LIMIT_AMOUNT":-1})", true, false, 0},
             {R"({"PWP_ENABLED":"0","PWP_LIMIT_AMOUNT":null})", false, false, 0},
             {R"({"PWP_ENABLED":null,"PWP_LIMIT_AMOUNT":"7.9"})", false, false, 7},
             {"null", false, true, 0},
         }) {
        const auto record = make<SettingPWP>(json(setting));
        EXPECT_EQ(record->PWP_ENABLED(), enabled) << setting;
        EXPECT_EQ(record->PWP_IS_EMPTY(), empty) << setting;
        EXPECT_EQ(record->PWP_LIMIT_AMOUNT(), limit) << setting;
    }
}

TEST(PayRecordsTest, cardsComeBareOrWithMore)
{
    // A bare array is taken as the list of cards; an object can bring orders and the activation
    // flag along.
    EXPECT_EQ(PayCards::of(json(R"([{"id":1},{"id":2}])"))->cards.size(), 2u);
    const auto all = PayCards::of(json(R"({"cards":[{"id":1}],"card_orders":[{"id":9}],"show_activate":true})"));
    EXPECT_EQ(all->cards.at(0)->text("id"), "1");
    EXPECT_EQ(all->orders.at(0)->text("id"), "9");
    EXPECT_TRUE(all->showActivate);
}

TEST(PayRecordsTest, tipsHaveLimitsByCurrencyAndKind)
{
    EXPECT_EQ(PayLimits::getTipsLimitMinForCurrency("EUR", "private"), 0.1);
    EXPECT_EQ(PayLimits::getTipsLimitMinForCurrency("JPY", "public"), 330);
    EXPECT_EQ(PayLimits::getTipsLimitMaxForCurrency("jpy", "public"), 100);
}

TEST(PayRecordsTest, typesHaveNamesInAnyCapitals)
{
    // Capitals don't matter for the search, and the result has those of the name that is kept, not
    // those of the input.
    EXPECT_EQ(TransferType::getTextByType("Outgoing transfer"), "Outgoing Transfer");
    EXPECT_EQ(TransferType::getTextByType("prepaid card order"), "Prepaid Card Order");
    EXPECT_EQ(TransferType::getTextByType("Tax fee"), "Tax fee");
}
