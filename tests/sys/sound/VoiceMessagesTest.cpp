/*
 * Drives voice messages through SoundController::playTicket and checks the status signals that
 * follow. For the posed phones a fake native bridge notes the calls, and the test itself reports
 * what the player does; on the desktop the recording is fetched from a local server. The signals
 * are collected as short texts such as "1 at 2", for message 1 at second 2. events() and calls()
 * empty their lists when read, so an expectation covers only what happened since the previous
 * look. A phone test must call connect() before its first ticket.
 */
#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "bridges/MorvaneExtensionAndroid.h"
#include "platform/AudioRoute.h"
#include "platform/Files.h"
#include "platform/Settings.h"
#include "programs.h"
#include "support/StageTest.h"
#include "sys/imageManager/PictureServer.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/sound/SoundController.h"
#include "utils/Json.h"

#include <QJsonObject>

namespace {
using Ticket = PlaySoundTicket;

// A phone whose player does what the test says.
class PlayerPhone : public NativeBridge {
public:
    NativeValue call(const QString& name, const NativeArguments& arguments) override
    {
        // Calls for other purposes go unnoted, so the lists compared in the tests hold sound calls
        // alone.
        if (!name.contains("Sound") && !name.contains("Voice"))
            return {};
        calls += name;
        // The first argument must hold a string, or std::get throws. It is kept because report()
        // has to name the sound last asked for.
        if (!arguments.empty())
            address = std::get<QString>(arguments[0]);
        return {};
    }
    // Sends the event as the native player would, with the event name as key and the last noted
    // address as value. A call that carried an address must therefore have come first.
    void report(const char* event)
    {
        StatusEvent status {"audioPlayer", Json::write(QJsonObject {{event, address}})};
        onStatus(status);
    }

    // Static because connect() can have more than one phone made; all of them write into the same
    // list.
    static inline QStringList calls {};
    static inline QString address {};
};

class VoiceMessagesTest : public StageTest {
protected:
    VoiceMessagesTest()
    {
        SoundController::init();
        Settings::set("URL_PHP_CORE_SERVER", server.url(""));
        const std::pair<Signal<SoundController::Ticket>*, const char*> signals_[] = {
            {&SoundController::S_SOUND_PLAY_LOADING, "loading"},
            {&SoundController::S_SOUND_PLAY_START, "start"},
            {&SoundController::S_SOUND_PLAY_PROGRESS, "at"},
            {&SoundController::S_SOUND_PLAY_STOP, "stop"},
        };
        for (const auto& [signal, name] : signals_)
            signal->add(bound(&stage(), [this, name = name](const SoundController::Ticket& ticket) {
                // Only progress carries a time, giving "1 at 2"; the other signals give texts such
                // as "1 start".
                const bool isProgress = name == QLatin1String("at");
                m_events += QString::number(ticket->messageUID) + ' ' + name
                    + (isProgress ? ' ' + QString::number(ticket->currentPlayed) : QString());
            }));
    }
    ~VoiceMessagesTest() override
    {
        // These pointers are static and would outlive the test, leaving the posed phone's
        // extensions to the next one.
        MobileGui::mte = nullptr;
        MobileGui::androidExtension = nullptr;
    }

    void connect(const char* platform)
    {
        pose(platform);
        // Both extension ids get the same maker, and m_phone holds whichever phone was made last.
        const auto made = [this] { return m_phone = make<PlayerPhone>(); };
        NativeBridge::provide(MorvaneExtension::EXTENSION_ID, made);
        NativeBridge::provide(MorvaneExtensionAndroid::EXTENSION_ID, made);
        NativeExtensionController::init();
        // Drops what was called during the start, so calls() lists only what the test caused.
        PlayerPhone::calls.clear();
    }

    // Each call makes a new ticket, so a pause or stop has to find the playing message by its
    // contents and not by the same object. Only the message number, the action and the speaker
    // differ; all messages belong to chat "c" and last 5 seconds.
    static void say(int message, const char* action, const QString& speaker = AudioRoute::VOICE)
    {
        SoundController::playTicket(std::make_shared<Ticket>(Ticket {.soundLink = "v",
            .chatUID = "c",
            .messageUID = message,
            .action = action,
            .duration = 5,
            .speakerType = speaker}));
    }

    QString events() { return std::exchange(m_events, {}).join(", "); }
    static QString calls() { return std::exchange(PlayerPhone::calls, {}).join(", "); }

    PictureServer server {};
    std::shared_ptr<PlayerPhone> m_phone {};
    QStringList m_events {};
};
}

TEST_F(VoiceMessagesTest, anAndroidPhonePausesAndGoesOn)
{
    connect("android");
    say(1, Ticket::ACTION_PLAY);
    m_phone->report("startLoading");
    m_phone->report("startPlaying");
    // Passes the seconds 1 and 2; the second "1 at 2" expected below comes with the pause.
    seconds(2.5);
    say(1, Ticket::ACTION_PAUSE);
    // Longer than the whole message of 5 seconds: while paused, neither progress nor a stop may
    // come.
    seconds(9);
    EXPECT_EQ(events(), "1 loading, 1 start, 1 at 1, 1 at 2, 1 at 2");
    say(1, Ticket::ACTION_PLAY);
    m_phone->report("startPlaying");
    // Counting goes on from where it paused, so 1.1 seconds later second 3 is reported and not
    // second 1.
    seconds(1.1);
    EXPECT_EQ(events(), "1 start, 1 at 3");
    say(1, Ticket::ACTION_SWITCH_SPEAKER);
    // The calls were not read before, so this is the whole test: going on after a pause is a
    // second playSound.
    EXPECT_EQ(calls(), "playSound, pauseSound, playSound, switchSound");
    m_phone->report("didFinishPlaying");
    EXPECT_EQ(events(), "1 at 3, 1 stop, 1 stop");
    EXPECT_FALSE(SoundController::getCurrentSoundTicket());
}

TEST_F(VoiceMessagesTest, oneMessageAtATime)
{
    connect("ios");
    say(1, Ticket::ACTION_PLAY);
    m_phone->report("startPlaying");
    EXPECT_EQ(AudioRoute::playbackMode(), AudioRoute::VOICE);
    // Message 1 is playing, so a stop for message 2 must not reach the player.
    say(2, Ticket::ACTION_STOP);
    EXPECT_EQ(calls(), "startPlayingRecordedVoice") << "not the current one";
    // Starting message 2 ends message 1 first, hence "1 stop" before any start of 2.
    say(2, Ticket::ACTION_PLAY);
    EXPECT_EQ(events(), "1 start, 1 stop");
    EXPECT_EQ(AudioRoute::playbackMode(), AudioRoute::VOICE) << "the next one needs it";
    m_phone->report("startPlaying");
    // A pause that names message 1 while 2 plays ends 2, gives the route back to MEDIA and leaves
    // no current ticket.
    say(1, Ticket::ACTION_PAUSE);
    EXPECT_EQ(events(), "2 start, 2 stop");
    EXPECT_EQ(AudioRoute::playbackMode(), AudioRoute::MEDIA);
    EXPECT_FALSE(SoundController::getCurrentSoundTicket());

    say(3, Ticket::ACTION_PLAY);
    m_phone->report("startPlaying");
    // The playing message belongs to chat "c", so ending another chat's sounds leaves it playing.
    SoundController::stopSoundsByChat("another");
    EXPECT_TRUE(SoundController::getSoundStatus(SoundController::getCurrentSoundTicket())->isPlaying);
    // An error ends the message with the same stop signal as a normal finish.
    m_phone->report("errorDidOccur");
    EXPECT_EQ(events(), "3 start, 3 stop");

    say(4, Ticket::ACTION_PLAY);
    m_phone->report("startLoading");
    // A stop while still loading gives "stop" without any "start" before it.
    say(4, Ticket::ACTION_STOP);
    EXPECT_EQ(events(), "4 loading, 4 stop");
}

TEST_F(VoiceMessagesTest, theLoudspeakerCanBeChosenBeforeItIsHeard)
{
    connect("ios");
    say(1, Ticket::ACTION_PLAY);
    m_phone->report("startLoading");
    // Chosen between loading and start: the start must not fall back to VOICE, with which the
    // ticket was first played.
    say(1, Ticket::ACTION_SWITCH_SPEAKER, AudioRoute::MEDIA);
    m_phone->report("startPlaying");
    EXPECT_EQ(AudioRoute::playbackMode(), AudioRoute::MEDIA);
}

TEST_F(VoiceMessagesTest, aDesktopPlaysWhatItFetches)
{
    pose("desktop");
    // Whatever is asked for, the server gives the file.
    server.files[""] = Files::read(SOURCE_DIR "/tests/support/sounds/voice.m4a").value_or("");
    say(1, Ticket::ACTION_PLAY);
    EXPECT_TRUE(untilTrue([this] { return m_events.contains("1 stop"); }));
    const QString heard = events();
    // How many progress texts lie between start and stop depends on timing, so only both ends are
    // compared.
    EXPECT_TRUE(heard.startsWith("1 loading, 1 start") && heard.endsWith("1 stop")) << heard.toStdString();

    // The recording stays intact at the front; what differs from the first case is the size,
    // larger by 34,603,008 bytes.
    server.files[""].append(33 * 1024 * 1024, '\0');
    say(3, Ticket::ACTION_PLAY);
    EXPECT_TRUE(untilTrue([this] { return m_events.contains("3 stop"); }));
    EXPECT_EQ(events(), "3 loading, 3 stop") << "no recording is so large";

    // With nothing to deliver, the message must still come to a stop and give up its place as the
    // current one.
    server.files.clear();
    say(2, Ticket::ACTION_PLAY);
    EXPECT_TRUE(untilTrue([this] { return m_events.contains("2 stop"); })) << "it loads for ever";
    EXPECT_FALSE(SoundController::getCurrentSoundTicket());
}
