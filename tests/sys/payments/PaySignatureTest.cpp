/*
 * Pins the signature of a request to one known value. Method, address, time and last argument stay
 * the same in each call of signatureOf, so two results can differ by the fields alone.
 */
#include "sys/payments/PaySignature.h"

#include "support/StageTest.h"

namespace {
QString signatureOf(const HttpClient::Fields& fields)
{
    const PayServerConfig server {
        .PAY_CLIENT_ID = QString(32, 'c'), .PAY_CLIENT_SECRET = QString(32, 's'), .PAY_SESSION_ID = "abc"};
    const auto all = PaySignature::sign("GET", "https://localhost:8443/europe/api/account/balancecheck", fields, server,
        1700000000000, "17000000000001");
    // The signature is taken from the last pair that sign returns.
    return all.last().second;
}
}

TEST(PaySignatureTest, theServersKnowIt)
{
    EXPECT_EQ(signatureOf({{"amount", "10.5"}, {"currency", "EUR"}}), "bh7lxvp9Bf8Eh6n1LLTDEKrsTz4p060LOQr5VB7Gdmw=");
    // Nobody else speaks for the session, and the order of the fields means nothing.
    EXPECT_EQ(signatureOf({{"currency", "EUR"}, {"session_id", "mine"}, {"amount", "10.5"}}),
        "bh7lxvp9Bf8Eh6n1LLTDEKrsTz4p060LOQr5VB7Gdmw=");
    EXPECT_EQ(signatureOf({{"ids[10]", "b"}, {"ids[2]", "a"}}), signatureOf({{"ids[2]", "a"}, {"ids[10]", "b"}}));
    // Here the values change places between the two indices, and that has to show.
    EXPECT_NE(signatureOf({{"ids[10]", "b"}, {"ids[2]", "a"}}), signatureOf({{"ids[10]", "a"}, {"ids[2]", "b"}}));
}
