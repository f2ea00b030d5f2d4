/*
 * Checks the top bar of a chat together with the managers it listens to and a test server. The
 * fixture plays the bar's owner: it supplies the title and the chat data, and notes whether the
 * bar asked for the lock button to be shown or hidden. Tests sign in first, open a chat, and then
 * show the bar for it. Changes reach the bar through signals, dialog answers or server replies,
 * and are checked on the stage or in the chat itself.
 */
#include "gui/topBar/TopBarChat.h"

#include "Config.h"
#include "MobileGui.h"
#include "support/EngineTest.h"
#include "sys/auth/Auth.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/usersManager/UsersManager.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"
#include "vo/screen/ChatScreenData.h"
#include "vo/screen/ChatSettingsData.h"

namespace {
// Kept outside the fixture because the handler is a plain function. It holds the last dialog asked
// for, or null if the data shown was of another kind.
std::shared_ptr<DialogData> asked;
void onDialog(const ScreenClass*, const std::shared_ptr<ScreenData>& data)
{
    asked = std::dynamic_pointer_cast<DialogData>(data);
}

class TopBarChatTest : public EngineTest, public IChatBarOwner {
protected:
    // The bar was given this object as its owner, so it is disposed while the overrides below can
    // still be called. It is null if a test stopped before show().
    ~TopBarChatTest() override
    {
        if (bar)
            bar->dispose();
        asked = nullptr;
    }

    void show(const ChatManager::Chat& chat)
    {
        pose("android", 320, {720, 1280});
        // Has to come before the bar is made, as getTitleValue() goes through this pointer.
        data->chatVO = chat;
        bar = make<TopBarChat>(this);
        stage().addChild(bar->view());
        bar->setWidthAndHeight(720, Config::TOP_BAR_HEIGHT());
        bar->update();
        bar->activate();
        seconds(2);
    }

    QString getTitleValue() const override { return data->chatVO->title(); }
    std::shared_ptr<ChatScreenData> chatData() const override { return data; }
    void onBack() override {}
    void showLockButton() override { isLocked = true; }
    void hideLockButton() override { isLocked = false; }
    void showInfo() override {}

    const std::shared_ptr<ChatScreenData> data = make<ChatScreenData>();
    std::shared_ptr<TopBarChat> bar {};
    bool isLocked = false;
};
}

TEST_F(TopBarChatTest, saysWhetherThePartnerIsThere)
{
    signIn();
    show(open());
    // Changes the status that the manager holds and then sends the signal, as the bar learns of
    // the change from that. A failed ASSERT ends just this lambda.
    const auto tell = [this](bool online) {
        const auto status = UsersManager::isOnline("u2000");
        ASSERT_TRUE(status);
        status->online = online;
        UsersManager::S_ONLINE_CHANGED.invoke(status, "methodOnlineStatus");
        frames(2);
    };
    tell(false);
    EXPECT_TRUE(sees("Offline"));
    tell(true);
    EXPECT_TRUE(sees("Online"));
}

TEST_F(TopBarChatTest, followsAListThatKnowsANewTitle)
{
    signIn();
    const auto chat = open();
    show(chat);
    chat->setTitle("Renamed");
    // The list signal carries no chat, so the bar has to read the title anew from its owner.
    ChatManager::S_LATEST.invoke();
    frames(2);
    EXPECT_TRUE(sees("Renamed"));
}

TEST_F(TopBarChatTest, aPinLocksTheChatForWhichItWasAsked)
{
    DialogManager::S_SHOW.add(&onDialog);
    signIn();
    const auto chat = open();
    show(chat);
    EXPECT_FALSE(isLocked);
    bar->onLockButtonTap();
    ASSERT_TRUE(asked);
    // Empties the variable before the callback runs, so the later ASSERT can only be met by a
    // second dialog.
    std::exchange(asked, nullptr)->callback(1, "1234");
    frames(3);
    EXPECT_TRUE(chat->locked());
    EXPECT_TRUE(isLocked);

    // The answer was given straight to the callback and no dialog was closed, so the flag is put
    // back by hand before the bar asks again.
    DialogManager::hasOpenedDialog = false;
    bar->onLockButtonTap();
    ASSERT_TRUE(asked);
    EXPECT_EQ(asked->buttons.value(0), "YES");
    std::exchange(asked, nullptr)->callback(1);
    EXPECT_FALSE(chat->locked());
    EXPECT_FALSE(isLocked);
}

TEST_F(TopBarChatTest, aSubscriptionThatWasRefusedCanBeTriedAgain)
{
    signIn();
    ChannelsManager::getChannels();
    ASSERT_TRUE(untilTrue([] { return ChannelsManager::getAllChannels().size() > 2; }));
    const auto all = ChannelsManager::getAllChannels();
    // The server's list must hold a channel that is neither subscribed to nor owned by the user,
    // since the result is dereferenced at once.
    const auto channel = *std::ranges::find_if(all, [](const ChatManager::Chat& each) {
        return each->channelData && !each->channelData->subscribed && !each->isOwner(Auth::uid());
    });
    ChatManager::openChatByVO(channel);
    ASSERT_TRUE(untilTrue([&] { return ChatManager::getCurrentChat() == channel; }));
    show(channel);
    MobileGui::softKeyboardYPosition = 0;
    // The error text is awaited on this stage, so toasts have to be drawn here.
    ToastMessage::setStage(&stage());

    // Left of the settings
    const auto tapSubscribe = [this] {
        const double side = Config::TOP_BAR_HEIGHT();
        tap(stage().width() - 1.3 * side, side / 2);
        seconds(1);
    };
    // The refusal serves one call. The second tap must therefore send a new request, making two in
    // all, and that one succeeds; a button left blocked by the error would stop the count at 1.
    server.tell("fail irc.signChannel irc.04 No access");
    tapSubscribe();
    ASSERT_TRUE(until("Something went wrong."));
    tapSubscribe();
    EXPECT_TRUE(untilTrue([this] { return callsOf("irc.signChannel") == 2; }));
    EXPECT_TRUE(untilTrue([&] { return channel->channelData->subscribed; }));
}
