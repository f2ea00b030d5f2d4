/*
 * Builds a table of named postures of the app, each with a function that brings a Phone to one
 * screen, and hands the table to the parameterised PostureTest. Small factories return these
 * functions as closures, so that they can be nested: settings() and picker() first run the chat
 * opener they are given and then read the chat that has become current. The steps share the state
 * of the global managers, such as the current chat, so the order inside an opener matters. Openers
 * that need a stranger's chat or a ban look whether it is there before they ask the phone for it.
 */
#include "Posture.h"

#include "Config.h"
#include "MobileGui.h"
#include "langs/Lang.h"
#include "platform/Reachability.h"
#include "platform/simulator/PhoneMedia.h"
#include "screens/base/ScreenManager.h"
#include "screens/chatInput/ChatInputAndroid.h"
#include "sys/auth/Auth.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/ForwardingManager.h"
#include "sys/promocodes/ReferralProgram.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/showProfile.h"
#include "type/ChatRoomType.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"
#include "vo/screen/BackgroundPickerData.h"
#include "vo/screen/ChatPickerData.h"
#include "vo/screen/ChatSettingsData.h"

namespace {
using Open = std::function<void(Phone&)>;
using Chat = std::shared_ptr<ChatVO>;
// These go to openTab() as plain numbers, counted from Chats = 0 to Settings = 4, so a value put
// in between would shift those after it.
enum Tab { Chats, Channels, Contacts, Payments, Settings };

// A filter that is not in sight is passed over without a failure, so that tabs with and without a
// row of filters can share this opener.
Open tab(Tab number, LangText filter = Lang::textAll)
{
    return [=](Phone& phone) {
        phone.openTab(number);
        if (phone.sees(filter))
            phone.tap(filter);
    };
}

Open page(const ScreenClass& screen)
{
    // The capture refers to the caller's screen, not to a copy, and the closure runs long after
    // page() has returned. A screen passed here must therefore live as long as the table; a
    // temporary would not do.
    return [&screen](Phone&) {
        const auto data = make<ScreenData>();
        data->backScreen = &Screens::RootScreen;
        MobileGui::changeMainScreen(screen, data);
    };
}

// --- Chats ---

void show(Phone& phone, const std::shared_ptr<ChatScreenData>& data)
{
    MobileGui::showChatScreen(data);
    // A chat can be current before its messages have come, so both are waited for. On a time-out
    // EXPECT notes the failure and the function still goes on to rest.
    EXPECT_TRUE(phone.untilTrue([] {
        const auto chat = ChatManager::getCurrentChat();
        return chat && !chat->messages().empty();
    }));
    phone.rest();
}

Open chatWith(const char* uid)
{
    // Keeps the pointer, not the text, so uid has to be a string literal or something else that
    // outlives the table.
    return [uid](Phone& phone) { phone.openChat(uid); };
}

// The first in which the user has the role, or which he has not joined.
template <class Chats> Chat firstAs(const char* role, const Chats& chats, const char* type)
{
    for (const auto& chat : chats) {
        const auto me = chat->getUser(Auth::uid());
        // Without a membership, me is null and the role counts as an empty string. So the role ""
        // finds a chat the user has not joined, which is what channelOfStranger asks for. Chats
        // that have no uid are skipped.
        if (!chat->uid().isEmpty() && chat->type() == type && (me ? me->role() : QString()) == role)
            return chat;
    }
    // ASSERT_ macros work only in functions that return nothing, so the failure is noted here and
    // null is returned by hand.
    ADD_FAILURE() << "no chat for a " << role;
    return nullptr;
}

Open group(const char* role)
{
    return [role](Phone& phone) {
        const auto data = make<ChatScreenData>();
        data->chatVO = firstAs(role, ChatManager::allChats(), ChatRoomType::GROUP);
        show(phone, data);
    };
}

Open channel(const char* role)
{
    return [role](Phone& phone) {
        // The result is dropped, as the wait below looks at getAllChannels(). That wait asks for
        // at least three channels and is not itself checked: if the list stays shorter, firstAs()
        // searches what there is and reports the role it could not find.
        ChannelsManager::getChannels();
        phone.untilTrue([] { return ChannelsManager::getAllChannels().size() > 2; });
        const auto data = make<ChatScreenData>();
        data->chatVO = firstAs(role, ChannelsManager::getAllChannels(), ChatRoomType::CHANNEL);
        show(phone, data);
    };
}

// Whether the user lets him in is his to say.
void letIn(Phone& phone)
{
    const auto find = [] {
        const auto chats = ChatManager::allChats();
        const auto found = std::ranges::find_if(chats, [](const Chat& chat) { return chat->title() == "Stranger"; });
        return found == chats.end() ? nullptr : *found;
    };
    // If the chat is there already, the stranger is not made to write again and the wait for the
    // banner falls away, too.
    if (!find()) {
        phone.tell("stranger Hello, do you remember me?");
        // ASSERT leaves the function on a time-out, so that the screen below is not opened without
        // a chat.
        ASSERT_TRUE(phone.untilTrue([&] { return find() != nullptr; }));
        phone.rest();
        phone.seconds(6); // a banner tells it, too
    }
    // Not opened by show(), which would wait for messages to appear in the chat.
    const auto data = make<ChatScreenData>();
    data->chatVO = find();
    MobileGui::showChatScreen(data); // what he says waits, too
}

void beBanned(Phone& phone)
{
    // The same search as for channelInfo, so it is that channel from which the user gets banned.
    // It has to be opened first, because its uid is taken from the current chat.
    const Open open = channel(ChatUserVO::ROLE_USER);
    open(phone);
    // Copied before the ban, so that the wait below does not depend on which chat is current
    // afterwards.
    const QString uid = ChatManager::getCurrentChat()->uid();
    if (!Auth::isBanned(uid))
        phone.tell("banin " + uid + ' ' + Auth::uid() + " 0");
    EXPECT_TRUE(phone.untilTrue([&uid] { return Auth::isBanned(uid); }));
    phone.seconds(5); // a toast tells it, too
}

// What the gear in the chat's bar leads to.
Open settings(const Open& chat, const ScreenClass& screen)
{
    // The chat opener is copied, since the table passes temporaries; the screen stays a reference
    // to the caller's object.
    return [=, &screen](Phone& phone) {
        chat(phone);
        const auto data = make<ChatSettingsData>();
        data->chatId = ChatManager::getCurrentChat()->uid();
        // Called while the chat is still the main screen, as the next line replaces it.
        MobileGui::setBackToMainScreen(*data);
        MobileGui::changeMainScreen(screen, data);
    };
}

Open picker(const Open& chat, const ScreenClass& screen, std::optional<LangText> title = {})
{
    // The title is turned into text when the posture runs, not when the table is built. Without a
    // title, as for groupMembers, the data gets an empty string.
    return [=, &screen](Phone& phone) {
        chat(phone);
        const auto data = make<ChatPickerData>(ChatManager::getCurrentChat(), title ? title->text() : QString());
        MobileGui::setBackToMainScreen(*data);
        MobileGui::changeMainScreen(screen, data);
    };
}

void chooseBackground(Phone& phone)
{
    // chatWith() just returns an opener; the second pair of brackets runs it.
    chatWith("u2000")(phone);
    const auto data = make<BackgroundPickerData>();
    data->chatId = ChatManager::getCurrentChat()->uid();
    MobileGui::setBackToMainScreen(*data);
    MobileGui::changeMainScreen(Screens::SelectBackgroundScreen, data);
}

// Beside the text field, in fingers from the left edge; negative ones from the right.
constexpr double stickers = 0.45;
constexpr double attachments = 1.1;
constexpr double voice = -0.45;

void tapButton(Phone& phone, double fingers)
{
    // With a finger of 50 and a stage 400 wide, stickers (0.45) gives x = 22.5, and voice (-0.45)
    // gives 400 - 22.5 = 377.5. The height comes from the hint in the text field, which must
    // therefore be in sight.
    const double x = fingers * Config::FINGER_SIZE();
    phone.tap(x < 0 ? phone.stage().width() + x : x, phone.centre(Lang::typeMessage).y());
    // The question about permission follows the tap, so the phone rests before looking for it.
    phone.rest();
    if (phone.sees("Allow")) // the phone asks on its own, and covers the app
        phone.tap("Allow");
}

Open panel(double button)
{
    return [button](Phone& phone) {
        chatWith("u2000")(phone);
        tapButton(phone, button);
    };
}

void refuseMicrophone(Phone& phone)
{
    // Refused before the button is tapped and allowed again afterwards, so that later postures can
    // record. By then tapButton() has already rested, with the refusal in force.
    PhoneMedia::allowMicrophone(false);
    panel(voice)(phone);
    PhoneMedia::allowMicrophone(true);
}

// The button changes between the two.
void showEmoji(Phone& phone)
{
    // The first tap opens the stickers, the second one at the same spot changes them to emoji.
    panel(stickers)(phone);
    tapButton(phone, stickers);
}

// Those used last have the first tab.
void showOwnStickers(Phone& phone)
{
    panel(stickers)(phone);
    // Half a finger from the left edge and a whole finger below the middle of the text field,
    // which is where the first tab lies once the panel is open.
    phone.tap(Config::FINGER_SIZE() / 2.0, phone.centre(Lang::typeMessage).y() + Config::FINGER_SIZE());
}

// What a button of the attachments leads to; an iPhone has menus of its own.
Open menu(const char* name)
{
    return [name](Phone& phone) {
        chatWith("u2000")(phone);
        // Invoked directly instead of by a tap, so the panel of attachments need not be open, but
        // the chat must be.
        ChatInputAndroid::S_ATTACH.invoke(name);
    };
}

void loseNetwork(Phone& phone)
{
    chatWith("u2000")(phone);
    Reachability::setNetwork(false);
}

// By the pencil beside the title.
void renameGroup(Phone& phone)
{
    settings(group(ChatUserVO::ROLE_OWNER), Screens::ChatSettingsScreen)(phone);
    // The settings have just been opened, and scrolling needs them to be settled.
    phone.rest();
    const QString title = ChatManager::getCurrentChat()->title();
    phone.scrollTo(title);
    // The title gives the height, so its centre is asked for after the scrolling, which moves it.
    // With a stage 400 wide and a finger of 50, the tap lands at x = 375.
    phone.tap(phone.stage().width() - Config::FINGER_SIZE() / 2.0, phone.centre(title).y());
}

void forward(Phone& phone)
{
    chatWith("u2000")(phone);
    // Forwarding wants the data of the chat screen itself, so they are read from the screen in the
    // centre. The cast gives null if that screen carries data of another type.
    const auto data = std::dynamic_pointer_cast<ChatScreenData>(MobileGui::centerScreen->currentScreen()->data());
    // back() needs a chat with at least one message.
    ForwardingManager::openSelectAdresseeScreenForForwardingMessage(
        ChatManager::getCurrentChat()->messages().back(), data);
}

void typeInChat(Phone& phone)
{
    chatWith("u2000")(phone);
    phone.tap(Lang::typeMessage);
}

// --- People ---

Open profile(const char* uid)
{
    return [uid](Phone& phone) {
        // Asked for twice: this first result is dropped, and after the rest the profile is shown
        // with what the manager has by then.
        UsersManager::getFullUserData(uid, true);
        phone.rest();
        showProfile(UsersManager::getFullUserData(uid));
    };
}

void searchContacts(Phone& phone)
{
    phone.openTab(Contacts);
    // The button is taken to be as wide as the bar is high. With a stage 400 wide, a bar of 60 and
    // an offset of 20, the tap lands at (370, 50).
    const double half = Config::TOP_BAR_HEIGHT() / 2.0;
    phone.tap(phone.stage().width() - half, Config::APPLE_TOP_OFFSET() + half);
    phone.rest();
    phone.type("an");
}

void listBans(Phone& phone)
{
    settings(channel(ChatUserVO::ROLE_OWNER), Screens::ChannelInfoModeratorScreen)(phone);
    phone.rest();
    phone.tap(Lang::textBanned);
}

// Once the terms are accepted and friends have come.
Open programme(const ScreenClass& screen)
{
    return [&screen](Phone& phone) {
        ReferralProgram::acceptAgreement();
        ReferralProgram::update();
        // The screen is opened after the invites have come, so that it can be built with them.
        EXPECT_TRUE(phone.untilTrue([] { return !ReferralProgram::myPromoData().invites.empty(); }));
        page(screen)(phone);
    };
}

// The third part of a row pairs a piece of a complaint's text with the reason why it is accepted
// there. The ban stands last, since it changes the user's standing in a channel that channelInfo
// opens, too.
const Posture rows[] = {
    {"homeChats", tab(Chats)},
    {"homeSupport", tab(Chats, Lang::textHelp)},
    {"homeChannels", tab(Channels)},
    {"homeContacts", tab(Contacts)},
    {"homeSettings", tab(Settings)},
    {"contactsSearch", &searchContacts},
    {"calls", page(Screens::InnerCallsScreen)},

    {"chat", chatWith("u2000")},
    {"chatOfEverything", chatWith("u2004")},
    {"chatTyping", &typeInChat},
    {"chatStickers", panel(stickers)},
    {"chatOwnStickers", &showOwnStickers},
    {"chatEmoji", &showEmoji},
    {"chatAttachments", panel(attachments)},
    {"chatCamera", menu(ChatInputAndroid::ATTACH_CAMERA)},
    {"chatGifts", menu(ChatInputAndroid::ATTACH_GIFT)},
    {"chatVoice", panel(voice)},
    {"chatVoiceRefused", &refuseMicrophone},
    {"chatOffline", &loseNetwork, {{"is written over", "messages scroll below the strip, which is dark"}}},
    {"groupOfOwner", group(ChatUserVO::ROLE_OWNER)},
    {"channelOfOwner", channel(ChatUserVO::ROLE_OWNER)},
    {"channelOfStranger", channel("")},
    {"chatSettings", settings(chatWith("u2000"), Screens::ChatSettingsScreen)},
    {"groupSettings", settings(group(ChatUserVO::ROLE_OWNER), Screens::ChatSettingsScreen)},
    {"groupRenamed", &renameGroup,
        {{"stands at", "the form stays where it was scrolled to the title"}, {"can't be seen", "as above"},
            {"should not be there", "as above"}}},
    {"groupMembers", picker(group(ChatUserVO::ROLE_OWNER), Screens::ChatUsersScreen)},
    {"groupAddBot", picker(group(ChatUserVO::ROLE_OWNER), Screens::SelectBotScreen, Lang::addBot)},
    {"chatBackground", &chooseBackground},
    {"channelPeople", settings(channel(ChatUserVO::ROLE_OWNER), Screens::ChannelInfoModeratorScreen)},
    {"channelBans", &listBans},
    {"channelSettings", settings(channel(ChatUserVO::ROLE_OWNER), Screens::ChannelSettingsScreen)},
    {"channelInfo", settings(channel(ChatUserVO::ROLE_USER), Screens::ChannelInfoScreen)},
    {"channelSearch", page(Screens::SearchChannelScreen)},
    {"newChannelRules", page(Screens::CreateChannelDisclaimerScreen)},
    {"newChannel", page(Screens::ChannelCreateSettingsScreen)},
    {"newChat",
        [](Phone&) {
            // Not made by page(), whose plain ScreenData has no place for the title.
            MobileGui::changeMainScreen(Screens::SelectContactsScreen, make<TitledScreenData>(Lang::startChatWith));
        }},
    {"newChatByPhone", page(Screens::StartChatByPhoneScreen)},
    {"forward", &forward},

    {"profile", profile("u2001")},
    {"ownNames", page(Screens::EditUserInfoScreen)},
    {"findUser", page(Screens::FindUserScreen)},
    {"referralProgramme", page(Screens::ReferralProgramScreen)},
    {"referralCode", programme(Screens::ReferralProgramScreen)},
    {"invitedFriends", programme(Screens::ReferralInvitesListScreen)},

    {"chatOfStranger", &letIn},
    {"channelOfBanned", &beBanned},
};
}

INSTANTIATE_TEST_SUITE_P(people, PostureTest, PostureTest::all(rows), &PostureTest::nameOf);
