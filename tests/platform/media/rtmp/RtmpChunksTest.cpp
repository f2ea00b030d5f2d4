/*
 * Feeds fixed bytes to RtmpChunks and Amf and checks what they make of them, without a network.
 * Bytes go into add() in portions of whatever size, and next() gives whole messages until it has
 * no more; isDamaged() tells nonsense from what is merely incomplete. Amf is checked by reading
 * back what it wrote, whole and cut short.
 */
#include "platform/media/rtmp/RtmpChunks.h"

#include "platform/media/rtmp/Amf.h"

#include <QJsonObject>

#include <gtest/gtest.h>

TEST(RtmpChunksTest, aLongMessageArrivesWholeInAnyPieces)
{
    QByteArray body;
    for (int i = 0; i < 10'000; ++i)
        body += char(i % 251);
    // The time is above 0xffffff, so it doesn't fit the three bytes of an ordinary head and needs
    // the longer form.
    const RtmpMessage sent {.type = RtmpMessage::Picture, .stream = 7, .time = 0x1234567, .body = body};
    const QByteArray bytes
        = (RtmpChunks::cut(sent) + RtmpChunks::cut({.type = RtmpMessage::Sound, .time = 5, .body = "x"})).join();
    // Single bytes split every head, while 20'000 bring both messages in one go.
    for (const int piece : {1, 100, 4096, 20'000}) {
        RtmpChunks chunks;
        // Must be the size cut() works with, or the reader would look for heads in the middle of
        // the body.
        chunks.setChunkSize(RtmpChunks::sentChunkSize);
        std::vector<RtmpMessage> received;
        for (qsizetype at = 0; at < bytes.size(); at += piece) {
            chunks.add(bytes.mid(at, piece));
            while (const auto message = chunks.next())
                received.push_back(*message);
        }
        ASSERT_EQ(received.size(), 2u) << piece;
        EXPECT_EQ(received[0].body, body);
        EXPECT_EQ(received[0].time, sent.time);
        EXPECT_EQ(received[0].stream, 7u);
        EXPECT_EQ(received[1].body, "x");
    }
}

// Servers shorten what repeats: the next sound 40 ms later, then one more after the same time.
TEST(RtmpChunksTest, shortenedHeadsFollowTheirChannel)
{
    RtmpChunks chunks;
    chunks.add(QByteArray::fromHex("04 000064 000002 08 01000000 6161"
                                   "44 000028 000001 08 62"
                                   "84 000028 63"
                                   "c4 64"));
    for (const auto& [time, body] : {std::pair(100u, "aa"), {140u, "b"}, {180u, "c"}, {220u, "d"}}) {
        const auto message = chunks.next();
        ASSERT_TRUE(message) << time;
        EXPECT_EQ(message->time, time);
        EXPECT_EQ(message->body, body);
        EXPECT_EQ(message->stream, 1u);
    }
}

TEST(RtmpChunksTest, nonsenseIsNoticed)
{
    for (const char* bytes : {"c4 64", "04 000000 ffffff 08 01000000"}) {
        RtmpChunks chunks;
        chunks.add(QByteArray::fromHex(bytes));
        EXPECT_FALSE(chunks.next());
        EXPECT_TRUE(chunks.isDamaged()) << bytes;
    }
}

TEST(AmfTest, valuesComeBackAndDamagedOnesEndTheList)
{
    // The long string has more bytes than a 16-bit length can tell, so it needs the long form.
    const QJsonArray values {
        "connect", 1.5, true, QJsonValue(), QJsonObject {{"a", QJsonArray {1, "ä"}}}, QString(70'000, 'x')};
    const QByteArray bytes = Amf::write(values);
    EXPECT_EQ(Amf::read(bytes), values);
    // The missing byte belongs to the last value; the five before it must still be read.
    EXPECT_EQ(Amf::read(bytes.chopped(1)).size(), values.size() - 1);
    EXPECT_EQ(Amf::read(QByteArray::fromHex("0cffffffff61")), QJsonArray());
    EXPECT_EQ(Amf::read(QByteArray::fromHex("0a00000001").repeated(1000)), QJsonArray()) << "nested without end";
}
