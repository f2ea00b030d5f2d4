#include "MobileGui.h"
#include "screens/base/ScreenManager.h"
#include "support/EngineTest.h"
#include "sys/auth/Auth.h"
#include "type/ChatRoomType.h"
#include "type/Screens.h"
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
        for (const auto& chat : *ChatManager::allChats())
            if (chat->type() == ChatRoomType::GROUP && chat->isOwner(Auth::uid()) && chat->users().size() > 2)
                return chat;
        return nullptr;
    }

    // As the chat's own bar does.
    void showSettings(const ChatManager::Chat& chat)
    {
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

    std::shared_ptr<ChatScreenData> ofChat {};
};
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
    tap("Users");
    seconds(1);
    EXPECT_TRUE(sees("Old name")) << "left without the tick";

    const QPointF tick(720 - 45, centre("Old name").y());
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

TEST_F(ChatSettingsScreenTest, whoWritesInSecretStaysHidden)
{
    const auto chat = open();
    chat->setType(ChatRoomType::QUESTION);
    chat->partner()->setSecret(true);
    showSettings(chat);
    EXPECT_FALSE(sees("Partner"));
    for (const char* ofOtherChats : {"Background image", "Set security mode", "Add user(s) to chat", "Add bot"})
        EXPECT_FALSE(sees(ofOtherChats)) << ofOtherChats;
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
    tap("Anna Keller");
    seconds(0.3);
    tap("OK");
    ASSERT_TRUE(until("Users in chat"));
    seconds(1);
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
    ChatManager::removeUser(uid);
    EXPECT_TRUE(untilTrue([&] { return screens.shown() == "RootScreen"; })) << "left on another way";
}
