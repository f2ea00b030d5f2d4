/*
 * Checks which app sounds are heard and how loud, without real loudspeakers. The fixture installs
 * a media provider whose outputs only note their volume, lets SoundController or SoundManager play
 * through it, and compares the noted percentages in the order in which the outputs started. One
 * recorder serves all tests here, so the count of starts is set back before each. Reading goes
 * through the sound thread, which makes every look at the list also a wait for that thread.
 */
#include "MobileGui.h"
#include "platform/media/MediaDevices.h"
#include "platform/media/MediaThread.h"
#include "platform/simulator/PlayedDevices.h"
#include "support/StageTest.h"
#include "sys/settings/GlobalSettings.h"
#include "sys/sound/SoundController.h"
#include "sys/sound/SoundManager.h"

#include <QSemaphore>

namespace {
// Notes what would be heard: a loudspeaker's volume, in percent, for each sound that plays.
class NotingDevices : public MediaDevices {
public:
    std::unique_ptr<Output> output(const SoundFormat&, QIODevice*) override
    {
        ++started;
        return std::make_unique<Loudspeaker>(*this);
    }
    std::unique_ptr<Input> microphone(const SoundFormat&, const OnSamples&) override { return nullptr; }
    std::unique_ptr<Input> camera(const CameraOrder&, const OnPicture&) override { return nullptr; }

    int started = 0;
    std::vector<const Output*> playing {};
    QHash<const Output*, int> volumes {};

private:
    struct Loudspeaker : Output {
        explicit Loudspeaker(NotingDevices& devices)
            : devices(devices)
        {
            devices.playing.push_back(this);
        }
        ~Loudspeaker() override { std::erase(devices.playing, this); }
        // Rounded rather than cut, since 0.29 * 100 is slightly below 29 in floating point and
        // would become 28.
        void setVolume(double volume) override { devices.volumes[this] = int(std::lround(volume * 100)); }
        void setPaused(bool) override {}
        int delay() const override { return 0; }
        NotingDevices& devices;
    };
};

class AppSoundsTest : public StageTest {
protected:
    AppSoundsTest()
    {
        m_devices.started = 0;
        MediaDevices::provide(&m_devices, true);
        SoundController::init();
    }

    ~AppSoundsTest() override
    {
        // The noting devices are replaced first, then the sounds end; heard() is called only for
        // its waiting, so the sound thread has caught up before the fixture goes.
        PlayedDevices::provide(true);
        SoundController::stopAllSounds();
        heard();
    }

    // The volumes of all that plays now, in the order of starting.
    std::vector<int> heard()
    {
        frames(2); // frees what has ended
        QSemaphore done;
        std::vector<int> volumes;
        // The task writes into locals of this method by reference, so the method may not return
        // before the task has released the semaphore.
        MediaThread::sound().run([&] {
            for (const auto* output : m_devices.playing)
                volumes.push_back(m_devices.volumes[output]);
            done.release();
        });
        done.acquire();
        return volumes;
    }

    using Heard = std::vector<int>;
    static inline NotingDevices m_devices {}; // loudspeakers end later than tests
};
}

TEST_F(AppSoundsTest, aRingIsStartedOnceAndFollowsItsSwitch)
{
    SoundController::startIncommingCall();
    SoundController::startIncommingCall();
    EXPECT_EQ(heard(), Heard {100});
    EXPECT_EQ(m_devices.started, 1);
    // The switch mutes a ring that is already playing but does not end it: the list holds one 0
    // and is not empty.
    GlobalSettings::setSoundOnCalls(false);
    EXPECT_EQ(heard(), Heard {0});
    GlobalSettings::setSoundOnCalls(true);
    EXPECT_EQ(heard(), Heard {100});
    SoundController::startOutgoingCall();
    EXPECT_EQ(heard().size(), 2u);
    SoundController::stopAllSounds();
    EXPECT_EQ(heard(), Heard {});
}

TEST_F(AppSoundsTest, soundsFadeApartAndTogether)
{
    const auto sounds = make<SoundManager>();
    for (const char* key : {"a", "b"})
        sounds->add_sound(":/assets/sounds/in_call.wav", key, 0.5);
    sounds->fade_out("a"); // nothing plays
    // An unknown key gives NaN, which equals nothing, not even itself, so it needs isnan.
    EXPECT_TRUE(std::isnan(sounds->get_volume("c")));
    for (const char* key : {"a", "b"})
        sounds->play(key, 100);
    // The sound's own 0.5 and this 0.4 are multiplied: 0.5 * 0.4 = 0.2, heard as 20, while "a"
    // stays at 50.
    sounds->set_volume("b", 0.4);
    EXPECT_EQ(heard(), (Heard {50, 20}));
    sounds->fade_out("a", 0.5);
    // Longer than the fade of 0.5 seconds, so the final volume is read and not one on the way.
    seconds(0.6);
    EXPECT_EQ(heard(), (Heard {0, 20}));
    sounds->fade_in("a", 0.5);
    seconds(0.6);
    EXPECT_EQ(heard(), (Heard {50, 20}));
    sounds->fade_out({}, 0.5);
    seconds(0.6);
    EXPECT_EQ(heard(), (Heard {0, 0}));
    // This also overrides the 0.4 set for "b", so both return to their own 0.5.
    sounds->setVolume(1);
    EXPECT_EQ(heard(), (Heard {50, 50}));
    sounds->dispose();
    EXPECT_EQ(heard(), Heard {});
}

TEST_F(AppSoundsTest, messagesSoundOnlyWhereTheyAreWanted)
{
    SoundController::playChatMessageReceive();
    SoundController::playChatMessageSent(); // the same clip: cuts the first
    EXPECT_EQ(heard(), Heard {10});
    SoundController::playChatMessageNotification();
    EXPECT_EQ(heard(), (Heard {10, 10}));
    EXPECT_EQ(m_devices.started, 3);

    GlobalSettings::setSoundOnMessages(false);
    SoundController::playChatMessageReceive();
    // Switched on again so that the next silence can come only from the inactive app.
    GlobalSettings::setSoundOnMessages(true);
    MobileGui::isActive = false;
    SoundController::playChatMessageReceive();
    heard();
    EXPECT_EQ(m_devices.started, 3);
    // Two message clips are still in the list; the ring makes three although the app is inactive.
    SoundController::startIncommingCall();
    EXPECT_EQ(heard().size(), 3u) << "a ring calls the user back";
}
