/*
 * Checks the parsers for bans, protections and their prices, and the rules by which a ban record
 * ends or takes updates. A parser returns a record, or nullptr together with a report in
 * ApplicationErrors if the data has the wrong shape. Bans are compared with Clock, which the tests
 * set by hand.
 */
#include "vo/users/adds/UserBanRavloVO.h"

#include "data/paidBan/PaidBanProtectionData.h"
#include "data/paidBan/PaidBanReasons.h"
#include "data/paidBan/config/PaidBanConfig.h"
#include "data/paidBan/dataParser/PaidBanConfigParser.h"
#include "data/paidBan/dataParser/PaidBanParser.h"
#include "data/paidBan/dataParser/PaidBanProtectionDataParser.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "sys/applicationError/ApplicationErrors.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {
// Gives the least that the parser accepts. Keys in more are added or, if already there, replace
// the default, so a test names just what it is about.
QJsonObject ban(const QJsonObject& more)
{
    QJsonObject data {{"canceled", 100}, {"id", 1}, {"payer_uid", "u1"}};
    for (auto it = more.begin(); it != more.end(); ++it)
        data.insert(it.key(), it.value());
    return data;
}
}

TEST(PaidBanParserTest, reasons)
{
    // A reason may be a JSON text with an id, a number or a text of digits. Any other text gives
    // 0, and -1 means that no reason was given.
    const std::pair<QJsonValue, int> cases[]
        = {{R"({"id": 5, "text": "?"})", 5}, {7, 7}, {"8", 8}, {"because", 0}, {QJsonValue::Undefined, -1}};
    for (const auto& [reason, id] : cases) {
        QJsonObject data = ban({});
        // The undefined row has to leave the key out altogether, as a missing reason differs from
        // an unreadable one.
        if (!reason.isUndefined())
            data["reason"] = reason;
        EXPECT_EQ(PaidBanParser::parse(data)->reason, id);
    }
    EXPECT_EQ(PaidBanReasons::getReason(5), Lang::banReason5.text());
    EXPECT_TRUE(PaidBanReasons::getReason(-1).isNull());
    EXPECT_EQ(PaidBanReasons::getReasons().size(), 16u);
}

TEST(PaidBanParserTest, thePayerComesWithTheUsers)
{
    // The payer is second in the list, so picking the first user would fail.
    const QJsonArray users {
        QJsonObject {{"uid", "u2"}, {"name", "Max"}}, QJsonObject {{"uid", "u1"}, {"name", "Anna"}}};
    EXPECT_EQ(PaidBanParser::parse(ban({{"users", users}}))->payerName(), "Anna");
    // A ban may have a null payer and is still parsed, whereas a protection with one is refused
    // further down.
    EXPECT_TRUE(PaidBanParser::parse(ban({{"users", users}, {"payer_uid", QJsonValue()}}))->payerName().isNull());
}

TEST(PaidBanParserTest, whatIsNoRecordIsReported)
{
    const QJsonObject protection {{"canceled", 100}, {"id", 1}, {"payer_uid", "u1"}};
    EXPECT_EQ(PaidBanProtectionDataParser::parse(protection)->canceled, 100);
    // A price is a pair of value and currency. The value may be a number or a text of digits, so
    // "2" is read as 2.
    QJsonObject prices {{"protect", QJsonArray {1.5, "EUR"}}, {"remove", QJsonArray {"2", "EUR"}},
        {"set", QJsonArray {3, "EUR"}}, {"setAsAnon", QJsonArray {4, "?"}}};
    EXPECT_EQ(PaidBanConfigParser::parse(prices)->remove.value, 2);
    EXPECT_EQ(PaidBanConfigParser::parse(prices)->setCost.value, 3);
    // The reports gather in one list, so it must be empty before the failures below are counted.
    ASSERT_TRUE(ApplicationErrors::collected().empty());

    // A third element makes the pair invalid, and one bad price is enough to refuse the whole set.
    prices["remove"] = QJsonArray {2, "EUR", 1};
    EXPECT_EQ(PaidBanConfigParser::parse(prices), nullptr);
    EXPECT_EQ(PaidBanProtectionDataParser::parse(QJsonObject {{"canceled", 1}, {"id", 1}, {"payer_uid", QJsonValue()}}),
        nullptr);
    // Here the key canceled is missing, which is refused; a ban where it is present but null is
    // accepted.
    EXPECT_EQ(PaidBanParser::parse(QJsonObject {{"id", 1}, {"payer_uid", "u1"}}), nullptr);
    EXPECT_EQ(PaidBanParser::parse("ban"), nullptr);
    ASSERT_EQ(ApplicationErrors::collected().size(), 4u);
    EXPECT_EQ(ApplicationErrors::collected()[0].details, "wrong data format");
}

TEST(UserBanRavloVOTest, onceOverItStaysOver)
{
    // 100'000 milliseconds are exactly the 100 seconds of canceled. A ban still holds at that
    // moment and is over one millisecond later.
    Clock::setManual(100'000);
    const auto record = PaidBanParser::parse(ban({}));
    EXPECT_FALSE(record->isExpired());
    Clock::advance(1);
    EXPECT_TRUE(record->isExpired());
    // A later end must not bring an expired ban back to life.
    record->update(PaidBanParser::parse(ban({{"canceled", 1e9}})));
    EXPECT_TRUE(record->isExpired());
    // A record that was never filled does not count as expired, but a parsed one with a null end
    // does.
    EXPECT_FALSE(make<UserBanRavloVO>()->isExpired());
    EXPECT_TRUE(PaidBanParser::parse(ban({{"canceled", QJsonValue()}}))->isExpired());
}

TEST(UserBanRavloVOTest, aFullRecordTakesNothingMore)
{
    const auto record = PaidBanParser::parse(ban({{"days", 1}}));
    const auto full = PaidBanParser::parse(ban({{"days", 2}}));
    full->fullData = true;
    // The update brings the 2 days of the full record and also closes this one, so the 3 days that
    // follow are ignored.
    record->update(full);
    record->update(PaidBanParser::parse(ban({{"days", 3}})));
    EXPECT_EQ(record->days, 2);
}
