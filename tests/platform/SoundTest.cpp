/*
 * Plays good, broken and oversized sound files and waits for the one callback that tells how it
 * went. The helpers read samples and patch the boxes of an MP4 file, so that a small file claims
 * to hold a huge recording. The sound and its fate are members, as the handlers run while the test
 * waits.
 */
#include "platform/Sound.h"

#include "platform/Files.h"
#include "platform/media/WaveFile.h"
#include "programs.h"
#include "support/StageTest.h"
#include "support/peakMemory.h"

#include <QElapsedTimer>
#include <QtEndian>

namespace {
class SoundTest : public StageTest {
protected:
    // "end", "error" or, while it still plays, "".
    QString fateOf(const QByteArray& file, int times = 1)
    {
        // The handlers append, so the fate of an earlier file has to go first.
        m_fate.clear();
        m_sound = make<Sound>(file, times);
        m_sound->onEnd = bound(m_sound.get(), [this] { m_fate += "end"; });
        m_sound->onError = bound(m_sound.get(), [this] { m_fate += "error"; });
        untilTrue([this] { return !m_fate.isEmpty(); }, 5);
        return m_fate;
    }

    std::shared_ptr<Sound> m_sound {};
    QString m_fate {};
};

QByteArray sample(const QString& name)
{
    return Files::read(name.startsWith(':') ? name : SOURCE_DIR "/tests/support/sounds/" + name).value_or("");
}

// A box of the file, its head included.
struct Box {
    qsizetype at;
    qsizetype size;
};
Box boxOf(const QByteArray& file, const char* name)
{
    // An MP4 box starts with its size in four big-endian bytes, then its name, hence the 4. The
    // name must occur in the file, and its first occurrence counts.
    const qsizetype at = file.indexOf(name) - 4;
    return {at, qsizetype(qFromBigEndian<quint32>(file.constData() + at))};
}

// The recording is said to have so many pieces of one byte each.
QByteArray claiming(quint32 pieces)
{
    QByteArray file = sample("voice.m4a");
    char* const sizes = file.data() + boxOf(file, "stsz").at;
    // With one common size in the table's head, no list of sizes is needed, so the file stays
    // small whatever count follows.
    qToBigEndian<quint32>(1, sizes + 12);
    qToBigEndian(pieces, sizes + 16);
    qToBigEndian(pieces, file.data() + boxOf(file, "stsc").at + 20);
    return file;
}

QByteArray withTracks(QByteArray file, int count)
{
    const Box movie = boxOf(file, "moov");
    const Box track = boxOf(file, "trak");
    // The count includes the track that is there, so 900 adds 899 copies. The movie's size must
    // grow by the same bytes to enclose them.
    const QByteArray more = file.mid(track.at, track.size).repeated(count - 1);
    qToBigEndian(quint32(movie.size + more.size()), file.data() + movie.at);
    return file.insert(track.at, more);
}
}

// Peers send such files.
TEST_F(SoundTest, whatCanBePlayedEndsAndTheRestFails)
{
    const QByteArray aac = sample("voice.m4a");
    EXPECT_EQ(fateOf(sample("voice.mp3")), "end");
    EXPECT_EQ(fateOf(aac), "end");
    EXPECT_EQ(fateOf(sample(":/assets/sounds/chatSent.wav")), "end");
    EXPECT_EQ(fateOf(sample("silent.mp4")), "error") << "a video without sound";
    EXPECT_EQ(fateOf(aac.first(1000)), "error") << "cut off";
    EXPECT_EQ(fateOf("<html>"), "error");
    EXPECT_EQ(fateOf(""), "error");
}

TEST_F(SoundTest, smallFilesStaySmall)
{
    const QByteArray noise = QByteArray("\0\x10", 2).repeated(30'000);
    EXPECT_EQ(fateOf(claiming(80'000'000)), "error");
    // No track claims very much alone, but 900 times 200,000 makes 180 million pieces.
    EXPECT_EQ(fateOf(withTracks(claiming(200'000), 900)), "error");
    // At one sample a second, 60,000 bytes are hours of sound.
    EXPECT_EQ(fateOf(WaveFile {.format = {.rate = 1}, .samples = noise}.toFile()), "error");
    EXPECT_LT(peakMemory(), 600);
}

TEST_F(SoundTest, takesItsTimeInEachRoundAndNoneWhilePaused)
{
    QElapsedTimer clock;
    clock.start();
    EXPECT_EQ(fateOf(sample("voice.mp3"), 3), "end");
    // In milliseconds, for the three rounds together.
    EXPECT_GT(clock.elapsed(), 1100);

    m_fate.clear();
    m_sound = make<Sound>(sample("voice.mp3"));
    m_sound->onEnd = bound(m_sound.get(), [this] { m_fate += "end"; });
    m_sound->setPaused(true);
    EXPECT_FALSE(untilTrue([this] { return !m_fate.isEmpty(); }, 0.8));
    m_sound->setPaused(false);
    EXPECT_TRUE(untilTrue([this] { return !m_fate.isEmpty(); }));
}
