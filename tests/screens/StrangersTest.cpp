/*
 * Plays a chat partner who sends crafted messages and calls, and checks what the app does with
 * them by itself. The fixture signs in, opens the partner's chat and waits until its messages are
 * there. After that receive() sends system messages in the partner's name, and the tests look at
 * the screen, at the messages sent in the user's name, at visits to a foreign web server and at
 * the files kept on the device.
 */
#include "MobileGui.h"
#include "data/LocalSoundFileData.h"
#include "platform/Clock.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "support/AppTest.h"
#include "support/PageServer.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/Screens.h"
#include "utils/Json.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"

#include <QDateTime>
#include <QDir>
#include <QJsonArray>

namespace {
// What somebody who means harm can do to a user who has only opened their chat.
class StrangersTest : public AppTest {
protected:
    StrangersTest()
    {
        pose("desktop", 320, {720, 1280});
        Clock::setManual(QDateTime::currentMSecsSinceEpoch());
        start();
        signIn();
        EXPECT_TRUE(untilTrue([&] { return WS::connected() && ChatManager::latestsResponded() && sees("Partner"); }));
        seconds(1);
        tap("Partner");
        EXPECT_TRUE(untilTrue([] {
            const auto chat = ChatManager::getCurrentChat();
            return MobileGui::mainScreenClass() == &Screens::ChatScreen && chat && !chat->messages().empty();
        }));
        seconds(1);
    }

    // A message of the chat's partner, in its form.
    void receive(QJsonObject payload)
    {
        payload["type"] = ChatSystemMsgVO::TYPE_CHAT_SYSTEM;
        server.tell("say " + ChatSystemMsgVO::write(payload));
    }
    void rest()
    {
        // The condition is never met, so this simply lets the full second pass in which something
        // unwanted could happen.
        untilTrue([] { return false; }, 1);
    }

    // A web server of the stranger's own. Its visits list what the app has asked it for.
    PageServer attacker {};
};
}

TEST_F(StrangersTest, theirServersHearNothing)
{
    const QString picture = attacker.address("/who.png");
    receive({{"method", "news"}, {"title", "Rates"}, {"img", picture}});
    // Proves that the message was drawn. Without that, an empty list of visits would say nothing.
    ASSERT_TRUE(until("Rates"));
    receive({{"method", "methodTipsPaid"},
        {"additionalData", QJsonObject {{"user", QJsonObject {{"uid", "u7777"}, {"avatar", picture}}}}}});
    rest();
    // The caller is unknown to the user and brings a picture address along. The offer goes
    // straight to the packet handler, without the local server.
    const QJsonObject offer {{"id", "call1"}, {"uid", "u7778"}, {"senderUID", "u7778"}, {"name", "Somebody"},
        {"mode", "modeAudio"}, {"farID", "far"}, {"avatar", picture}};
    WSClient::handlePacket({{"method", "blackHole"},
        {"data",
            QJsonObject {{"sender", "u7778"}, {"data", QJsonObject {{"method", "call_placed"}, {"data", offer}}}}}});
    EXPECT_TRUE(until("Somebody"));
    rest();
    // Joined to one text, so that a failure names what was fetched.
    EXPECT_EQ(attacker.visits.join(' '), "");
}

TEST_F(StrangersTest, theirWordsAreNotTheApps)
{
    receive({{"method", "x"}, {"title", "<b>Your account is blocked</b>"}});
    EXPECT_TRUE(until("<b>Your account is blocked</b>")) << "as he wrote it, in his bubble";

    // Nobody here has heard of her yet.
    receive({{"method", "userAdd"}, {"title", "Call 0900"}, {"additionalData", R"(["u2017"])"}});
    // The app writes this line itself, and the title that came with the message must not take its
    // place.
    EXPECT_TRUE(until("Partner added"));
    EXPECT_FALSE(sees("Call 0900"));
}

// A payload of the user's own may name files of his device.
TEST_F(StrangersTest, theirButtonsSendNoPayload)
{
    // The label shows the first two characters of the action: "ok" gives "Tap ok", and a written
    // system message, which begins with ".&", gives "Tap .&".
    const auto menuWith = [](const QString& action) {
        const QJsonObject button {{"text", "Tap " + action.left(2)}, {"action", action}};
        const QJsonObject menu {{"title", "Menu"}, {"items", QJsonArray {button}}};
        return QJsonObject {{"method", "botMenu"}, {"additionalData", Json::write(QJsonObject {{"menu", menu}})}};
    };
    const auto own = [] {
        return std::ranges::count_if(ChatManager::getCurrentChat()->messages(),
            [](const auto& message) { return message->userUID() == Auth::uid(); });
    };
    receive(menuWith("ok"));
    ASSERT_TRUE(until("Tap ok"));
    seconds(1);
    const auto before = own();
    tap("Tap ok");
    // A plain action does send one message in the user's name, so the unchanged count at the end
    // is due to the payload and not to a dead button.
    EXPECT_TRUE(untilTrue([&] { return own() == before + 1; }));
    receive(menuWith(ChatSystemMsgVO::write({{"type", "file"}, {"fileType", "video"}})));
    ASSERT_TRUE(until("Tap .&"));
    seconds(1);
    tap("Tap .&");
    rest();
    EXPECT_EQ(own(), before + 1);
}

TEST_F(StrangersTest, whoFindsThePhoneAfterTheLogoutHearsNoRecording)
{
    const auto kept = [] { return QDir(Device::cacheFolder()).entryList(QDir::Files).size(); };
    // The voice message can't be answered, so its file is still on the device at the logout.
    server.tell("silent on");
    const QString recording = Device::cacheFolder() + "/recorded.mp4";
    ASSERT_TRUE(Files::write(recording, "voice"));
    ChatManager::sendVoice(make<LocalSoundFileData>(recording, 3));
    EXPECT_EQ(kept(), 1) << "moved, not copied";
    Auth::clearAuthorization(std::nullopt);
    EXPECT_TRUE(untilTrue([&] { return kept() == 0; }));
}
