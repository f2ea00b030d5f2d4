/*
 * Plays the people around a phone call against CallManager: a test acts as the phone's user
 * through place(), accept() and cancel() or by tapping, while the other side is either a packet
 * made by arrive() or a partner that the test server plays. Signals write every status into
 * statuses and the last dialog's text into told, and the tests compare these with the screen shown
 * and with isIdle(). The base fixture turns webRTCAvaliable off, so calls appear on the app's own
 * screens; LostCallTest and a few tests turn it on and look at the native views instead.
 * CallManager's state is static, so a call has to be ended before the next test begins.
 */
#include "sys/callManager/CallManager.h"

#include "Config.h"
#include "MobileGui.h"
#include "bridges/MorvaneExtensionAndroid.h"
#include "platform/Application.h"
#include "platform/Attention.h"
#include "platform/AudioRoute.h"
#include "platform/MediaAccess.h"
#include "platform/Reachability.h"
#include "platform/ScreenSleep.h"
#include "screens/base/ScreenFactory.h"
#include "support/EmptyScreen.h"
#include "support/EngineTest.h"
#include "sys/auth/Auth.h"
#include "sys/auth/SessionEnd.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/Screens.h"
#include "vo/CallVO.h"

namespace {
// These two stand outside the fixture because the signals take plain function pointers, and a
// lambda that becomes one can't capture the fixture.
QStringList statuses;
QString told;

class CallManagerTest : public EngineTest {
protected:
    CallManagerTest()
    {
        Config::webRTCAvaliable = false; // the app's own screens
        // Empty screens stand in for the call's screens, as the tests ask just for the name of the
        // one shown.
        for (const ScreenClass* screen : {&Screens::CallScreen, &Screens::TalkScreen, &Screens::TalkScreenRecognition})
            ScreenFactory::add(*screen, &ScreenFactory::makerOf<EmptyScreen>);
        CallManager::init();
        CallManager::S_CALL_STATUS_CHANGED.add(+[](QString status) { statuses += status; });
        // The dialog is closed as soon as its text is kept, so that it doesn't lie over the
        // screens and prompts that a test looks at next.
        DialogManager::S_SHOW.add(+[](const ScreenClass*, const std::shared_ptr<ScreenData>& data) {
            told = std::dynamic_pointer_cast<DialogData>(data)->text;
            DialogManager::closeDialog();
        });
        // Both outlive a test, so what the one before has left is dropped before signing in.
        statuses.clear();
        told = "";
        signIn();
        // Calls begin from here, which lets the tests check that the end of a call leads back to
        // the screen before it.
        screens.show(Screens::PaymentsScreen);
        seconds(1);
    }
    ~CallManagerTest() override
    {
        // A test may stop in the middle of a call. Without this the next one would start with that
        // call still there.
        CallManager::cancel();
        Config::webRTCAvaliable = true;
    }

    void arrive(const char* method, QJsonObject data = {}, const QString& sender = "u2000")
    {
        // The sender stands both inside the data and around it, the way a packet relayed by the
        // server looks here. A test that passes its own sender changes both.
        data.insert("senderUID", sender);
        // Without an id the packet belongs to the latest offer(): after the first one calls is 1,
        // so the id is "call1".
        if (!data.contains("id"))
            data["id"] = "call" + QString::number(calls);
        WSClient::handlePacket({{"method", "blackHole"},
            {"data", QJsonObject {{"sender", sender}, {"data", QJsonObject {{"method", method}, {"data", data}}}}}});
        seconds(0.5);
    }
    // Of the call that rings, else of a new one.
    void offer(const QJsonObject& more = {})
    {
        // While a call rings the number stays, so a second offer() repeats "call1" as a resent
        // packet would. When idle it goes up and the next call is "call2".
        if (isIdle())
            ++calls;
        QJsonObject data {{"uid", "u2000"}, {"name", "Somebody"}, {"mode", "modeAudio"}, {"farID", "far"}};
        // Given fields replace the defaults, but the sender stays u2000. So offer({{"uid",
        // "u2006"}}) is a packet from u2000 that claims to be from u2006.
        for (auto field = more.begin(); field != more.end(); ++field)
            data[field.key()] = field.value();
        arrive("call_placed", data);
    }
    // The phone's user is asked before his first talk.
    void allowMedia()
    {
        // Two prompts come one after the other, one for each device, so the second "Allow" has to
        // be waited for again.
        EXPECT_TRUE(until("Allow"));
        tap("Allow");
        EXPECT_TRUE(until("Allow"));
        tap("Allow");
        seconds(1);
    }
    // Empties the list while returning it, so each check sees what has happened since the check
    // before.
    QStringList reached() { return std::exchange(statuses, {}); }
    // A record with an empty uid counts as no call, just like a missing record.
    static bool isIdle() { return !CallManager::getCallVO() || CallManager::getCallVO()->uid.isEmpty(); }

    int calls = 0;
};
}

TEST_F(CallManagerTest, whoIsCalledDoesWhatHeIsKnownFor)
{
    // The server's u2000 picks up by himself, so "accepted" is reached without a packet from the
    // test.
    CallManager::place({.userUID = "u2000", .userName = "Partner"});
    seconds(1);
    EXPECT_EQ(screens.shown(), "CallScreen");
    allowMedia();
    EXPECT_EQ(screens.shown(), "TalkScreen");
    CallManager::cancel();
    seconds(1);
    EXPECT_EQ(screens.shown(), "PaymentsScreen") << "it was there before";
    EXPECT_EQ(reached(), QStringList({"start", "accepted", "statusCanceledBySelf"}));

    // The first pair gives the list its type, so the second can be written in bare braces. A
    // rejection is followed by this side's own cancel and leaves three statuses; a busy partner
    // ends the call with "busy" alone.
    for (const auto& [uid, end] :
        {std::pair("u2006", "start rejected statusCanceledBySelf"), {"u2009", "start busy"}}) {
        CallManager::place({.userUID = uid});
        EXPECT_TRUE(untilTrue([] { return isIdle(); })) << uid;
        EXPECT_EQ(reached().join(' '), end);
    }
    // u2003 doesn't answer. The call must still be there after 44 seconds and be gone after 46, so
    // the limit for an unanswered call lies between the two.
    CallManager::place({.userUID = "u2003"});
    told = "";
    seconds(44);
    EXPECT_FALSE(isIdle());
    seconds(2);
    EXPECT_TRUE(isIdle());
    EXPECT_NE(told, "") << "nobody says why";
    // Running out of time adds no status, which leaves the dialog as the sign of the end.
    EXPECT_EQ(reached(), QStringList {"start"});
}

TEST_F(CallManagerTest, aCallIsAnsweredByTheOneWhoIsCalled)
{
    offer();
    EXPECT_EQ(screens.shown(), "CallScreen");
    // This has the id of the ringing call, so it counts as a repetition and must not change what
    // the call is.
    offer({{"videoRecognition", true}, {"entryPointID", Config::EP_VI_DEF}});
    EXPECT_FALSE(CallManager::getCallVO()->videoRecognition) << "a call becomes the bank's while it rings";
    // It comes from u2000, who placed the call. An answer counts when it is given on this phone,
    // so no "accepted" may follow.
    arrive("call_accept", {{"farID", "x"}});
    EXPECT_EQ(reached(), QStringList {"placed"}) << "the caller has answered his own call";
    arrive("call_changeMode", {{"mode", "modeVideo"}});
    EXPECT_EQ(CallManager::getCallVO()->mode, "modeVideo");

    CallManager::accept(CallManager::MODE_AUDIO);
    allowMedia();
    EXPECT_EQ(screens.shown(), "TalkScreen");
    // A repeated offer and a change of mode still arrive after the answer. Neither may bring back
    // the CallScreen.
    offer();
    arrive("call_changeMode", {{"mode", "modeVideo"}});
    EXPECT_EQ(screens.shown(), "TalkScreen") << "it rings again";
    // The next three packets each miss the talk by one detail: an offer and a cancel with another
    // id, then a cancel with the right id from the wrong person.
    offer({{"id", "call2"}});
    arrive("call_cancel", {{"id", "call2"}});
    arrive("call_cancel", {}, "u2006");
    EXPECT_FALSE(isIdle()) << "that was another call";
    arrive("call_swipeCams");
    EXPECT_EQ(CallManager::getCallVO()->cameraIndex, 1);
    arrive("call_cancel");
    EXPECT_TRUE(isIdle());
    EXPECT_EQ(screens.shown(), "PaymentsScreen");
    // "placed" is missing here because the earlier reached() has already taken it.
    EXPECT_EQ(reached(), QStringList({"accepted", "canceled"}));
}

TEST_F(CallManagerTest, nobodyPosesAsAnother)
{
    // The packet is sent by u2000 but names u2006 as the caller, and this mismatch alone must keep
    // it from ringing.
    offer({{"uid", "u2006"}});
    EXPECT_TRUE(isIdle()) << "under another's name";
    loadList();
    offer({{"videoRecognition", true}, {"entryPointID", Config::EP_VI_DEF}});
    EXPECT_TRUE(isIdle()) << "the user has not asked to be identified";
    EXPECT_EQ(reached(), QStringList());
}

TEST_F(CallManagerTest, aRingEnds)
{
    offer();
    // The sender is the user's own account with a different clientID, which means that another of
    // his devices has picked up.
    arrive("call_accept", {{"clientID", "the user's tablet"}}, Auth::uid());
    EXPECT_TRUE(isIdle()) << "answered elsewhere";
    // The id of an ended call must stay known, or a late packet would make the phone ring again.
    // This offer() also raises calls to 2, so the next plain one is "call3".
    offer({{"id", "call1"}}); // was still on its way
    EXPECT_TRUE(isIdle());
    EXPECT_EQ(reached(), QStringList {"placed"});
    offer();
    // No cancel comes from the caller, so the ring has to end by its own limit, and it reports
    // "canceled" as if he had hung up.
    seconds(61); // the caller's network is gone
    EXPECT_TRUE(isIdle());
    EXPECT_EQ(reached(), QStringList({"placed", "canceled"}));
    offer();
    // The session ends during the ring. Closing the call would normally lead back to the screen
    // before it, which must not happen over the AuthScreen.
    screens.show(Screens::AuthScreen);
    SessionEnd::come();
    seconds(1);
    EXPECT_TRUE(isIdle());
    EXPECT_EQ(screens.shown(), "AuthScreen") << "the call leads into the ended session";
}

TEST_F(CallManagerTest, whoClosesADesktopsWindowLeavesNobodyAloneInACall)
{
    pose("desktop");
    // Sends the signal of the closing app and tells whether the call has ended by it.
    const auto exit = [this] {
        Application::onExiting().call();
        return isIdle();
    };
    offer();
    EXPECT_FALSE(exit()) << "it may ring on his phone, too";
    CallManager::accept(CallManager::MODE_AUDIO);
    seconds(1);
    EXPECT_TRUE(exit());
    CallManager::place({.userUID = "u2003"});
    EXPECT_TRUE(exit());
    // The ring adds no end of its own; the two "statusCanceledBySelf" belong to the answered and
    // the placed call. The outer parentheses keep the macro from taking the commas in the braces
    // for its own.
    EXPECT_EQ(reached(), (QStringList {"placed", "accepted", "statusCanceledBySelf", "start", "statusCanceledBySelf"}));
}

TEST_F(CallManagerTest, whoLosesHisConnectionMayCallOnceMore)
{
    offer();
    // The same caller with a new id replaces his ringing call, which is why "canceled" and a
    // second "placed" follow the first.
    offer({{"id", "again"}});
    EXPECT_EQ(CallManager::getCallVO()->id, "again");
    EXPECT_EQ(screens.shown(), "CallScreen");
    // Neither the replaced id nor a different caller may take the place of the call that rings
    // now.
    offer({{"id", "call1"}}); // was still on its way
    arrive("call_placed", {{"id", "another"}, {"uid", "u2006"}}, "u2006");
    EXPECT_EQ(CallManager::getCallVO()->id, "again");
    EXPECT_EQ(reached(), (QStringList {"placed", "canceled", "placed"}));
}

TEST_F(CallManagerTest, whoAnswersACallThatHasEndedHearsOfItsEnd)
{
    CallManager::place({.userUID = "u2003"});
    const QString id = CallManager::getCallVO()->id;
    CallManager::cancel();
    // The wait comes before the counting, so that packets still under way from place() and
    // cancel() are in the first number and don't pass for the reply.
    const auto packets = [this] {
        untilTrue([] { return false; }, 0.3);
        return server.log().count("blackHole");
    };
    const auto before = packets();
    arrive("call_accept", {{"id", id}}, "u2003");
    // Exactly one more packet: the one who answered is told, and told once.
    EXPECT_EQ(packets(), before + 1);
}

TEST_F(CallManagerTest, aCallFromTheUsersOtherPhoneLeavesThisOnesTalkAlone)
{
    offer();
    CallManager::accept(CallManager::MODE_AUDIO);
    allowMedia();
    // The id here is the default "call1", that of the talk itself, and it must change nothing. The
    // same packet with a foreign id ends the talk.
    arrive("call_busy"); // says with whom he talks
    EXPECT_FALSE(isIdle());
    arrive("call_busy", {{"id", "another"}});
    EXPECT_TRUE(isIdle());
}

TEST_F(CallManagerTest, aRingCallsTheUserBackToTheApp)
{
    int news = 0;
    Attention::onAsked().add(bound(&stage(), [&news] { ++news; }));
    // The user's own call must not ask for his attention; just the ring that comes in does.
    CallManager::place({.userUID = "u2003"});
    CallManager::cancel();
    EXPECT_EQ(news, 0);
    offer();
    EXPECT_EQ(news, 1);
}

TEST_F(CallManagerTest, nothingElseTakesTheScreenOfACall)
{
    offer();
    const auto chat = make<ScreenData>();
    MobileGui::setBackToMainScreen(*chat);
    // The change is held back rather than dropped: the ChatScreen appears once the call is over,
    // and its way back is the screen from before the call.
    MobileGui::changeMainScreen(Screens::ChatScreen, chat); // the server has answered a tap from before
    seconds(1);
    EXPECT_EQ(screens.shown(), "CallScreen") << "it can't be ended now";
    arrive("call_cancel");
    seconds(0.5);
    EXPECT_EQ(screens.shown(), "ChatScreen");
    EXPECT_EQ(chat->backScreen, &Screens::PaymentsScreen) << "it leads back into the call";
}

TEST_F(CallManagerTest, ofTwoDevicesThatAnswerAtOnceTheFirstOneTalks)
{
    const QJsonObject tablets {{"clientID", "the user's tablet"}};
    offer();
    CallManager::accept(CallManager::MODE_AUDIO);
    arrive("call_accept", tablets, Auth::uid()); // before this phone's own answer comes back
    EXPECT_TRUE(untilTrue(&isIdle));
    // The prompts are still open though the call is gone. Granting them now must not open a talk.
    allowMedia();
    EXPECT_EQ(screens.shown(), "PaymentsScreen");

    offer();
    CallManager::accept(CallManager::MODE_AUDIO);
    // Used as a pause, so its result is ignored. The phone's own answer comes back in this time,
    // and from then on a later answer from the tablet loses.
    untilTrue(&isIdle, 0.5); // its own answer
    arrive("call_accept", tablets, Auth::uid());
    EXPECT_FALSE(untilTrue(&isIdle, 0.5));
    // The tablet may have had no connection when this phone answered.
    static int rejects = 0;
    // The comparison gives 0 or 1, so this counts the call_reject packets that come by.
    WSClient::S_BLACK_HOLE.add(+[](QJsonObject packet) { rejects += packet.value("data")["method"] == "call_reject"; });
    arrive("call_accept", tablets, Auth::uid());
    EXPECT_TRUE(untilTrue([] { return rejects > 0; }));
    arrive("call_ping", {{"missed", true}}); // so this phone's answer comes once more
    EXPECT_FALSE(untilTrue(&isIdle, 0.5));
    // A reject from the user's own account, sent in the tablet's name, does end the call.
    arrive("call_reject", tablets, Auth::uid()); // the caller ends by it
    EXPECT_TRUE(isIdle());
}

TEST_F(CallManagerTest, aTalkEndsWhenTheOtherSideIsGone)
{
    offer();
    CallManager::accept(CallManager::MODE_AUDIO);
    allowMedia();
    reached();
    // Each round takes 9.5 seconds, as arrive() waits for half a second too. The talk outlives
    // 28.5 seconds in all because every ping starts the wait anew.
    for (int i = 0; i < 3; ++i) {
        seconds(9);
        arrive("call_ping");
    }
    seconds(9);
    WS::S_CONNECTED.invoke(); // the pings of the last seconds are lost
    // By now the last ping is more than 22 seconds old. The talk still stands because the new
    // connection has restarted the wait.
    seconds(13);
    EXPECT_FALSE(isIdle());
    // The bank's silence makes the app connect anew, which gives the other side more time.
    EXPECT_TRUE(untilTrue([this] {
        seconds(1);
        return isIdle();
    }));
    EXPECT_EQ(screens.shown(), "PaymentsScreen");
    EXPECT_EQ(reached(), QStringList());
}

TEST_F(CallManagerTest, aTalkOutlivesABreakThatTookItsSoundToo)
{
    offer();
    CallManager::accept(CallManager::MODE_AUDIO);
    allowMedia();
    // Together with the 13 seconds below this makes more than 21 seconds without a ping. The
    // silence must not count while this phone's own media connection was gone.
    seconds(8);
    server.tell("away 60");
    ASSERT_TRUE(untilTrue([] { return !CallManager::getNC(); }));
    WS::S_CONNECTED.invoke(); // the sound is tried again a little later
    seconds(13);
    EXPECT_FALSE(isIdle()) << "nobody could have pinged";
}

TEST_F(CallManagerTest, aLostNetworkLeadsOutOfTheTalk)
{
    offer();
    CallManager::accept(CallManager::MODE_AUDIO);
    allowMedia();
    Reachability::setNetwork(false);
    seconds(25);
    EXPECT_TRUE(isIdle());
    EXPECT_EQ(screens.shown(), "RootScreen") << "the payments, where it began, can't be opened now";
    // The network's state is shared by the whole process, so it has to be back for the next test.
    Reachability::setNetwork(true);
}

TEST_F(CallManagerTest, anAnsweredCallWaitsForTheCallersPermission)
{
    Config::webRTCAvaliable = true;
    NativeExtensionController::init();
    CallManager::place({.userUID = "u2000", .userName = "Partner"});
    EXPECT_TRUE(until("Allow"));
    // Unanswered calls end after about 45 seconds, as the first test shows. This one is answered,
    // so that limit must no longer apply while the prompt is open.
    seconds(50); // longer than a call without an answer
    EXPECT_FALSE(isIdle());
    allowMedia();
    EXPECT_TRUE(sees("Hang up"));
}

TEST_F(CallManagerTest, aPhoneShowsTheCallInItsOwnViews)
{
    Config::webRTCAvaliable = true;
    NativeExtensionController::init();
    // Set by hand to stand for an open dialog, which a call in the native views has to leave
    // alone.
    MobileGui::dialogShowed = true;
    offer();
    EXPECT_TRUE(MobileGui::dialogShowed) << "what was typed in a dialog stays below them";
    MobileGui::dialogShowed = false;
    offer(); // comes until the caller knows that it rings
    tap("Answer");
    allowMedia();
    EXPECT_TRUE(sees("Hang up"));
    // The native views lie over the app, so its own screen doesn't change during the talk.
    EXPECT_EQ(screens.shown(), "PaymentsScreen");
    // The repeated offer is reported as well, hence "placed" twice.
    EXPECT_EQ(reached(), QStringList({"placed", "placed", "accepted"}));
    EXPECT_TRUE(AudioRoute::isSpeakerphoneOn());
    EXPECT_TRUE(ScreenSleep::isPrevented()) << "the screen goes dark in the middle of a talk";
    tap("Hang up");
    seconds(1);
    EXPECT_TRUE(isIdle());
    EXPECT_FALSE(ScreenSleep::isPrevented());
    EXPECT_FALSE(sees("Hang up"));
    EXPECT_EQ(reached(), QStringList());
}

TEST_F(CallManagerTest, whoRefusesTheMicrophoneCanEndTheCall)
{
    Config::webRTCAvaliable = true;
    NativeExtensionController::init();
    offer();
    tap("Answer");
    // One refusal for each device. The call stays on screen without them, so the user must still
    // be able to end it.
    for (int device = 0; device < 2; ++device) {
        EXPECT_TRUE(until("Don't allow"));
        tap("Don't allow");
    }
    seconds(1);
    tap("Hang up");
    seconds(1);
    EXPECT_TRUE(isIdle());
    EXPECT_FALSE(sees("Hang up"));
}

TEST_F(CallManagerTest, whoHasRefusedTheMicrophoneMayAnswerOnceMore)
{
    offer();
    CallManager::accept(CallManager::MODE_AUDIO);
    for (int device = 0; device < 2; ++device) {
        EXPECT_TRUE(until("Don't allow"));
        tap("Don't allow");
    }
    seconds(1);
    EXPECT_EQ(screens.shown(), "CallScreen");
    // Both permissions are now given from outside the app, so the second accept() must open the
    // talk without a prompt.
    MediaAccess::provide({}); // in the phone's settings
    CallManager::accept(CallManager::MODE_AUDIO);
    seconds(1);
    EXPECT_EQ(screens.shown(), "TalkScreen");
}

// The two phones find each other by what the app carries from one to the other.
class LostCallTest : public CallManagerTest {
protected:
    LostCallTest()
    {
        Config::webRTCAvaliable = true;
        NativeExtensionController::init();
        // Collects the type of every signaling message that reaches this phone, in the order of
        // arrival.
        WSClient::S_SIGNALING.add(
            +[](QJsonObject payload) { heard() += payload["message"].toObject()["type"].toString(); });
        heard().clear();
    }
    // This runs before the base destructor, so the cancel() there finds the network on.
    ~LostCallTest() override { Reachability::setNetwork(true); }

    void beCalled()
    {
        // The server lets u2000 call with video. A failed ASSERT leaves just this helper, not the
        // test that has called it.
        server.tell("call u2000 video");
        ASSERT_TRUE(until("Partner: calls"));
    }
    void say(const QString& type)
    {
        // Acts as the native side that wants a message sent to the other phone. say("hello") gives
        // {"type":"hello"}; the type is put in as it is, so it must not contain quotes.
        StatusEvent event {.code = "Call.sendMessage", .level = QStringLiteral(R"({"type":"%1"})").arg(type)};
        MobileGui::androidExtension->onStatus().call(event);
    }
    bool hasBankHungUp() { return server.order("video on").contains("nobody talks"); }
    static QStringList& heard() // by the phone
    {
        // It is never deleted, so the signal's listener can use it until the process ends.
        static auto* const types = new QStringList;
        return *types;
    }
};

TEST_F(LostCallTest, whoAnswersWithoutAConnectionTalksWhenItIsBack)
{
    beCalled();
    Reachability::setNetwork(false);
    // The answer is given while nothing can be sent. It has to be kept and delivered later, or the
    // caller would go on ringing.
    tap("Answer");
    allowMedia();
    EXPECT_TRUE(sees("Partner: connecting"));
    Reachability::setNetwork(true);
    EXPECT_TRUE(until("Partner: connected"));
}

TEST_F(LostCallTest, whoCallsHearsTheAnswerThatHeHasMissed)
{
    CallManager::place({.userUID = "u2000", .userName = "Partner"});
    EXPECT_TRUE(untilTrue([this] { return server.log().contains("call_received"); }));
    Reachability::setNetwork(false);
    // The partner's answer reaches the server while this phone is cut off, so the view still says
    // "ringing" until the network is back.
    EXPECT_TRUE(untilTrue([this] { return server.log().contains("call_accept"); }));
    EXPECT_TRUE(sees("Partner: ringing"));
    Reachability::setNetwork(true);
    allowMedia();
    EXPECT_TRUE(until("Partner: connected"));
}

TEST_F(LostCallTest, aSleepingPhoneIsWokenThoughTheOfferWasLost)
{
    server.tell("online u2003 off");
    const auto wakes = [this] { return server.log().count("WS pushToUser"); };
    CallManager::place({.userUID = "u2003"});
    // The network goes right after place(), so the wake-up has to be asked for again on the new
    // connection. Two requests in the log prove it.
    Reachability::setNetwork(false);
    Reachability::setNetwork(true);
    EXPECT_TRUE(untilTrue([&] { return wakes() == 2; }));
}

TEST_F(LostCallTest, aTalkGoesOnAfterABreak)
{
    beCalled();
    tap("Answer");
    allowMedia();
    EXPECT_TRUE(until("Partner: connected"));
    Reachability::setNetwork(false);
    // Both messages are said during the break, so they must be kept and then sent in the same
    // order.
    say("new address");
    say("and route");
    Reachability::setNetwork(true);
    EXPECT_TRUE(untilTrue([] { return heard().contains("and route"); }));

    server.tell("stall 60"); // a dead connection takes what it is given
    say("once more");
    // Far less than the 60 seconds of the stall: the app has to notice the dead connection itself
    // and send the message again on a new one.
    seconds(25);
    EXPECT_TRUE(untilTrue([] { return heard().contains("once more"); }));
    EXPECT_TRUE(sees("Partner: connected"));
    // A message may come twice when it is sent again after a break, so what counts is the order of
    // the first arrivals. "hello" comes from the connecting itself, not from say().
    heard().removeDuplicates();
    EXPECT_EQ(heard(), (QStringList {"hello", "new address", "and route", "once more"}));
}

TEST_F(LostCallTest, whoHangsUpWithoutAConnectionLeavesNobodyAlone)
{
    beCalled();
    tap("Answer");
    allowMedia();
    Reachability::setNetwork(false);
    tap("Hang up");
    seconds(1);
    EXPECT_TRUE(isIdle());
    // The call is over here while the other side still waits, which shows that the later hang-up
    // comes with the connection.
    EXPECT_FALSE(hasBankHungUp());
    Reachability::setNetwork(true);
    EXPECT_TRUE(untilTrue([this] { return hasBankHungUp(); }));
}

TEST_F(LostCallTest, aCallThatNeverConnectsEndsWithAWord)
{
    offer(); // of somebody who is gone
    tap("Answer");
    allowMedia();
    // Still connecting after 55 seconds and gone after 65, so the limit for connecting lies
    // between the two, and a dialog tells of the end.
    seconds(55);
    EXPECT_TRUE(sees("Somebody: connecting"));
    seconds(10);
    EXPECT_TRUE(isIdle());
    EXPECT_NE(told, "");
}
