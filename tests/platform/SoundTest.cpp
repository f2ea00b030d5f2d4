#include "platform/Sound.h"

#include "platform/Files.h"
#include "programs.h"
#include "support/StageTest.h"

#include <QElapsedTimer>

namespace {
class SoundTest : public StageTest {
protected:
    // "end", "error" or, while it still plays, "".
    QString fateOf(const QByteArray& file, int times = 1)
    {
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

TEST_F(SoundTest, takesItsTimeInEachRoundAndNoneWhilePaused)
{
    QElapsedTimer clock;
    clock.start();
    EXPECT_EQ(fateOf(sample("voice.mp3"), 3), "end");
    EXPECT_GT(clock.elapsed(), 1100);

    m_fate.clear();
    m_sound = make<Sound>(sample("voice.mp3"));
    m_sound->onEnd = bound(m_sound.get(), [this] { m_fate += "end"; });
    m_sound->setPaused(true);
    EXPECT_FALSE(untilTrue([this] { return !m_fate.isEmpty(); }, 0.8));
    m_sound->setPaused(false);
    EXPECT_TRUE(untilTrue([this] { return !m_fate.isEmpty(); }));
}
