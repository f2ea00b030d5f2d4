/*
 * Runs the sound and pictures of a call against a local stream server, without any signaling. The
 * fixture puts its own CallVO in the place of CallManager's record and gives CallMedia::control
 * functions that just count. Near and far stream share one name, so what the camera and the
 * microphone send returns as the partner's stream. talk() opens the media, and the tests then use
 * CallManager's buttons and look at the devices, the audio route and the record.
 */
#include "sys/callManager/CallMedia.h"

#include "platform/AudioRoute.h"
#include "platform/Camera.h"
#include "platform/LiveStream.h"
#include "platform/LiveVideo.h"
#include "platform/Microphone.h"
#include "platform/Settings.h"
#include "support/LocalServer.h"
#include "support/StageTest.h"
#include "sys/callManager/CallManager.h"
#include "vo/CallVO.h"

namespace {
int modesSent;
int failures;
// A weak pointer, so that remembering the camera doesn't keep it open after the call has let it
// go.
std::weak_ptr<Camera> shownCamera;

class CallMediaTest : public StageTest {
protected:
    CallMediaTest()
    {
        modesSent = failures = 0;
        CallMedia::control = {.sendBroadcastMode = [] { ++modesSent; }, .onFailure = [] { ++failures; }};
        CallManager::S_CALLVO_CHANGED.add(+[] { shownCamera = CallManager::camera(); });
        // The record of the call that the control would have made.
        const_cast<std::shared_ptr<CallVO>&>(CallManager::getCallVO()) = call;
        call->id = "1";
        call->uid = "u2000";
        call->mode = CallManager::MODE_VIDEO;
        call->loudspeaker = call->nearEncMic = call->farEncMic = true;
        call->nearStreamID = call->farStreamID = CallMedia::generateStreamID();
    }
    ~CallMediaTest() override
    {
        // CallManager keeps this record after the test, so it is emptied rather than left as a
        // running call.
        call->clear();
        CallMedia::closeMediaNetwork();
    }

    // One sees and hears oneself.
    void talk()
    {
        CallMedia::prepareMediaNetwork();
        // Preparing just starts the connection; the microphone appears once that is open, so it
        // marks the start of the talk.
        EXPECT_TRUE(untilTrue([] { return CallManager::getMicrophone() != nullptr; }));
    }

    const std::shared_ptr<CallVO> call = make<CallVO>();
};
}

TEST_F(CallMediaTest, whatTheButtonsSayIsWhatIsSent)
{
    const LocalServer server;
    talk();
    EXPECT_EQ(shownCamera.lock(), CallManager::camera()) << "the screens do not hear of it";
    const auto video = make<LiveVideo>(QSizeF(100, 100));
    video->show(CallManager::getIncomeStream()->pictures());
    // The picture gets its size when the video has gone to the server and come back.
    EXPECT_TRUE(untilTrue([&] { return video->pictureSize() == QSize(480, 270); }));
    EXPECT_GT(modesSent, 0);

    CallManager::muteMicrophone();
    // The loudspeaker was on from the start, so one change turns it off and the route becomes
    // VOICE.
    CallManager::changeLoudspeaker();
    EXPECT_EQ(AudioRoute::playbackMode(), AudioRoute::VOICE);
    EXPECT_TRUE(call->mute);
    EXPECT_EQ(CallManager::getMicrophone()->gain(), 0) << "a new microphone hears the muted user";
    CallManager::muteMicrophone();
    EXPECT_EQ(CallManager::getMicrophone()->gain(), 60);

    // Asking for index 5 leaves the camera at index 0.
    CallManager::changeCamera(5);
    EXPECT_EQ(CallManager::camera()->setting().index, 0);
    CallManager::changeLocalCallMode();
    EXPECT_EQ(call->mode, CallManager::MODE_AUDIO);
    EXPECT_FALSE(CallManager::camera()) << "it still looks at the user";
    // In an audio call this button must not open the camera again.
    CallManager::changeCamera();
    EXPECT_FALSE(CallManager::camera());

    CallMedia::closeMediaNetwork();
    // The media are closed on purpose here, so the failure counter has to stay at 0.
    EXPECT_FALSE(CallManager::getNC() || CallManager::getMicrophone() || CallManager::getIncomeStream());
    EXPECT_EQ(AudioRoute::playbackMode(), AudioRoute::MEDIA);
    EXPECT_EQ(failures, 0);
}

TEST_F(CallMediaTest, aTalkKnowsThatItsSoundIsGone)
{
    // Held by a pointer because the test takes the server away before its own end.
    auto server = std::make_unique<LocalServer>();
    talk();
    EXPECT_TRUE(CallManager::getNC());
    server->tell("away 1");
    EXPECT_TRUE(untilTrue([] { return !CallManager::getMicrophone(); }));
    // There is no microphone to mute at this moment. The record has to keep the wish, and the
    // microphone opened after the break must start with a gain of 0.
    CallManager::muteMicrophone();
    const auto video = make<LiveVideo>(QSizeF(100, 100));
    EXPECT_TRUE(untilTrue([&] {
        // The stream is missing during the break and may be a new one afterwards, so it is fetched
        // in each round.
        if (const auto& income = CallManager::getIncomeStream())
            video->show(income->pictures());
        return video->pictureSize() == QSize(480, 270);
    })) << "a short break ends the talk's sound and pictures for good";
    EXPECT_EQ(CallManager::getMicrophone()->gain(), 0) << "who fell silent during the break is heard";
    CallManager::muteMicrophone();
    server.reset();
    EXPECT_TRUE(untilTrue([] { return !CallManager::getNC(); }));
    CallManager::muteMicrophone(); // the talk is still there
    EXPECT_TRUE(call->mute);
}

TEST_F(CallMediaTest, withoutEchoCancellingOneSideSpeaksAtATime)
{
    const LocalServer server;
    call->mode = CallManager::MODE_AUDIO;
    // One side without echo cancelling is enough for taking turns: the microphone is muted while
    // the far side speaks and comes back when it falls silent. The route follows, MEDIA while
    // listening and VOICE while speaking.
    call->farEncMic = false;
    call->phase = -1; // was called
    talk();
    // He hears his own speech from the far side.
    EXPECT_TRUE(untilTrue([] { return CallManager::isMicrophoneMuted(); }));
    EXPECT_EQ(AudioRoute::playbackMode(), AudioRoute::MEDIA);
    EXPECT_TRUE(untilTrue([] { return !CallManager::isMicrophoneMuted(); }));
    EXPECT_EQ(AudioRoute::playbackMode(), AudioRoute::VOICE);
}

TEST_F(CallMediaTest, anAnswerThatComesTooLateOpensNothing)
{
    pose("android");
    QStringList answers;
    const auto ask = [&] { CallMedia::askAccess([&](bool granted) { answers += granted ? "yes" : "no"; }); };
    ask();
    tap("Don't allow");
    // The call changes between the two prompts, from "1" to "2", so the finished question must not
    // call back at all.
    call->id = "2";
    tap("Allow");
    EXPECT_EQ(answers, QStringList()) << "that was about another call";
    ask();
    // One device refused and one allowed is enough for an ordinary call, and the answer comes at
    // once without a prompt. Video recognition needs the camera, so the same permissions give "no"
    // below.
    EXPECT_EQ(answers, QStringList {"yes"});
    call->videoRecognition = true;
    ask();
    EXPECT_EQ(answers.last(), "no") << "whom nobody sees nobody can identify";
    CallManager::changeLocalCallMode(CallManager::MODE_VIDEO);
    EXPECT_FALSE(CallManager::camera()) << "the user has refused it";
}

TEST_F(CallMediaTest, streamsHaveNamesThatNobodyGuesses)
{
    const QString name = CallMedia::generateStreamID();
    EXPECT_GT(name.size(), 32 + 5);
    EXPECT_NE(name, CallMedia::generateStreamID());
    EXPECT_TRUE(CallMedia::generateStreamID(7).startsWith("c_"));
    // The number is filled up to two digits: 7 becomes "_07", while 123 stays "_123".
    EXPECT_TRUE(CallMedia::generateStreamID(7).endsWith("_07"));
    EXPECT_TRUE(CallMedia::generateStreamID(123).endsWith("_123"));
}
