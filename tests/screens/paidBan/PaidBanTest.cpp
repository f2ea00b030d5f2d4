/*
 * Plays purchases of bans, of releases and of protection through the whole app, against a test
 * server that takes orders by `server.tell`. The orders make a call fail, hold its answer back,
 * lose it, or change who is banned. A purchase has two steps, the payment at the bank
 * (PUT:money/merchant) and its registration (paidBan.registerSet...Paid), and many tests break one
 * of them and then count the calls to see that nobody pays twice. An order has to be told before
 * the tap that causes its call. The helpers carry the popup to a known page, from which a test
 * goes on.
 */
#include "support/AppTest.h"

#include "gui/components/BanStatusClip.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "sys/auth/Auth.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/php/PHP.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/usersManager/ProfileQueue.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/paidBan/PaidBan.h"
#include "sys/usersManager/paidBan/PaidBanRegistrations.h"
#include "sys/ws/WS.h"
#include "vo/users/adds/UserBanRavloVO.h"

#include <QDateTime>

namespace {
class PaidBanTest : public AppTest {
protected:
    // The payments servers want to know how late it is.
    PaidBanTest() { Clock::setManual(QDateTime::currentMSecsSinceEpoch()); }

    // `isPartnerInJail` reads the partner's profile without asking whether it is there, so no test
    // may begin before u2000 is loaded. A failed ASSERT in SetUp keeps the body of the test from
    // running.
    void SetUp() override
    {
        start();
        signIn();
        ASSERT_TRUE(until("Anna Keller"));
        ASSERT_TRUE(untilTrue([] { return WS::connected() && UsersManager::getFullUserData("u2000"); }));
        seconds(1);
    }

    static std::shared_ptr<UserVO> partner() { return UsersManager::getFullUserData("u2000"); }
    static bool isPartnerInJail() { return partner()->banRavloVO() != nullptr; }

    // Ends when the commission is known. A failed ASSERT in a helper leaves the helper and not the
    // test, so later failures may be mere consequences of the first.
    void chooseWallet()
    {
        ASSERT_TRUE(until("Wallet to charge"));
        seconds(1);
        tap("Wallet to charge");
        ASSERT_TRUE(until("Commision will be 0")) << texts().join(" | ").toStdString();
        seconds(1);
    }
    // Stops with the reason chosen, one "Next" before the payment, so that a test can still give
    // the server its orders.
    void chooseBan()
    {
        PaidBan::paidBanUser(partner());
        ASSERT_TRUE(until("2 €")); // it takes no taps before it knows the prices
        chooseWallet();
        tap("Next");
        seconds(1);
        tap("Personal dislike");
        seconds(1);
    }
    void givePassword()
    {
        ASSERT_TRUE(until("Please enter Payments password")) << texts().join(" | ").toStdString();
        seconds(1);
        type("bank123");
        tap("OK");
    }
    // The server misses that it is paid.
    void payUnheard()
    {
        // The payment itself goes through and its registration is refused. The alert is still open
        // at the end, and whoever wants to go on in the popup has to close it with "Ok".
        chooseBan();
        server.tell("fail paidBan.registerSetBanPaid pban.09 Busy");
        tap("Next");
        ASSERT_TRUE(until("Something went wrong"));
    }
    // The same as before: its popup shows the first page again.
    void buyAgain()
    {
        // The wallet and the reason are still chosen from the first time, so the first "Next"
        // leaves the price and the second one pays.
        seconds(1);
        tap("Next");
        seconds(1);
        tap("Next");
    }
    bool isToldOfBan(const QString& uid)
    {
        const auto strip = make<BanStatusClip>();
        strip->setSize(int(stage().width()));
        strip->setY(stage().height());
        // The strip has to be active before the ban is announced. The 3 in the order is the number
        // of days that it is expected to show.
        strip->activate();
        stage().addChild(strip);
        server.tell("ban " + uid + " 3");
        const bool isTold = until("3 days");
        strip->dispose();
        return isTold;
    }
    // What happens while there is no connection.
    void miss(const QStringList& orders)
    {
        // The connection is dropped first, so that the app does not hear the orders live and has
        // to find out about them afterwards. The wait comes before the request, because the
        // request is what ends the time without a connection.
        server.tell("drop");
        for (const QString& order : orders)
            server.tell(order);
        ASSERT_TRUE(untilTrue([] { return !WS::connected(); }));
        PaidBan::getBans(); // any answer of the server brings the socket back
    }
    bool isRegistered(int times = 1)
    {
        // This is true as soon as the number is reached and does not rule out a later call. Where
        // that matters, a test has to wait and count once more.
        return untilTrue([&] { return server.callsOf("paidBan.registerSetBanPaid") == times; });
    }
};
}

TEST_F(PaidBanTest, whoPaysPutsAnotherInJail)
{
    chooseBan();
    tap("Next");
    EXPECT_TRUE(until("User jailed")) << texts().join(" | ").toStdString();
    EXPECT_TRUE(isPartnerInJail());
    seconds(2);
    tap("Done");
    seconds(1);
    EXPECT_FALSE(ServiceScreenManager::hasOpenedDialog);

    PaidBan::showMyBans();
    EXPECT_TRUE(until("Jail active")) << texts().join(" | ").toStdString();
    EXPECT_TRUE(until("2 EUR"));
}

TEST_F(PaidBanTest, bansThatDidNotComeAreAskedForAgain)
{
    server.tell("fail paidBan.getBan io");
    PaidBan::showMyBans();
    // The second call is made by the app itself: nothing is tapped after the failure.
    EXPECT_TRUE(untilTrue([this] { return server.callsOf("paidBan.getBan") == 2; }));
}

TEST_F(PaidBanTest, walletsThatDidNotComeMayBeAskedForAgain)
{
    PaidBan::paidBanUser(partner());
    ASSERT_TRUE(until("2 €"));
    seconds(1);
    server.tell("fail GET:account 3000 Busy");
    tap("Wallet to charge");
    ASSERT_TRUE(until("Busy")) << texts().join(" | ").toStdString();
    chooseWallet();
}

TEST_F(PaidBanTest, whatIsPaidCountsThoughThePopupHasClosed)
{
    chooseBan();
    server.tell("hold PUT:money/merchant");
    tap("Next");
    // A held call is counted already. Without this wait the popup could close before the payment
    // has left, and there would be nothing to finish.
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("PUT:money/merchant") == 1; }));
    ServiceScreenManager::closeView();
    seconds(1);
    server.tell("release");
    EXPECT_TRUE(until("User jailed"));
    EXPECT_TRUE(isRegistered());
    EXPECT_TRUE(untilTrue(&isPartnerInJail));
}

TEST_F(PaidBanTest, aPaymentWithoutAnAnswerIsFoundInTheHistory)
{
    chooseBan();
    // The payment is made and its answer is lost. The app asks for the password, finds the payment
    // in the history and registers it, so the bank has still been called once.
    server.tell("cut PUT:money/merchant");
    tap("Next");
    givePassword();
    EXPECT_TRUE(until("User jailed")) << texts().join(" | ").toStdString();
    EXPECT_EQ(server.callsOf("PUT:money/merchant"), 1);
}

TEST_F(PaidBanTest, aPaymentThatNeverReachedTheBankMayBeTriedAgain)
{
    chooseBan();
    // Both orders meet the same call: the bank refuses it, and the refusal is lost on the way. The
    // phone cannot tell this from a payment that was made, and has to look for it until it is too
    // old to arrive.
    server.tell("fail PUT:money/merchant 3000 Busy");
    server.tell("cut PUT:money/merchant");
    tap("Next");
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("PUT:money/merchant") == 1; }));
    Clock::advance(125'000); // nobody can send it any more
    EXPECT_TRUE(until("Server cannot respond", 20));
    EXPECT_FALSE(isPartnerInJail());
    EXPECT_TRUE(sees("Personal dislike"));
}

TEST_F(PaidBanTest, aPaymentThatTheServerMissedIsToldAgain)
{
    payUnheard();
    EXPECT_FALSE(isPartnerInJail());
    // No orders are needed here. The new connection alone makes the app repeat the registration,
    // which is the second of the two calls counted below.
    miss({});
    EXPECT_TRUE(until("User jailed")) << "nobody hears that it has worked after all";
    EXPECT_TRUE(isRegistered(2));
    EXPECT_TRUE(untilTrue(&isPartnerInJail));
    seconds(1);
    PaidBanRegistrations::resume();
    // Serves as a wait of half a second in which the app runs on. A registration that was still
    // kept after its success would be sent now as a third one.
    until("never seen", 0.5);
    EXPECT_EQ(server.callsOf("paidBan.registerSetBanPaid"), 2);
}

TEST_F(PaidBanTest, whoTriesAgainAfterAFailedRegistrationPaysOnce)
{
    payUnheard();
    seconds(1);
    tap("Ok");
    // The server now says that the ban is paid, with no details of it. The partner has to be in
    // jail all the same.
    server.tell("answer paidBan.registerSetBanPaid {\"status\": \"paid\", \"info\": {}}");
    buyAgain();
    EXPECT_TRUE(until("User jailed")) << texts().join(" | ").toStdString();
    EXPECT_TRUE(isPartnerInJail());
    EXPECT_EQ(server.callsOf("PUT:money/merchant"), 1);
}

TEST_F(PaidBanTest, whoTriesAgainAfterALostAnswerPaysOnce)
{
    chooseBan();
    server.tell("cut PUT:money/merchant");
    tap("Next");
    ASSERT_TRUE(until("Please enter Payments password"));
    seconds(1);
    // Refusing the password leaves it open whether the money has gone. The popup calls that
    // pending, and the next attempt has to find the first payment instead of sending another.
    pressKey("back");
    ASSERT_TRUE(until("Pending payment")) << texts().join(" | ").toStdString();
    seconds(1);
    tap("Ok");
    buyAgain();
    givePassword();
    EXPECT_TRUE(until("User jailed")) << texts().join(" | ").toStdString();
    EXPECT_EQ(server.callsOf("PUT:money/merchant"), 1);
}

TEST_F(PaidBanTest, eachPurchaseTellsItsEndAlsoDuringTheNext)
{
    chooseBan();
    server.tell("hold PUT:money/merchant");
    tap("Next");
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("PUT:money/merchant") == 1; }));
    ServiceScreenManager::closeView();
    seconds(1);
    PaidBan::paidBanUser(UsersManager::getFullUserData("u2001"));
    ASSERT_TRUE(until("Wallet to charge"));
    seconds(1);
    tap("Wallet to charge"); // chooses one, and offers the others
    seconds(1);
    pressKey("back");
    seconds(1);
    tap("Next");
    seconds(1);
    tap("Personal dislike");
    seconds(1);
    tap("Next"); // it waits for the first one
    seconds(1);
    // The new hold is told before the release. The second payment starts as soon as the first one
    // is through, and unheld it would soon show "User jailed" too, so that nobody could say whose
    // message was seen.
    server.tell("hold PUT:money/merchant");
    server.tell("release");
    EXPECT_TRUE(until("User jailed")) << texts().join(" | ").toStdString();
    EXPECT_TRUE(sees("Personal dislike")) << "that was the second one";
}

TEST_F(PaidBanTest, nobodyIsBoughtOutWhoIsFreeAlready)
{
    server.tell("ban " + Auth::uid() + " 2");
    ASSERT_TRUE(until("You were banned"));
    PaidBan::paidUnbanUser(Auth::myProfile());
    ASSERT_TRUE(until("Cost of ban removal: 2 €")) << texts().join(" | ").toStdString();
    chooseWallet();
    PaidBan::removeBanFromUser(*Auth::myProfile()->banRavloVO()); // as the server tells it
    seconds(1);
    EXPECT_FALSE(ServiceScreenManager::hasOpenedDialog);
}

TEST_F(PaidBanTest, whoIsJailedAnewDoesNotPayForTheLastBan)
{
    server.tell("ban u2000 3");
    ASSERT_TRUE(untilTrue([] { return isPartnerInJail() && partner()->banRavloVO()->fullData; }));
    PaidBan::paidUnbanUser(partner());
    ASSERT_TRUE(until("Cost of ban removal: 3 €"));
    // The three-day ban is replaced while the app hears nothing. The partner is in jail before and
    // after, so the popup must notice that it is another ban and close, or its 3 € would be paid
    // for one that costs 5 €.
    miss({"unban u2000", "ban u2000 5"});
    EXPECT_TRUE(untilTrue([] { return !ServiceScreenManager::hasOpenedDialog; }));
    PaidBan::paidUnbanUser(partner());
    EXPECT_TRUE(until("Cost of ban removal: 5 €"));
}

TEST_F(PaidBanTest, ownBansAreShownThoughTheServerIsAway)
{
    PaidBan::showMyBans();
    ASSERT_TRUE(until("Jail active"));
    pressKey("back");
    seconds(1);
    Clock::advance(200'000);
    // The call fails this time, so the list has to come from what the first visit left on the
    // phone.
    server.tell("fail paidBan.getBan pban.09 Busy");
    PaidBan::showMyBans();
    EXPECT_TRUE(until("Jail active"));
}

TEST_F(PaidBanTest, ownBansComeOnceThereIsAConnection)
{
    server.tell("away 4");
    seconds(1);
    PaidBan::showMyBans();
    ASSERT_TRUE(until(Lang::noInternetConnection));
    // The longer limit leaves time for the connection to come back. Nothing is tapped meanwhile:
    // the open screen has to fill itself.
    EXPECT_TRUE(until("Jail active", 40));
    EXPECT_FALSE(sees(Lang::noInternetConnection));
}

TEST_F(PaidBanTest, thePrisonerBuysHimselfOutAndProtection)
{
    server.tell("ban " + Auth::uid() + " 2");
    ASSERT_TRUE(until("You were banned"));
    PaidBan::paidUnbanUser(Auth::myProfile());
    ASSERT_TRUE(until("Cost of ban removal: 2 €")) << texts().join(" | ").toStdString();
    chooseWallet();
    tap("Next");
    ASSERT_TRUE(until("Ban removed")) << texts().join(" | ").toStdString();
    EXPECT_EQ(Auth::myProfile()->banRavloVO(), nullptr);
    ASSERT_TRUE(until("Done"));
    seconds(1);
    tap("Done");
    seconds(1);

    PaidBan::buyProtection();
    ASSERT_TRUE(until("Total price: 3.5 €"));
    seconds(1);
    tap("Wallet to charge");
    seconds(1);
    tap("EUR");
    ASSERT_TRUE(until("Commision will be 0"));
    seconds(1);
    // Here the payment succeeds and the registration fails, so the profile must not show any
    // protection yet. `resume` then tells the server again, without a new connection and without a
    // second tap.
    server.tell("fail paidBan.registerSetProtectionPaid pban.09 Busy");
    tap("Next");
    ASSERT_TRUE(until("Something went wrong"));
    EXPECT_EQ(Auth::myProfile()->paidPanProtection(), nullptr);
    PaidBanRegistrations::resume();
    EXPECT_TRUE(until("Protection added")) << texts().join(" | ").toStdString();
    EXPECT_NE(Auth::myProfile()->paidPanProtection(), nullptr) << "it would be offered again";
}

TEST_F(PaidBanTest, protectionIsNotBoughtAgainOnTheOtherPhone)
{
    server.tell("protect " + Auth::uid() + " 7");
    PaidBan::buyProtection();
    EXPECT_TRUE(until("Ban protection will be valid for")) << texts().join(" | ").toStdString();
    EXPECT_FALSE(sees("Total price"));
}

// The phone knows all about the first one.
TEST_F(PaidBanTest, aSecondBanTakesThePlaceOfTheFirst)
{
    server.tell("ban u2000 3");
    ASSERT_TRUE(untilTrue([] { return isPartnerInJail() && partner()->banRavloVO()->fullData; }));
    // The phone misses the release and the new ban, and still holds the first one. Being in jail
    // proves nothing here, so the days are compared: 3 before, 5 after.
    miss({"unban u2000", "ban u2000 5"});
    EXPECT_TRUE(untilTrue([] { return partner()->banRavloVO()->days == 5; }));
    server.tell("unban u2000");
    EXPECT_TRUE(untilTrue([] { return !isPartnerInJail(); }));
}

TEST_F(PaidBanTest, aLateProfileNeitherFreesNorJails)
{
    ASSERT_TRUE(untilTrue([] { return partner()->setted(); }));
    // Asks for the profile, holds the answer back, changes the ban live and then lets the outdated
    // answer in. The live news has to win. The two runs build on each other: in the first the late
    // profile still knows no ban, in the second it still has the one that was just lifted.
    const auto ask = [this](bool isBanned, const QString& order) {
        server.tell("hold profile.getByUIDs");
        const int before = server.callsOf("profile.getByUIDs"); // the app may be asking for others
        // The callback captures nothing, so it reports through a static flag, which has to be
        // reset for each run.
        static bool hasCome;
        hasCome = false;
        PHP::user_getByUIDs(
            [](const PHPRespond& respond) {
                ProfileQueue::take(respond.data);
                hasCome = true;
            },
            {QJsonObject {{"uid", "u2000"}, {"hash", QJsonValue()}}});
        ASSERT_TRUE(untilTrue([&] { return server.callsOf("profile.getByUIDs") > before; }));
        server.tell(order);
        ASSERT_TRUE(untilTrue([&] { return isPartnerInJail() == isBanned; }));
        server.tell("release");
        ASSERT_TRUE(untilTrue([] { return hasCome; }));
        EXPECT_EQ(isPartnerInJail(), isBanned);
    };
    ask(true, "ban u2000 3");
    ask(false, "unban u2000");
}

// Nothing here loads u2011 beforehand, so the strip has to wait for the profile before it can tell
// of the ban.
TEST_F(PaidBanTest, aLiveBanIsToldOnceItsPersonIsKnown) { EXPECT_TRUE(isToldOfBan("u2011")); }

// His profile may also come between the ban and its announcement, and say the same.
TEST_F(PaidBanTest, aLiveBanOfSomebodyInJailIsToldToo)
{
    PaidBan::getTopBans();
    ASSERT_TRUE(untilTrue([] {
        const auto inmate = UsersManager::getFullUserData("u2006");
        return inmate && inmate->banRavloVO();
    }));
    EXPECT_TRUE(isToldOfBan("u2006"));
}
