/*
 * Checks that records found in the key store for one user stay hidden from another, and that the
 * stored entry is emptied once their own user has them.
 */
#include "sys/store/KeptRecords.h"

#include "platform/KeyStore.h"
#include "support/StageTest.h"
#include "sys/auth/AuthState.h"
#include "sys/auth/SessionEnd.h"

class KeptRecordsTest : public StageTest {
protected:
    ~KeptRecordsTest() override { SessionEnd::empty(); }

    QJsonObject found(const QString& uid)
    {
        SessionEnd::empty();
        AuthState::get().uid = uid;
        m_records.whenLoaded({});
        EXPECT_TRUE(untilTrue([this] { return m_records.isLoaded(); }));
        return m_records.all();
    }

    KeptRecords& m_records = *new KeptRecords("sent", KeptRecords::End::WhenSettled);
};

TEST_F(KeptRecordsTest, whatAnEarlierReleaseHasLeftUnsettledWaitsForItsUser)
{
    KeyStore::set(KeptRecords::UNSETTLED, R"({"user": "u1", "sent": {"call": {"amount": 5}}})");
    // The wrong user asks first: if this load used up the entry, the next line would find nothing
    // for u1.
    EXPECT_EQ(found("u2"), QJsonObject());
    EXPECT_EQ(found("u1"), QJsonObject({{"call", QJsonObject {{"amount", 5}}}}));
    EXPECT_TRUE(untilTrue([] { return KeyStore::get(KeptRecords::UNSETTLED).isEmpty(); }));
}
