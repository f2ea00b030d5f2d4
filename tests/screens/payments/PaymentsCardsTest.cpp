/*
 * Drives the cards tab of the payments against a scripted test server, and checks how a reply is
 * sorted into the sections of the list. The fixture logs in and waits for the card 1234, so its
 * tests start on a filled list. Orders to the server (hold, cut, late, fail) change the fate of
 * later requests, so they are given before the tap or step that sends one. Two tests use
 * PaymentsTest directly, because they need the time before the password was accepted.
 */
#include "langs/Lang.h"
#include "platform/Settings.h"
#include "programs.h"
#include "screens/payments/PayPicker.h"
#include "screens/payments/PaymentsScreen.h"
#include "screens/payments/PaymentsTest.h"
#include "screens/payments/card/CardSections.h"
#include "sys/payments/CardStatic.h"
#include "sys/payments/PayManager.h"

#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>

class PaymentsCardsTest : public PaymentsTest {
protected:
    // A failed assertion in here keeps the test's body from running, so the tests may count on the
    // list being there. The drags below are measured for this stage of 480 by 1100.
    void SetUp() override
    {
        pose("desktop", 0, {480, 1100});
        enterWallets();
        PaymentsScreen::showInnerScreen(PaymentsScreen::TAB_CARDS, nullptr);
        enterPassword("bank123");
        ASSERT_TRUE(until("1234"));
        seconds(1);
    }
    // Stops after the confirmation and leaves the outcome to the caller, since the tests make the
    // server answer differently. An ASSERT in here ends only this method; the caller goes on and
    // fails at its next wait.
    void orderPlasticCard()
    {
        tapOnce("Plastic");
        tapOnce("Issue new card");
        ASSERT_TRUE(until("Please verify your address"));
        tap("Continue");
        tapOnce("OK"); // no currency yet
        tapOnce("Choose...");
        tapOnce("EUR");
        // The first field now shows its value, so the same text finds the next one that is still
        // open.
        tapOnce("Choose...");
        tapOnce("EUR");
        ASSERT_TRUE(until("15.00 EUR"));
        tap("Continue");
        tapOnce("Confirm");
        // The password is not wanted on each way here, so two seconds without the prompt are no
        // failure.
        if (until("Please enter Payments password", 2))
            enterPassword("bank123");
    }
};

TEST(CardSectionsTest, eachCardHasItsPlace)
{
    // Each card tries one rule: 5 is closed and appears nowhere, 3 and 4 (no status at all) count
    // as deactivated, and 6 lands among the plastic ones because "Virtual" with a capital is not
    // "virtual". The order 7 stands behind the cards of its programme, which gives "17".
    const auto reply = QJsonDocument::fromJson(R"({"cards": [
        {"id": 1, "status": "A", "programme": "virtual"}, {"id": 2, "status": "N", "programme": "plastic"},
        {"id": 3, "status": "S", "programme": "virtual"}, {"id": 4, "programme": "plastic"},
        {"id": 5, "status": "Closed", "programme": "virtual"}, {"id": 6, "status": "A", "programme": "Virtual"}],
        "card_orders": [{"id": 7, "programme": "virtual"}], "show_activate": true})")
                           .object();
    CardSections sections;
    // It dereferences the section unchecked, so it may be called only after takeCards.
    const auto ids = [&sections](CardSections::Section section) {
        QString ids;
        for (const auto& card : *sections.in(section))
            ids += card->text("id");
        return ids;
    };
    // Null means that no reply has come yet, which is something else than an empty section.
    EXPECT_EQ(sections.in(CardSections::Virtual), nullptr);
    sections.takeCards(*PayCards::of(reply));
    EXPECT_EQ(ids(CardSections::Virtual), "17");
    EXPECT_EQ(ids(CardSections::Plastic), "26");
    EXPECT_EQ(ids(CardSections::Deactivated), "34");
    EXPECT_TRUE(sections.showActivate());
    // Card 1 goes with the new list, but order 7 stays, since an array has no place for orders.
    sections.takeCards(*PayCards::of(QJsonArray()));
    EXPECT_EQ(ids(CardSections::Virtual), "7") << "a bare list says nothing about orders";
}

TEST_F(PaymentsCardsTest, aNewCardIsActivatedAndBlockedAndTheTabFollows)
{
    tap("Plastic");
    tapOnce("5678");
    tapOnce("Activate");
    type("2233");
    seconds(0.5);
    tap("Activate");
    ASSERT_TRUE(until("BLOCK CARD"));
    seconds(2);
    // The held reply keeps the blocking under way, so that the taps and the swipe below meet a
    // busy page.
    server.tell("hold europe/account/cards/");
    tapOnce("BLOCK CARD");
    tap("BLOCK CARD");
    seconds(1);
    tap("TRANSACTIONS");
    drag({60, 900}, {420, 900});
    seconds(1);
    EXPECT_TRUE(sees("Card Details")) << "one thing at a time";
    server.tell("release");
    ASSERT_TRUE(until("UNBLOCK CARD"));
    seconds(2);
    back();
    ASSERT_TRUE(until("Deactivated"));
    // The list is still at the plastic cards, which the blocked one has left; it must turn up
    // under Deactivated instead.
    EXPECT_FALSE(sees("5678"));
    tap("Deactivated");
    EXPECT_TRUE(until("5678"));
}

TEST_F(PaymentsCardsTest, anOwnCardIsVerifiedByItsCodeAndDeleted)
{
    tapOnce("My Cards");
    tapOnce("4444");
    tapOnce("VERIFY");
    tapOnce("Next step");
    tapOnce("Code");
    type("12345");
    seconds(0.5);
    tap("Verify");
    ASSERT_TRUE(until("Deactivated"));
    // The cache is fetched anew at each try, so a list that is replaced by a later reply is found
    // too.
    ASSERT_TRUE(untilTrue([] {
        return std::ranges::any_of(PayManager::cachedCardsDataMyCard()->cards, [](const auto& card) {
            return card->text("uid") == "k2" && card->text("status") == CardStatic::STATUS_VERIFIED;
        });
    }));
    tapOnce("4444");
    tapOnce("TOP UP CARD");
    ASSERT_TRUE(until("Debit Account"));
    EXPECT_TRUE(until("4444")) << "the withdrawal goes to this card";
    PaymentsScreen::showInnerScreen(PaymentsScreen::TAB_CARDS, nullptr);
    tapOnce("My Cards");
    tapOnce("4444");
    tapOnce("DELETE CARD");
    tapOnce("Ok");
    ASSERT_TRUE(until("Deactivated"));
    // The card must leave the cache as well, not just the screen.
    EXPECT_TRUE(untilTrue([] { return PayManager::cachedCardsDataMyCard()->cards.size() == 3; }));
    seconds(1);
    EXPECT_FALSE(sees("4444"));
}

TEST_F(PaymentsCardsTest, aPlasticCardIsOrderedAndListed)
{
    orderPlasticCard();
    ASSERT_TRUE(until("Card has been issued"));
    tapOnce("OK");
    ASSERT_TRUE(until("ORDER DATE:")) << texts().join(" | ").toStdString();
    EXPECT_EQ(PayManager::cachedCardsData()->orders.size(), 2U);
}

TEST_F(PaymentsCardsTest, whoDoesNotWaitForHisCardIsToldThatHeHasIt)
{
    // With the method in front only the order is held; the list can still be read on the way back.
    server.tell("hold PUT:europe/account/cards");
    orderPlasticCard();
    seconds(1);
    back();
    ASSERT_TRUE(until("Deactivated"));
    seconds(1);
    server.tell("release");
    EXPECT_TRUE(until("Card has been issued"));
    tapOnce("OK");
    EXPECT_TRUE(until("ORDER DATE:"));
}

// The server does what it was asked, but the app gets no answer in time. The app must then learn
// the outcome from the list instead of taking the silence for a failure.
TEST_F(PaymentsCardsTest, withoutAnAnswerTheListTellsWhatWasDone)
{
    tapOnce("1234");
    tapOnce("BLOCK CARD");
    // Given between the two taps, because the second one sends the request.
    server.tell("cut europe/account/cards/");
    tap("BLOCK CARD");
    ASSERT_TRUE(until("Server cannot respond"));
    tapOnce("OK");
    tapOnce("Deactivated");
    EXPECT_TRUE(until("1234"));
    server.tell("late 6 PUT:europe/account/cards");
    orderPlasticCard();
    ASSERT_TRUE(until("Server cannot respond"));
    tapOnce("OK");
    // The late order is noticed some time after the first message, hence the longer limit.
    ASSERT_TRUE(until("Prepaid Card Order", 60));
    tapOnce("OK");
    EXPECT_TRUE(until("ORDER DATE:"));
    EXPECT_FALSE(sees("Continue")) << "a filled form invites to order a second one";
}

TEST_F(PaymentsCardsTest, whoHasNoCardsAnyMoreIsToldSo)
{
    tapOnce("1234");
    // Both lists are refused before going back, as the return reads them again. This refusal
    // counts as an empty list and brings no error message, unlike the one in
    // cardsThatCanNotBeReadAreNotMissing.
    server.tell("fail europe/account/cards 3801 No cards");
    server.tell("fail europe/money/cards 3801 No cards");
    back();
    EXPECT_TRUE(until(Lang::noCardsVirtual));
    tapOnce("My Cards");
    EXPECT_TRUE(until(Lang::noCardsMYcard));
}

TEST_F(PaymentsCardsTest, aCreditLeadsToItsOperationAndBack)
{
    tapOnce("1234");
    tapOnce("TRANSACTIONS");
    if (!until("Payment operation", 3)) { // early in a month
        // The first tap opens the choice by the label of the month shown, the second picks the
        // next entry.
        tapOnce(PayPicker::months()[0]->label);
        tapOnce(PayPicker::months()[1]->label);
    }
    tapOnce("Payment operation");
    ASSERT_TRUE(until("Reference:"));
    seconds(1);
    // Counted while the operation is open: an equal number after going back shows that the card's
    // page did not ask again.
    const int calls = server.callsOf("europe/account/cards/");
    back();
    EXPECT_TRUE(sees("Payment operation"));
    EXPECT_EQ(server.callsOf("europe/account/cards/"), calls);
    tapOnce("All Transactions");
    tapOnce("Pending Transactions");
    EXPECT_TRUE(until("Hotel Krone"));
    back();
    EXPECT_TRUE(until("Security code: 737"));
}

TEST_F(PaymentsCardsTest, aSwipeLeadsBackAnywhereOnATurnedPhone)
{
    tapOnce("1234");
    ASSERT_TRUE(until("Card Details"));
    stage().resize({1100, 480});
    seconds(1);
    // It starts at 700 of 1100, right of the middle, so a swipe that works only from the edge
    // would fail here.
    drag({700, 300}, {1050, 300});
    EXPECT_TRUE(until("Deactivated"));
}

TEST_F(PaymentsTest, cardsComeWithAPasswordThatWasFirstRefused)
{
    enterWallets();
    PaymentsScreen::showInnerScreen(PaymentsScreen::TAB_CARDS, nullptr);
    ASSERT_TRUE(until("Please enter Payments password"));
    seconds(1);
    // Leaving the prompt gives up the first request. Reading again has to bring the prompt back,
    // or the list would stay empty.
    back();
    readAgain();
    enterPassword("bank123");
    EXPECT_TRUE(until("1234"));
}

TEST_F(PaymentsTest, cardsThatCanNotBeReadAreNotMissing)
{
    enterWallets();
    server.tell("fail europe/money/cards 1 The list is not there");
    PaymentsScreen::showInnerScreen(PaymentsScreen::TAB_CARDS, nullptr);
    enterPassword("bank123");
    ASSERT_TRUE(until("The list is not there"));
    tapOnce("OK");
    tapOnce("My Cards");
    seconds(1);
    // An empty list may be claimed only when the server has said so, not after an error.
    EXPECT_FALSE(sees(Lang::noCardsMYcard));
    readAgain();
    EXPECT_TRUE(until("4444"));
}

TEST_F(PaymentsCardsTest, newCardsAreActivatedOnTheBanksPage)
{
    if (!QFile::exists(WEB_PROGRAM))
        GTEST_SKIP() << "built without the web page's program";
    Settings::set("WEB_PROGRAM", WEB_PROGRAM);
    tapOnce("Plastic");
    // Measured before the web page lies over the list. The tap at this place must reach the page
    // and not the card below it.
    const QPointF covered = centre("5678");
    tapOnce("Activate");
    ASSERT_TRUE(until("Have you received your new card?", 30));
    seconds(1);
    tap(covered.x(), covered.y());
    seconds(1);
    EXPECT_TRUE(sees("CLOSE"));
    back();
    seconds(1);
    EXPECT_FALSE(sees("CLOSE"));
    EXPECT_TRUE(sees("Issue new card"));
}

TEST_F(PaymentsCardsTest, aCardThatWasAddedIsListed)
{
    if (!QFile::exists(WEB_PROGRAM))
        GTEST_SKIP() << "built without the web page's program";
    Settings::set("WEB_PROGRAM", WEB_PROGRAM);
    tapOnce("My Cards");
    tapOnce("Add new card");
    ASSERT_TRUE(until("will be added", 30)) << texts().join(" | ").toStdString();
    tapOnce("Done");
    ASSERT_TRUE(until("Your card has been added"));
    tapOnce("Close");
    // The new card may stand below the visible part of the list.
    drag({240, 900}, {240, 100});
    EXPECT_TRUE(until("0042"));
}
