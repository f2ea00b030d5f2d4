/*
 * Runs live calls between two connections through a local media server and checks which sounds,
 * pictures, sizes and messages arrive. Played devices replace microphone and camera, and the
 * loudspeaker just measures samples, in counters that tests share and set back where they need a
 * fresh start. What happens to connections is gathered in a list of codes, which connect() waits
 * for. LiveSpeakerTest hands encoded frames straight to a LiveSpeaker instead, on the sound thread
 * where that speaker is made and ended.
 */
#include "platform/LiveStream.h"

#include "platform/Camera.h"
#include "platform/LiveConnection.h"
#include "platform/LiveVideo.h"
#include "platform/Microphone.h"
#include "platform/Settings.h"
#include "platform/media/LiveSpeaker.h"
#include "platform/media/MediaThread.h"
#include "platform/simulator/PlayedDevices.h"
#include "support/LocalServer.h"
#include "support/StageTest.h"

#include <QIODevice>
#include <QImage>
#include <QTimer>

#include <atomic>
#include <cmath>
#include <future>

namespace {
// The played devices, but for a loudspeaker that measures what comes out of it.
class Listener : public PlayedDevices {
public:
    std::unique_ptr<Output> output(const SoundFormat& format, QIODevice* source) override
    {
        return std::make_unique<Loudspeaker>(format, source);
    }
    // Atomic, because a speaker's timer may run on another thread than the test that reads or
    // resets the value.
    static inline std::atomic<int> loudest = 0; // speakers end later than tests
    static inline std::atomic<int> loud = 0; // samples

private:
    struct Loudspeaker : Output {
        Loudspeaker(const SoundFormat& format, QIODevice* source)
        {
            // The timer is a member and the connection ends with it, so the borrowed source isn't
            // read once the loudspeaker is gone.
            QObject::connect(&timer, &QTimer::timeout, [format, source] {
                // A fiftieth of a second is taken every 20 ms, the pace of a real loudspeaker. At
                // 32'000 bytes a second that is 640 bytes a time.
                const QByteArray samples = source->read(format.bytesPerSecond() / 50);
                const auto* const first = reinterpret_cast<const qint16*>(samples.constData());
                for (const qint16* sample = first; sample < first + samples.size() / 2; ++sample) {
                    loudest = std::max<int>(loudest, *sample);
                    loud += std::abs(*sample) > 1000;
                }
            });
            timer.start(20);
        }
        void setVolume(double) override {}
        void setPaused(bool) override {}
        int delay() const override { return 0; }
        QTimer timer {};
    };
};

class LiveStreamTest : public StageTest {
protected:
    LiveStreamTest() { MediaDevices::provide(&listener, true); }
    ~LiveStreamTest() override { PlayedDevices::provide(true); }

    std::shared_ptr<LiveConnection> connect(const QString& url = Settings::text("URL_MEDIA"))
    {
        const auto connection = make<LiveConnection>(url);
        connection->onStatus = bound(connection.get(), [this](const QString& code) { codes += code; });
        connection->onError = bound(connection.get(), [this] { codes += "error"; });
        // Waits for the first code, be it success or failure, and leaves judging it to the caller.
        // If codes still holds one from an earlier call, the wait is over at once and the new
        // connection may still be under way; clear the list first where that matters.
        untilTrue([this] { return !codes.isEmpty(); });
        return connection;
    }

    LocalServer server {};
    // Static, so that a speaker which ends after its test still finds its devices and counters.
    static inline Listener listener {};
    QStringList codes {};
};
}

TEST_F(LiveStreamTest, oneSideSeesAndHearsTheOther)
{
    const auto near = connect();
    ASSERT_EQ(codes, QStringList {LiveConnection::CONNECTED});
    const auto far = connect();

    // Who plays may come first.
    const auto played = make<LiveStream>(far);
    QStringList messages;
    int sizes = 0;
    played->onMessage = bound(played.get(),
        [&](const QString& name, const QJsonArray& values) { messages += name + QString::number(values[0].toInt()); });
    played->onStatus = bound(played.get(), [&](const QString& code) { sizes += code == LiveStream::SIZE_CHANGED; });
    played->play("a");
    const auto video = make<LiveVideo>(QSizeF(300, 200));
    stage().addChild(video);
    video->show(played->pictures());

    const auto published = make<LiveStream>(near);
    published->publish("a");
    const auto microphone = make<Microphone>();
    published->attachMicrophone(microphone);
    const auto camera = make<Camera>(Camera::Setting {.index = 1, .size = {362, 204}});
    published->attachCamera(camera);

    EXPECT_TRUE(untilTrue([&] { return listener.loudest > 3000 && !video->pictureSize().isEmpty(); }));
    EXPECT_EQ(video->pictureSize(), QSize(362, 204));
    // The picture's size is known before the stage has drawn it, so let it draw before looking at
    // a pixel.
    frames(2);
    const QColor front = stage().image().pixelColor(5, 5);
    EXPECT_GT(front.red(), front.blue() + 20) << "the front camera's tint";
    published->send("ml", {7});
    EXPECT_TRUE(untilTrue([&] { return messages == QStringList {"ml7"}; }));

    published->attachCamera(make<Camera>(Camera::Setting {.index = 0, .size = {640, 360}}));
    EXPECT_TRUE(untilTrue([&] { return video->pictureSize() == QSize(640, 360); }));
    // One change for the first picture of 362 x 204 and one for the other camera's 640 x 360;
    // repeated pictures of one size must not count.
    EXPECT_EQ(sizes, 2);

    published->attachMicrophone(nullptr);
    // A condition that never holds makes a plain wait during which events go on. Here it lets the
    // sound already on its way run out, so that the peak can be set back and the next 0.7 seconds
    // must be silent.
    untilTrue([] { return false; }, 0.7);
    listener.loudest = 0;
    untilTrue([] { return false; }, 0.7);
    EXPECT_EQ(listener.loudest, 0);
}

TEST_F(LiveStreamTest, damagedPacketsEndNoCall)
{
    const auto near = connect();
    const auto far = connect();
    const auto played = make<LiveStream>(far);
    played->play("a");
    const auto video = make<LiveVideo>(QSizeF(300, 200));
    stage().addChild(video);
    video->show(played->pictures());
    const auto published = make<LiveStream>(near);
    published->publish("a");
    published->attachMicrophone(make<Microphone>());
    const auto lookWith
        = [&](QSize size) { published->attachCamera(make<Camera>(Camera::Setting {.index = 1, .size = size})); };
    // Odd rounds send 176 x 144 and even ones 320 x 180, so the picture's size keeps changing amid
    // the damage. Nothing is expected of a single round; the call just has to outlive them all.
    for (int seed = 1; seed <= 8; ++seed) {
        server.tell(QStringLiteral("damage %1").arg(seed));
        lookWith(seed % 2 == 0 ? QSize(320, 180) : QSize(176, 144));
        untilTrue([] { return false; }, 0.4);
        published->send("ml", {seed});
        frames(2);
    }
    server.tell("damage 0");
    listener.loudest = 0;
    // No damaged round used this size, so seeing it means that a picture sent afterwards came
    // through. The peak was set back for the same reason.
    lookWith({362, 204});
    EXPECT_TRUE(untilTrue([&] { return video->pictureSize() == QSize(362, 204) && listener.loudest > 3000; }));
}

TEST_F(LiveStreamTest, aMissingOrEndingServerIsTold)
{
    connect("rtmp://127.0.0.1:1/callapp");
    EXPECT_EQ(codes, QStringList {LiveConnection::FAILED});
    // Without this, connect() would find the old code and return before the new connection is up.
    codes.clear();
    const auto connection = connect();
    codes.clear();
    server.tell("quit");
    EXPECT_TRUE(untilTrue([this] { return codes == QStringList {LiveConnection::CLOSED}; }));
}

TEST_F(LiveStreamTest, onASlowLinePicturesGiveWay)
{
    server.tell("speed 8000");
    const auto near = connect();
    const auto far = connect();
    const auto played = make<LiveStream>(far);
    int messages = 0;
    played->onMessage = bound(played.get(), [&] { ++messages; });
    played->play("a");
    const auto video = make<LiveVideo>(QSizeF(300, 200));
    stage().addChild(video);
    video->show(played->pictures());
    const auto published = make<LiveStream>(near);
    published->publish("a");
    published->attachMicrophone(make<Microphone>());
    published->attachCamera(make<Camera>(Camera::Setting {.index = 1, .size = {640, 360}}));
    // Time enough for a long queue to build up if pictures were sent regardless of the line. The
    // message below would then stand behind them and miss its three seconds.
    untilTrue([] { return false; }, 8);
    published->send("ml", {1});
    EXPECT_TRUE(untilTrue([&] { return messages == 1; }, 3));

    // Echo suppression takes the microphone off, and nothing else but pictures is sent.
    published->attachMicrophone(nullptr);
    untilTrue([] { return false; }, 3); // what was on its way has come
    const QImage before = stage().image();
    EXPECT_TRUE(untilTrue([&] { return stage().image() != before; }));
}

// What a loudspeaker makes of a second of sound that comes in one way or another.
class LiveSpeakerTest : public LiveStreamTest {
protected:
    LiveSpeakerTest()
    {
        onSoundThread([this] {
            m_speaker = std::make_unique<LiveSpeaker>();
            m_voice = MediaLibrary::load()->speech();
        });
        listener.loud = 0;
    }
    // Runs before the destructor of LiveStreamTest, so the speaker is gone before the devices are
    // exchanged. It ends on the sound thread because Qt's timers have to be stopped on the thread
    // they belong to.
    ~LiveSpeakerTest() override
    {
        onSoundThread([this] {
            m_speaker.reset();
            m_voice.reset();
        });
    }

    // Hands over the whole length at once, not at the pace of speech: 600 ms are 30 frames of 20
    // ms. A remainder below 20 ms is dropped.
    void hear(int milliseconds)
    {
        onSoundThread([this, milliseconds] {
            for (int i = 0; i < milliseconds / 20; ++i)
                m_speaker->hear(m_voice->encode(tone()));
        });
    }
    // Samples near the zero line are too quiet to count. In the tone below that is about 2 of the
    // 16 in a wave, so a second of it counts as some 875 ms.
    static int heard() { return listener.loud * 1000 / SpeechCodec::format.rate; } // milliseconds

private:
    static void onSoundThread(const std::function<void()>& work)
    {
        // Shared by both threads: the waiting one may wake and leave while set_value() is still
        // returning on the other. The work itself can be a reference, as its caller waits here
        // until it is done.
        const auto done = std::make_shared<std::promise<void>>();
        MediaThread::sound().run([&work, done] {
            work();
            done->set_value();
        });
        done->get_future().wait();
    }
    static QByteArray tone()
    {
        QByteArray frame(SpeechCodec::frameSize, 0);
        auto* const samples = reinterpret_cast<qint16*>(frame.data());
        // Whole waves let one frame run into the next without a jump, which would be heard as a
        // click.
        for (int i = 0; i < SpeechCodec::frameSize / 2; ++i)
            samples[i] = qint16(10'000 * std::sin(i * 0.3927)); // 20 whole waves
        return frame;
    }

    std::unique_ptr<LiveSpeaker> m_speaker {};
    std::unique_ptr<SpeechCodec> m_voice {};
};

TEST_F(LiveSpeakerTest, whatComesInLumpsIsHeard)
{
    for (int lump = 0; lump < 5; ++lump) {
        hear(600);
        untilTrue([] { return false; }, 0.6);
    }
    // The five lumps are 3000 ms of tone and count as about 2600, so little may be lost.
    EXPECT_TRUE(untilTrue([] { return heard() > 2400; }, 3));
}

TEST_F(LiveSpeakerTest, whoWasLateCatchesUp)
{
    hear(1500); // a pause of the network has ended
    // Now sound comes as fast as it is played, 2400 ms in all, so waiting alone would not shorten
    // the 1500 ms that are queued.
    for (int i = 0; i < 60; ++i) {
        hear(40);
        untilTrue([] { return false; }, 0.04);
    }
    const int before = heard();
    untilTrue([] { return false; }, 1);
    // Nothing comes in during this second, so what is heard is the backlog. If it were still 1500
    // ms long, the whole second would sound and count as about 875.
    EXPECT_LT(heard() - before, 700);
}
