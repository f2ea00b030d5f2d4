/*
 * Tests the payments part of the server through signed requests: signatures, sign-in results,
 * payments, protected transfers, statements, deposits and cards. Each test gets a fresh fixture,
 * whose app starts a server on its own temporary folder, so balances and histories don't leak
 * between tests. The tests compare balances before and after an action and read error codes from
 * the replies. Most steps need the order kept by enter(): the app's key first, then the payment
 * session, then the password.
 */
#include "PayClient.h"

#include <QJsonArray>
#include <gtest/gtest.h>

class PaymentsTest : public testing::Test {
protected:
    ServerClient app;
    // Holds a reference to app, which must therefore be declared before it.
    PayClient europe {app, "europe"};

    void enter()
    {
        app.signIn();
        europe.signIn();
        europe.givePassword();
    }

    // The amount travels as a JSON string, hence the detour over toString(); a missing account
    // reads as 0.
    static double balance(PayClient& client, int wallet = 0)
    {
        return client.get("account")["accounts"][wallet]["BALANCE"].toString().toDouble();
    }

    static QJsonValue history(PayClient& client, const QString& status = "")
    {
        return client.get(
            "money/history", {{"page", "1"}, {"status", status}, {"type", ""}, {"destination", ""}})["data"];
    }

    // Asks the server for the number of the first account, the one balance() reads by default, so
    // a payment can be checked against that balance. The session must be open by then.
    PayClient::Fields payment(const QString& amount, const QString& to = "+41790002000")
    {
        return {{"from", europe.get("account")["accounts"][0]["ACCOUNT_NUMBER"].toString()}, {"to", to},
            {"to_type", "phone"}, {"amount", amount}, {"currency", "EUR"}};
    }
};

TEST_F(PaymentsTest, onlySignedRequestsOfTodayAreHeard)
{
    // A fixed set of fields with a known result checks the signature by itself, without the
    // server.
    const PayClient::Fields known {{"_api_client_id", QString(32, 'c')}, {"_api_nonce", "17000000000001"},
        {"_api_timestamp", "1700000000"}, {"amount", "10.5"}, {"currency", "EUR"}, {"session_id", "abc"}};
    EXPECT_EQ(
        PayClient::signature("GET", "https://localhost:8443/europe/api/account/balancecheck", known, QString(32, 's')),
        "bh7lxvp9Bf8Eh6n1LLTDEKrsTz4p060LOQr5VB7Gdmw=");

    const QString path = "account/balancecheck";
    // Changes a field after complete() has signed it, so the signature no longer fits. The raw
    // reply is returned, and the tests look for the code in it.
    const auto codeWith = [&](const QString& field, const QString& value) {
        PayClient::Fields fields = europe.complete("GET", path, {{"amount", "1"}, {"currency", "EUR"}});
        fields[field] = value;
        return europe.send("GET", path, fields);
    };
    EXPECT_TRUE(codeWith("_api_client_id", "stranger").contains("1001"));
    EXPECT_TRUE(codeWith("amount", "2").contains("1002"));
    // Properly signed, but nobody has signed in: the request gets past the signature check and
    // fails with 2000 for its session.
    EXPECT_EQ(europe.code("GET", path, {{"amount", "1"}, {"currency", "EUR"}}), 2000);
    // The client goes on stamping requests with its own time, so after this order its timestamps
    // no longer suit the server.
    EXPECT_EQ(app.order("clock 3600"), "ok");
    EXPECT_EQ(europe.code("GET", path), 1020);
}

TEST_F(PaymentsTest, whoHasWhatFollowsFromThePhoneNumber)
{
    struct Case {
        const char *phone, *house;
        int login, account;
    };
    // The same phone can fare differently at each house: 41791230003 is refused at sign-in by
    // europe with 3201 but accepted by swiss. Where the sign-in gives 3201, the account request
    // gives 2000, the same code as without a session.
    for (const auto& [phone, house, login, account] : {
             Case {"41791230001", "europe", 3201, 2000},
             {"41791230001", "swiss", 3201, 2000},
             {"41791230003", "europe", 3201, 2000},
             {"41791230003", "swiss", 0, 2010},
             {"41791230004", "europe", 0, 0},
             {"41791230006", "europe", 0, 2011},
             {"41791230007", "europe", 0, 2015},
             {"41791230007", "swiss", 0, 2020},
         }) {
        app.signIn(phone);
        // A new client per case starts with an empty session, so a failed sign-in can't lean on
        // the session of the case before.
        PayClient client(app, house);
        EXPECT_EQ(client.signIn(), login) << phone << house;
        EXPECT_EQ(client.code("GET", "account"), account) << phone << house;
    }
}

TEST_F(PaymentsTest, aPaymentMovesMoneyOnceAndNeedsThePasswordAboveTheLimit)
{
    app.signIn();
    europe.signIn();
    const double before = balance(europe);
    // No password has been given yet: 12.50 passes without one, while 50 is refused below with
    // 3408.
    EXPECT_EQ(europe.code("PUT", "money/send", payment("12.50")), 0);
    // The fee fits one percent rounded to the cent: 0.125 becomes 0.13 here, and 50 costs 0.50
    // more further down.
    EXPECT_DOUBLE_EQ(balance(europe), before - 12.5 - 0.13);
    EXPECT_EQ(europe.code("PUT", "money/send", payment("50")), 3408);
    // A wrong password leaves the history closed, with 2010, until the right one is given.
    europe.givePassword("wrong");
    EXPECT_EQ(europe.code("GET", "money/history"), 2010);
    europe.givePassword();

    // Completed once and sent twice, so both requests carry the same nonce and signature. Calling
    // code() twice would make two separate payments. The second answer must equal the first, and
    // the balance falls by 50.5 only once.
    const PayClient::Fields request = europe.complete("PUT", "money/send", payment("50"));
    const QByteArray first = europe.send("PUT", "money/send", request);
    EXPECT_EQ(europe.send("PUT", "money/send", request), first) << "sent again by a broken connection";
    EXPECT_DOUBLE_EQ(balance(europe), before - 12.5 - 0.13 - 50.5);
    EXPECT_EQ(europe.code("PUT", "money/send", payment("9999")), 3003);
    EXPECT_EQ(europe.code("PUT", "money/send", payment("-1")), 3002);

    app.restart();
    // The restarted server is entered anew, with a new key and session, before the balance is
    // read.
    enter();
    EXPECT_DOUBLE_EQ(balance(europe), before - 12.5 - 0.13 - 50.5) << "a killed server forgets no payment";
}

TEST_F(PaymentsTest, aProtectedTransferWaitsForItsCode)
{
    enter();
    PayClient::Fields request = payment("10");
    // The extra field turns the payment into one that the receiver must claim with the same code.
    request["code"] = "7788";
    EXPECT_EQ(europe.call("PUT", "money/send", request)[1], "PENDING");

    // The app takes on the receiver's key, but europe keeps the session it already has, so it can
    // still look at the sender's history at the end.
    app.signIn("41790002000");
    PayClient partner(app, "europe");
    partner.signIn();
    partner.givePassword();
    // Read while the transfer is pending; the 10 appear only after the right code, so a pending
    // amount is not part of the balance.
    const double before = balance(partner);
    const QJsonValue arrived = history(partner, "PENDING")[0];
    EXPECT_EQ(arrived["FROM"], "+41791234567");
    const QString path = "money/history/" + arrived["UID"].toString();
    EXPECT_EQ(partner.code("POST", path, {{"code", "1"}}), 3301);
    EXPECT_DOUBLE_EQ(balance(partner), before);
    // The reply is the bare value true, which call() can parse thanks to its brackets.
    EXPECT_EQ(partner.call("POST", path, {{"code", "7788"}}), true);
    EXPECT_EQ(partner.code("POST", path, {{"code", "7788"}}), 3301) << "a second time";
    EXPECT_DOUBLE_EQ(balance(partner), before + 10);
    EXPECT_EQ(history(europe)[0]["STATUS"], "COMPLETED");
}

TEST_F(PaymentsTest, theStatementAddsUpToTheBalance)
{
    enter();
    const QString euros = payment("1")["from"];
    double sum = 0;
    // Starts at 1 to let the first request through; its page_count then sets the real bound.
    int pages = 1;
    for (int page = 1; page <= pages; ++page) {
        const QJsonValue part = europe.get("account/statement", {{"account", euros}, {"page", QString::number(page)}});
        pages = part["page_count"].toInt();
        for (const QJsonValue& entry : part["data"].toArray())
            sum += entry["AMOUNT"].toString().toDouble();
    }
    // Makes sure that the sum really ran over several pages.
    EXPECT_GT(pages, 3);
    // Adding many decimal fractions as doubles leaves small errors, hence the tolerance.
    EXPECT_NEAR(sum, balance(europe), 0.001);
}

TEST_F(PaymentsTest, aPageWorksForItsOwnerAndOnlyOnce)
{
    enter();
    const double before = balance(europe);
    const QString url
        = europe.call("PUT", "money/deposit", {{"amount", "100"}, {"currency", "EUR"}, {"type", "CC"}})["url"]
              .toString();
    const QString page = url.section('/', 3);
    // A foreign session is refused even when it asks for the finishing step directly.
    EXPECT_TRUE(app.get(page + "&sid=stranger&done=1").contains("Refused"));
    const QByteArray shown = app.get(page + "&sid=" + europe.session);
    const auto link = shown.indexOf("deposit?");
    // Cuts the link out of the page up to its closing quote and undoes the HTML escaping, as a
    // browser would before following it.
    const QString done = QString::fromUtf8(shown.mid(link, shown.indexOf('"', link) - link)).replace("&amp;", "&");
    EXPECT_TRUE(done.contains("&close-webview=1"));
    app.get("europe/pages/" + done);
    // Following the link again must not pay in a second 100.
    app.get("europe/pages/" + done);
    EXPECT_DOUBLE_EQ(balance(europe), before + 100);
}

TEST_F(PaymentsTest, aCardIsActivatedByItsDigits)
{
    enter();
    QString card;
    // Looks for a card with status N; its numeric id becomes part of the path used below.
    for (const QJsonValue& one : europe.get("account/cards", {{"with_extra", "true"}})["cards"].toArray())
        if (one["status"] == "N")
            card = "account/cards/" + QString::number(one["id"].toInt());
    EXPECT_EQ(europe.code("POST", card, {{"action", "activate"}, {"verification_value", "1111"}}), 3802);
    EXPECT_EQ(europe.call("POST", card, {{"action", "activate"}, {"verification_value", "2233"}})["status"], "A");
    // The reply is itself an array, not an object with a list inside.
    EXPECT_EQ(europe.get(card, {{"load", "history"}, {"type", "All"}}).toArray().size(), 40);
}
