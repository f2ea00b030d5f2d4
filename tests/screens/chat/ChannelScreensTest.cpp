/*
 * Plays a channel's life through the running app: entering it, its people and bans, its settings,
 * creating it and closing it. The fixture signs in and loads the channel list, openChannel picks a
 * channel by the user's role and leaves its screen data in ofChat, and showPeople uses that data
 * as the way back, so openChannel comes first. Orders to server.tell are given before the request
 * they are meant for. The outcome is judged by the texts on screen, by the channel object itself
 * and by how often the server was called.
 */
#include "MobileGui.h"
#include "gui/tools/ImagePreviewCrop.h"
#include "langs/Lang.h"
#include "platform/Files.h"
#include "platform/Pixels.h"
#include "platform/simulator/Gallery.h"
#include "support/AppTest.h"
#include "sys/auth/Auth.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/ws/WSClient.h"
#include "type/Screens.h"
#include "type/WSMethodType.h"
#include "vo/ChatVO.h"
#include "vo/screen/ChatScreenData.h"
#include "vo/screen/ChatSettingsData.h"

namespace {
class ChannelScreensTest : public AppTest {
protected:
    ChannelScreensTest()
    {
        start();
        signIn();
        ChannelsManager::getChannels();
        // ASSERT_ macros cannot be used in a constructor, so the result goes unchecked here. A
        // list that never fills shows up as an openChannel that finds nothing.
        untilTrue([] { return ChannelsManager::getAllChannels().size() > 2; });
    }

    // The first one in which the user has this role.
    ChatManager::Chat openChannel(const QString& role)
    {
        for (const auto& channel : ChannelsManager::getAllChannels()) {
            // A channel in whose user list the signed-in user is missing gives him no role and is
            // passed over like one with another role.
            const auto me = channel->getUser(Auth::uid());
            if (!me || me->role() != role)
                continue;
            ofChat = make<ChatScreenData>();
            ofChat->chatVO = channel;
            MobileGui::showChatScreen(ofChat);
            // Somebody has to be known as online before the channel is handed out, because the
            // tests go on to look for people by name.
            untilTrue([&] { return !ChatManager::getOnlineUsers(channel->uid()).empty(); });
            seconds(1);
            return channel;
        }
        return nullptr;
    }
    // As the gear in the chat's bar does.
    void showPeople(const ChatManager::Chat& channel)
    {
        // The channel must not be null, as its uid is read at once, and ofChat must already hold
        // the data of the same channel.
        const auto data = make<ChatSettingsData>();
        data->chatId = channel->uid();
        data->backScreen = &Screens::ChatScreen;
        data->backScreenData = ofChat;
        MobileGui::changeMainScreen(Screens::ChannelInfoModeratorScreen, data);
        seconds(1);
    }
    void hold(const QString& text)
    {
        // The place is read once before the press. The menu that a long press opens may cover the
        // text, and the finger still has to leave where it came down.
        const QPointF place = centre(text);
        press(place.x(), place.y());
        seconds(1.2);
        release(place.x(), place.y());
        seconds(1);
    }

    // Empty until openChannel has found a channel.
    std::shared_ptr<ChatScreenData> ofChat {};
};
}

TEST_F(ChannelScreensTest, aBanCountsUntilItIsLifted)
{
    showPeople(openChannel(ChatUserVO::ROLE_OWNER));
    ASSERT_TRUE(until("Partner"));
    hold("Partner");
    tap("Ban");
    seconds(1);
    ASSERT_TRUE(sees("Reason for ban"));
    // The first tap chose the entry in the menu, this one confirms while the reason is being asked
    // for.
    tap("Ban");
    seconds(1);
    tap("Banned");
    ASSERT_TRUE(until("Partner"));
    seconds(0.5);
    tap("Partner");
    seconds(1);
    tap("Unban");
    EXPECT_TRUE(untilTrue([&] { return !sees("Partner"); }));
    int asked = 0;
    // Waits until the number of requests has settled. With 2 calls made, the first turn sets asked
    // to 2 and gives a third one time to come; if none comes, the condition ends the loop and the
    // check below holds. A list asked for without end uses up all eight turns and leaves the two
    // numbers apart.
    for (int i = 0; i < 8 && asked != server.callsOf("irc.getBans"); ++i) {
        asked = server.callsOf("irc.getBans");
        untilTrue([&] { return server.callsOf("irc.getBans") != asked; }, 1);
    }
    EXPECT_EQ(server.callsOf("irc.getBans"), asked) << "a list that is here is not asked for again and again";
}

TEST_F(ChannelScreensTest, itsEndIsHeardOfAtAMembersProfile)
{
    const auto channel = openChannel(ChatUserVO::ROLE_OWNER);
    showPeople(channel);
    ASSERT_TRUE(until("Partner"));
    tap("Partner");
    seconds(1);
    ASSERT_EQ(MobileGui::mainScreenClass(), &Screens::UserProfileScreen);
    // Ordered before the closing is announced, so an app that reacts by asking for the chat is
    // told that there is none.
    server.tell("fail chat.get chat.02 No chat");
    WSClient::call_blackHoleToGroup(
        "public", "send", "mobile", WSMethodType::CHANNEL_CLOSED, {{"cuid", channel->uid()}, {"senderUID", "u2000"}});
    // The object held since openChannel has to be disposed although a profile, and not the chat,
    // is on screen.
    EXPECT_TRUE(untilTrue([&] { return channel->isDisposed(); }));
}

TEST_F(ChannelScreensTest, whoIsThereIsAskedAnewAfterALostConnection)
{
    showPeople(openChannel(ChatUserVO::ROLE_OWNER));
    ASSERT_TRUE(until("Partner"));
    // From here on the test only looks and taps nothing, so the list has to fill again through the
    // app's own reconnection.
    server.tell("away 4");
    EXPECT_TRUE(until(Lang::noInternetConnection)) << "it looks as if nobody were there";
    EXPECT_TRUE(until("Partner", 60)) << "a slow phone looks after its connection more rarely";
    EXPECT_FALSE(sees(Lang::noInternetConnection));
}

TEST_F(ChannelScreensTest, whoIsThereIsKnownAgainAfterAChatWithOneOfThem)
{
    const auto channel = openChannel(ChatUserVO::ROLE_OWNER);
    showPeople(channel);
    ASSERT_TRUE(until("Partner"));
    const auto other = make<ChatScreenData>();
    other->type = ChatScreenType::User;
    other->usersUIDs = {"u2000"};
    MobileGui::showChatScreen(other);
    // Null is ruled out as well as the channel, since for a moment there may be no current chat at
    // all.
    ASSERT_TRUE(untilTrue([&] { return ChatManager::getCurrentChat() && ChatManager::getCurrentChat() != channel; }));
    seconds(1);
    showPeople(channel);
    ASSERT_TRUE(sees("In chat"));
    EXPECT_TRUE(until("Partner"));
}

TEST_F(ChannelScreensTest, whoIsThereInSecretStaysSo)
{
    const auto channel = openChannel(ChatUserVO::ROLE_OWNER);
    const auto partner = channel->getUser("u2000");
    ASSERT_TRUE(partner);
    partner->setSecret(true);
    showPeople(channel);
    ASSERT_TRUE(until("Secret"));
    EXPECT_FALSE(sees("Partner"));
    hold("Secret");
    EXPECT_FALSE(sees("Partner"));
    tap("Kick");
    seconds(1);
    EXPECT_FALSE(sees("Partner"));
    pressKey("back");
    seconds(1);
    tap("Secret");
    seconds(1);
    EXPECT_TRUE(sees("In chat")) << "his profile would tell who he is";
    // The role goes on and then off, so a change in either direction has had its chance to bring
    // the name back into the list.
    for (const bool on : {true, false}) {
        server.tell("moderator " + channel->uid() + " u2000 " + (on ? "on" : "off"));
        ASSERT_TRUE(untilTrue([&] { return partner->isChatModerator() == on; }));
        seconds(0.5);
    }
    EXPECT_TRUE(sees("Secret"));
    EXPECT_FALSE(sees("Partner"));
}

TEST_F(ChannelScreensTest, whoLosesTheRoleSeesWhatReadersSee)
{
    const auto channel = openChannel(ChatUserVO::ROLE_MODERATOR);
    ASSERT_TRUE(channel);
    showPeople(channel);
    ASSERT_TRUE(sees("Banned"));
    // The order takes the channel, the user and on or off. Here the user himself loses the role
    // while the moderators' screen is open, and it has to change without a tap.
    server.tell("moderator " + channel->uid() + ' ' + Auth::uid() + " off");
    EXPECT_TRUE(until("About channel"));
    seconds(1); // the old screen has slid away
    EXPECT_FALSE(sees("Banned"));
}

TEST_F(ChannelScreensTest, whatTheServerRefusesIsTakenBack)
{
    const auto channel = openChannel(ChatUserVO::ROLE_OWNER);
    showPeople(channel);
    tap("Channel Settings");
    seconds(1);
    // A copy, because the title takes on a new name before the server has agreed to it.
    const QString name = channel->title();
    server.tell("fail irc.topic irc..04 No access");
    tap(name);
    seconds(0.3);
    type("Refused");
    tap("Notifications"); // leaves the line
    // The title equals the old name also before anything was sent, so the count has to show that
    // the attempt was made.
    EXPECT_TRUE(untilTrue([&] { return server.callsOf("irc.topic") == 1 && channel->title() == name; }));

    // Two names on their way: the first one was never the channel's.
    int sent = server.callsOf("irc.topic");
    for (const QString& next : {QString("First"), QString("Second")}) {
        server.tell("fail irc.topic irc..04 No access");
        server.tell("hold irc.topic");
        // The title as it stands now: in the second turn the line already says First.
        tap(channel->title());
        seconds(0.3);
        type(next);
        tap("Notifications");
        ++sent;
        ASSERT_TRUE(untilTrue([&] { return server.callsOf("irc.topic") == sent; }));
    }
    ASSERT_EQ(channel->title(), "Second");
    server.tell("release");
    // The second change began when the title was First. Going back one step only would end at a
    // name that the server never accepted, so both refusals together have to lead to the name from
    // before.
    EXPECT_TRUE(untilTrue([&] { return channel->title() == name; }));
}

TEST_F(ChannelScreensTest, aChannelClosesWhenTheServerSaysSo)
{
    showPeople(openChannel(ChatUserVO::ROLE_OWNER));
    tap("Channel Settings");
    seconds(1);
    const auto close = [this] {
        tap("Close channel");
        seconds(1);
        tap("Yes");
    };
    // One order refuses one call, so the second close() below goes through.
    server.tell("fail irc.close irc..04 No access");
    close();
    // Until the answer is here the screen takes no taps.
    ASSERT_TRUE(until("You have no access"));
    EXPECT_TRUE(sees("Channel Settings"));
    close();
    EXPECT_TRUE(untilTrue([this] { return !sees("Channel Settings"); }));
}

TEST_F(ChannelScreensTest, whoGoesBackIntoAClosingChannelIsLedOut)
{
    server.tell("expect No access\nexpect no such chat");
    showPeople(openChannel(ChatUserVO::ROLE_OWNER));
    tap("Channel Settings");
    seconds(1);
    // The answer is held back so that the user can walk back into the chat while its closing is
    // still under way.
    server.tell("hold irc.close");
    tap("Close channel");
    seconds(1);
    tap("Yes");
    seconds(1);
    pressKey("back");
    seconds(1);
    pressKey("back");
    ASSERT_TRUE(until("Type a message..."));
    ASSERT_TRUE(untilTrue([this] { return server.callsOf("irc.close") == 1; }));
    server.tell("release");
    EXPECT_TRUE(untilTrue([] { return MobileGui::mainScreenClass() == &Screens::RootScreen; }));
}

TEST_F(ChannelScreensTest, aTitleIsKeptWhenTheScreenIsLeftAtOnce)
{
    const auto channel = openChannel(ChatUserVO::ROLE_OWNER);
    showPeople(channel);
    tap("Channel Settings");
    seconds(1);
    tap(channel->title());
    seconds(0.5);
    type("Roof gardens");
    // Nothing has confirmed the title up to here, so leaving the screen has to send it.
    MobileGui::S_BACK_PRESSED.invoke();
    EXPECT_TRUE(untilTrue([this] { return server.callsOf("irc.topic") == 1; }));
    EXPECT_EQ(channel->title(), "Roof gardens");
}

TEST_F(ChannelScreensTest, twoTapsMakeOneChannel)
{
    MobileGui::changeMainScreen(Screens::ChannelCreateSettingsScreen, make<ScreenData>());
    seconds(1);
    // There is no pause between the taps, so the second one comes while the first is still being
    // worked on.
    tap("Proceed");
    tap("Proceed");
    EXPECT_TRUE(until("Type a message..."));
    EXPECT_EQ(server.callsOf("irc.start"), 1);
}

TEST_F(ChannelScreensTest, whoIsCalledAwayFindsHisNewChannelAsItWas)
{
    // Both visits to the screen get the same object, which is all that the test carries from one
    // to the other.
    const auto data = make<ScreenData>();
    const auto show = [this](const ScreenClass& screen, const std::shared_ptr<ScreenData>& with) {
        MobileGui::changeMainScreen(screen, with);
        seconds(1);
    };
    show(Screens::ChannelCreateSettingsScreen, data);
    ASSERT_TRUE(until("Travel"));
    tap("Travel");
    tap("Enter channel title");
    type("Mountain huts");
    show(Screens::RootScreen, nullptr);
    show(Screens::ChannelCreateSettingsScreen, data);
    EXPECT_TRUE(sees("Mountain huts"));
    tap("Proceed");
    ASSERT_TRUE(untilTrue([] { return ChatManager::getCurrentChat() != nullptr; }));
    // Travel was chosen before the interruption, so a channel without a category would mean that
    // the choice was lost while the title was kept.
    EXPECT_FALSE(ChatManager::getCurrentChat()->settings.categories.isEmpty());
}

TEST_F(ChannelScreensTest, aCallTakesNoHalfWrittenDescriptionAway)
{
    const auto ofSettings = make<ChatSettingsData>();
    const auto channel = openChannel(ChatUserVO::ROLE_OWNER);
    ofSettings->chatId = channel->uid();
    ofSettings->backScreen = &Screens::ChatScreen;
    ofSettings->backScreenData = ofChat;
    // Runs one course on both screens. The parameter before is what the line holds already, so the
    // whole text to look for is before plus added. An ASSERT_ that fails in here leaves only the
    // lambda, and the test goes on.
    const auto write = [this](const ScreenClass& screen, const std::shared_ptr<ScreenData>& data, const QString& before,
                           const QString& added) {
        const QString text = before + added;
        MobileGui::changeMainScreen(screen, data);
        seconds(1);
        tap("About channel");
        seconds(2);
        type(added);
        server.tell("call u2006");
        ASSERT_TRUE(until("Incoming Call..."));
        EXPECT_FALSE(sees(text));
        server.tell("hangup");
        ASSERT_TRUE(until(text));
        seconds(2);
        // Typed without tapping into the line again: after the call the line must have the focus
        // and its cursor at the end.
        type(" more");
        EXPECT_TRUE(sees(text + " more"));
    };
    write(Screens::ChannelCreateSettingsScreen, make<ScreenData>(), "", "For those who climb");
    write(Screens::ChannelSettingsScreen, ofSettings, channel->settings.info, " Huts and glaciers");
    EXPECT_FALSE(channel->settings.info.contains("Huts")) << "nobody has said OK";
    EXPECT_EQ(server.callsOf("irc.updateSetting"), 0);
    pressKey("back");
    seconds(1);
    tap("About channel");
    seconds(2);
    EXPECT_TRUE(sees(channel->settings.info));
    // Needed beside the check above, because a longer text may contain the stored one.
    EXPECT_FALSE(sees(channel->settings.info + " Huts")) << "that was given up";
}

TEST_F(ChannelScreensTest, aCallTakesNoPictureAwayThatIsBeingCut)
{
    Files::write(Gallery::pathOf("beach.png"), make<Pixels>(300, 300)->toPng());
    const auto data = make<ChatSettingsData>();
    const auto channel = openChannel(ChatUserVO::ROLE_OWNER);
    data->chatId = channel->uid();
    data->backScreen = &Screens::ChatScreen;
    data->backScreenData = ofChat;
    const auto cut = [this] {
        ASSERT_TRUE(until("Select from Gallery"));
        seconds(1);
        tap("Select from Gallery");
        // The name is tapped only if it shows. Whether a picture has arrived is decided by the
        // wait for the cutting view.
        if (until("beach.png", 2))
            tap("beach.png");
        ASSERT_TRUE(untilTrue(&ImagePreviewCrop::isShowing));
        seconds(1);
        server.tell("call u2006");
        ASSERT_TRUE(until("Incoming Call..."));
        EXPECT_FALSE(ImagePreviewCrop::isShowing());
        server.tell("hangup");
        ASSERT_TRUE(untilTrue(&ImagePreviewCrop::isShowing));
        seconds(1);
    };
    MobileGui::changeMainScreen(Screens::ChannelSettingsScreen, data);
    seconds(1);
    tap("Channel image");
    cut();
    // Neither the call nor the return from it may count as an OK.
    EXPECT_EQ(server.callsOf("irc.setAvatar"), 0);
    tap("OK");
    EXPECT_TRUE(untilTrue([this] { return server.callsOf("irc.setAvatar") == 1; }));

    MobileGui::changeMainScreen(Screens::RootScreen);
    seconds(1);
    // These taps go by place and lead to another choice of a picture, so that cut() runs the same
    // course outside the channel's settings.
    tap(stage().width() * 0.9, stage().height() - 30);
    seconds(1);
    tap(stage().width() / 2.0, stage().height() / 4.0);
    cut();
}
