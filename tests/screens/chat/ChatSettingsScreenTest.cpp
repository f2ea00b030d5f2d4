/*
 * Drives the chat settings, the member list and the screens around them through taps, key presses
 * and messages from a scripted server, then checks what the user sees. One fixture poses a
 * phone-sized stage and opens settings with a known way back. The other starts the app and waits
 * until enough chats of each type are loaded, because its test uses up a chat on each pass.
 * Effects arrive later than their cause, so the checks poll with until and untilTrue, or let some
 * seconds pass first.
 */
#include "MobileGui.h"
#include "langs/Lang.h"
#include "screens/base/ScreenManager.h"
#include "support/AppTest.h"
#include "support/EngineTest.h"
#include "sys/auth/Auth.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/typesManagers/AnswersManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/usersManager/showProfile.h"
#include "sys/ws/WSClient.h"
#include "type/ChatRoomType.h"
#include "type/Screens.h"
#include "utils/findFirst.h"
#include "vo/ChatVO.h"
#include "vo/screen/ChatPickerData.h"
#include "vo/screen/ChatSettingsData.h"

namespace {
class ChatSettingsScreenTest : public EngineTest {
protected:
    ChatSettingsScreenTest()
    {
        pose("android", 320, {720, 1280});
        MobileGui::centerScreen->setSize(720, 1280);
        signIn();
        loadList();
    }

    ChatManager::Chat ownGroup()
    {
        // More than two users means that at least one other member is left after one has been
        // removed, as aMemberIsRemovedOnce needs.
        for (const auto& chat : ChatManager::allChats())
            if (chat->type() == ChatRoomType::GROUP && chat->isOwner(Auth::uid()) && chat->users().size() > 2)
                return chat;
        return nullptr;
    }

    // As the chat's own bar does.
    void showSettings(const ChatManager::Chat& chat)
    {
        // The fixture keeps the same object that the settings get as back data, so a test can read
        // what the screen has written into it.
        ofChat = make<ChatScreenData>();
        ofChat->chatUID = chat->uid();
        const auto data = make<ChatSettingsData>();
        data->chatId = chat->uid();
        data->backScreen = &Screens::ChatScreen;
        data->backScreenData = ofChat;
        MobileGui::changeMainScreen(Screens::ChatSettingsScreen, data);
        seconds(1);
    }
    void back()
    {
        MobileGui::S_BACK_PRESSED.invoke();
        seconds(1);
    }

    // Null until showSettings has run.
    std::shared_ptr<ChatScreenData> ofChat {};
};

TEST_F(ChatSettingsScreenTest, theyFollowThePictureThatAnotherMemberChooses)
{
    const auto group = ownGroup();
    showSettings(group);
    // The second picture has to replace one already set. The URL is read afresh at each poll, so
    // the wait follows the group's change.
    for (const char* picture : {"picture-g1", "picture-g2"}) {
        WSClient::S_CHAT_AVATAR_CHANGE.invoke({group->uid(), picture});
        EXPECT_TRUE(untilTrue([&] { return ImageManager::getImageFromCache(group->avatarURL()) != nullptr; }));
    }
}

// Somebody takes the user out of a chat while he looks at something else of it.
class EndedChatTest : public AppTest {
public:
    using Chat = ChatManager::Chat;

    EndedChatTest()
    {
        start();
        signIn();
        ChatManager::getChats();
        ChannelsManager::getChannels();
        // People begin to answer with the first look at their questions.
        QuestionsManager::getNotResolved();
        // Each chat type is ended in four places. More than 3 answers and more than 4 channels
        // cover that, and the chats must supply eight, four private and four group. GoogleTest
        // allows no ASSERT in a constructor, hence EXPECT.
        EXPECT_TRUE(untilTrue([] { return QuestionsManager::getNotResolved().size() > 20; }));
        EXPECT_TRUE(untilTrue([] { return ChatManager::allChats().size() > 20; }));
        EXPECT_TRUE(untilTrue([] { return ChannelsManager::getAllChannels().size() > 4; }));
        EXPECT_TRUE(untilTrue([] { return AnswersManager::getAllAnswers().size() > 3; }));
    }

    // One that nobody has ended yet.
    static Chat next(const QString& type)
    {
        const auto all = type == ChatRoomType::CHANNEL ? ChannelsManager::getAllChannels()
            : type == ChatRoomType::QUESTION           ? AnswersManager::getAllAnswers()
                                                       : ChatManager::allChats();
        // The uid is needed to end the chat and the partner to show a profile, so a chat without
        // either is passed over.
        for (const Chat& chat : all)
            if (chat->type() == type && !chat->uid().isEmpty() && chat->partner())
                return chat;
        return nullptr;
    }

    bool isAt(const ScreenClass& screen)
    {
        // The class alone is not enough: the next step must also wait until the centre screen is
        // no longer busy.
        return untilTrue([&] { return MobileGui::mainScreenClass() == &screen && !MobileGui::centerScreen->busy(); });
    }
    // The helpers that use ASSERT_TRUE must return void, since a failed one returns from the
    // helper without a value.
    void enter(const Chat& chat)
    {
        const auto data = make<ChatScreenData>();
        data->chatUID = chat->uid();
        MobileGui::showChatScreen(data);
        ASSERT_TRUE(untilTrue([&] { return ChatManager::getCurrentChat() == chat; }));
        ASSERT_TRUE(isAt(Screens::ChatScreen));
    }
    void goOn(const ScreenClass& screen, const std::shared_ptr<ScreenData>& data)
    {
        // The way back is put into the data before the change, while the screen being left is
        // still the main one.
        MobileGui::setBackToMainScreen(*data);
        MobileGui::changeMainScreen(screen, data);
        ASSERT_TRUE(isAt(screen));
    }
    void showSettings(const Chat& chat)
    {
        const auto data = make<ChatSettingsData>();
        data->chatId = chat->uid();
        goOn(chat->type() == ChatRoomType::CHANNEL ? Screens::ChannelInfoScreen : Screens::ChatSettingsScreen, data);
    }
    void showMembers(const Chat& chat) { goOn(Screens::ChatUsersScreen, make<ChatPickerData>(chat)); }
    void showOneOf(const Chat& chat)
    {
        showProfile(chat->partner()->userVO());
        ASSERT_TRUE(isAt(Screens::UserProfileScreen));
    }
    void end(const Chat& chat)
    {
        // The uid is kept apart from the chat, because the wait below looks the chat up until it
        // is no longer found. In the packet %1 is the chat and %2 the signed-in user, so it is he
        // who is taken out.
        const QString uid = chat->uid();
        const QString packet = R"(packet {"method":"chatUserRemove","data":{"chatUID":"%1","userUid":"%2"}})";
        server.tell(packet.arg(uid, Auth::uid()));
        ASSERT_TRUE(untilTrue([&] { return !ChatManager::getChatByUID(uid); }));
    }

    // Static, because the listener is a plain function without a fixture to refer to.
    static inline int changes = 0; // of the main screen
    static void count() { ++changes; }
};
}

TEST_F(EndedChatTest, everyScreenOfItLeadsHomeOnce)
{
    struct Place {
        const char* name;
        // Null means that the chat screen itself is the place, with nothing opened on top.
        void (EndedChatTest::*show)(const Chat&);
        bool staysUntilBack = false;
    };
    const Place places[] {{"itself", nullptr}, {"settings", &EndedChatTest::showSettings},
        {"members", &EndedChatTest::showMembers}, {"a profile", &EndedChatTest::showOneOf, true}};
    MobileGui::centerScreen->S_START_SHOW.add(&count);
    for (const char* type :
        {ChatRoomType::PRIVATE, ChatRoomType::GROUP, ChatRoomType::CHANNEL, ChatRoomType::QUESTION}) {
        for (const Place& place : places) {
            SCOPED_TRACE(std::string(type) + ", " + place.name);
            const Chat chat = next(type);
            ASSERT_TRUE(chat);
            enter(chat);
            if (place.show)
                (this->*place.show)(chat);
            // Reset only after the place is reached, so that the changes on the way there don't
            // count.
            changes = 0;
            end(chat);
            if (place.staysUntilBack) {
                // Time for an unwanted change to show itself before the count is checked.
                seconds(1);
                EXPECT_EQ(changes, 0);
                pressKey("back");
            }
            EXPECT_TRUE(isAt(Screens::RootScreen));
            seconds(1);
            // The wait before this catches a late extra change. From a profile, back starts two
            // changes, the last of them to the root screen; elsewhere the end of the chat starts
            // just one.
            EXPECT_EQ(changes, place.staysUntilBack ? 2 : 1);
        }
    }
}

TEST_F(ChatSettingsScreenTest, aNameCountsWhenTheServerTakesIt)
{
    const auto group = ownGroup();
    ASSERT_TRUE(group);
    group->setTitle("Old name");
    showSettings(group);
    const auto rename = [&](const QString& from, const QString& to) {
        tap(from);
        seconds(0.2);
        type(to);
    };

    rename("Old name", "Left alone");
    // Going to another screen without the tick must drop the typed name.
    tap("Users");
    seconds(1);
    EXPECT_TRUE(sees("Old name")) << "left without the tick";

    // The tick is found by position: x is 720 - 45 = 675 on the 720 wide stage, at the height of
    // the title. It is worked out while the old name is on view and used for both renames.
    const QPointF tick(720 - 45, centre("Old name").y());
    // The refusal holds for one request: the next rename goes through.
    server.tell("fail chat.topic chat.04 No access");
    rename("Old name", "Refused");
    tap(tick.x(), tick.y());
    EXPECT_TRUE(until("Old name"));

    rename("Old name", "New name");
    tap(tick.x(), tick.y());
    EXPECT_TRUE(untilTrue([&] { return group->title() == "New name"; }));
    seconds(1);
    EXPECT_TRUE(sees("New name"));
}

TEST_F(ChatSettingsScreenTest, theOwnerIsShownUnderHisNewName)
{
    // A title that begins with the owner's name and a comma is taken as one made of the members'
    // names, so it has to change with his.
    const auto nameless = findFirst(ChatManager::allChats(), [](const auto& chat) {
        return chat->isOwner(Auth::uid()) && chat->title().startsWith(Auth::username() + ", ");
    });
    ASSERT_TRUE(nameless);
    showSettings(nameless);
    Auth::changeUsername("Eve", "Renamed", "1"); // as if on his other phone
    // The text with the comma is the title's new beginning, in the form by which the chat was
    // found.
    EXPECT_TRUE(until("Eve Renamed") && until("Eve Renamed, "));
}

TEST_F(ChatSettingsScreenTest, whoWritesInSecretStaysHidden)
{
    const auto chat = open();
    chat->setType(ChatRoomType::QUESTION);
    chat->partner()->setSecret(true);
    showSettings(chat);
    EXPECT_FALSE(sees("Partner"));
    for (const char* ofOtherChats : {"Background image", "Set security mode", "Add user(s) to chat", "Add bot"})
        EXPECT_FALSE(sees(ofOtherChats)) << ofOtherChats;
    // The settings must still be on view after the tap, which the notifications entry proves.
    tap("Secret");
    seconds(1);
    EXPECT_TRUE(sees("Notifications")) << "his profile would tell who he is";
}

TEST_F(ChatSettingsScreenTest, peopleAddedToAPrivateChatMakeAGroup)
{
    const auto chat = open();
    showSettings(chat);
    tap("Add user(s) to chat");
    ASSERT_TRUE(until("Anna Keller"));
    EXPECT_FALSE(sees("Partner")) << "he is in it already";
    seconds(1);
    // She is chosen before both signals, so the choice has to outlast them for OK to make the
    // group.
    tap("Anna Keller");
    PhonebookManager::S_PHONES.invoke(); // the phone book is read only now
    seconds(0.3);
    PhonebookManager::S_PHONES.invoke();
    seconds(0.3);
    tap("OK");
    ASSERT_TRUE(until("Users in chat"));
    seconds(1);
    // The back data must now name the new group, so that back leads there and not to the private
    // chat.
    const QString group = ofChat->targetUid();
    EXPECT_NE(group, chat->uid());
    back();
    EXPECT_EQ(screens.shown(), "ChatScreen " + group);
}

TEST_F(ChatSettingsScreenTest, whoLeavesSeesTheChatsAgain)
{
    const auto group = ownGroup();
    const QString uid = group->uid();
    showSettings(group);
    ASSERT_TRUE(sees("Users in chat"));
    // Without a member's uid the call takes out the user himself.
    ChatManager::removeUser(uid);
    EXPECT_TRUE(untilTrue([&] { return screens.shown() == "RootScreen"; })) << "left on another way";
}

// The list waits with the owner for a slow server; his other phone may have done the same meanwhile.
TEST_F(ChatSettingsScreenTest, aMemberIsRemovedOnce)
{
    const auto group = ownGroup();
    showSettings(group);
    tap("Users in chat");
    ASSERT_TRUE(until("Users list"));
    seconds(1);
    // Static, because the unary plus below turns the lambda into a plain function pointer, which
    // allows no captures.
    static QStringList alerts;
    const Callback<const ScreenClass*, std::shared_ptr<ScreenData>, double> agree
        = +[](const ScreenClass*, const std::shared_ptr<ScreenData>& data) {
              // The local pointer keeps the dialog's data alive while the dialog is closed and its
              // callback called with the answer 1.
              const auto alert = std::static_pointer_cast<DialogData>(data);
              DialogManager::closeDialog();
              alerts += alert->text;
              alert->callback(1);
          };
    DialogManager::S_SHOW.add(agree);
    const auto isOther = [](const auto& user) { return user->uid() != Auth::uid(); };
    const auto member = *std::ranges::find_if(group->users(), isOther);
    // The row is worked out once, while the member is still listed. The last swipe thus hits the
    // same place after he has gone and finds whoever moved up.
    const auto swipe = [&, row = centre(member->userVO()->getDisplayName())] {
        drag(row, row - QPointF(300, 0));
        seconds(1);
    };
    // With the answer held back, the first removal stays open while the same member is swiped
    // again.
    server.tell("hold chat.remove");
    swipe();
    tap("REMOVE USER");
    seconds(2);
    swipe();
    EXPECT_FALSE(sees("REMOVE USER")) << "he is on his way out";

    server.tell("expect chat.07");
    // Stands for the other phone: the member goes by this second request before the held one is
    // released.
    ChatManager::removeUser(group->uid(), member->uid());
    EXPECT_TRUE(untilTrue([&] { return !group->getUser(member->uid()); }));
    server.tell("release");
    seconds(1);
    swipe();
    EXPECT_TRUE(sees("REMOVE USER")) << "the next one";
    // Exactly one alert, the question before the removal; the late answer must add none.
    EXPECT_EQ(alerts, QStringList(Lang::alertConfirmRemoveUser.text())) << "that he has gone is no error";
    // The signal outlives the test, so its listener is taken off.
    DialogManager::S_SHOW.remove(agree);
}

using SelectContactsScreenTest = EngineTest;

TEST_F(SelectContactsScreenTest, whoHasNoContactsReadsSo)
{
    signIn("41790002001");
    // This fixture is the bare EngineTest, so the screen is sized to the stage here.
    MobileGui::centerScreen->setSize(int(stage().width()), int(stage().height()));
    MobileGui::changeMainScreen(Screens::SelectContactsScreen, make<ScreenData>());
    EXPECT_TRUE(until("You have no contacts yet."));
}
