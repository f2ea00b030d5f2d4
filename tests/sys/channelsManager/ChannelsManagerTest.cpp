/*
 * Follows the list of channels through its whole life: loading, starting, subscribing, moderating,
 * banning, deleting and serving by bots. Most tests first call load(), then act through
 * ChannelsManager or invoke a WSClient signal as if the server had sent a notice. The server's
 * commands decide how a request fares, for instance answered with a given text, held, cut or
 * failed, and callsOf() tells how often it was made. Results come late, so the tests wait with
 * untilTrue() for the list, the channel or a signal to change.
 */
#include "sys/channelsManager/ChannelsManager.h"

#include "data/UserBanData.h"
#include "support/EngineTest.h"
#include "sys/auth/Auth.h"
#include "sys/auth/SessionEnd.h"
#include "sys/channelsManager/BotManager.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/store/Store.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/Screens.h"
#include "utils/Json.h"
#include "vo/ChatVO.h"

namespace {
class ChannelsManagerTest : public EngineTest {
protected:
    ChannelsManagerTest()
    {
        ChannelsManager::init();
        // Counts the announcements of the list, not the requests to the server.
        ChannelsManager::S_CHANNELS.add(+[] { ++lists; });
        ChannelsManager::S_CHANNEL_SETTINGS_UPDATED.add(&onEvent);
        ChannelsManager::S_CHANNEL_MODERATORS_UPDATED.add(&onEvent);
        signIn();
    }

    static void onEvent(const QString& event, const QString&) { events += event; }

    void load()
    {
        ChannelsManager::getChannels();
        ASSERT_TRUE(untilTrue([] { return lists > 0; }));
    }

    static QStringList titles()
    {
        QStringList titles;
        for (const auto& channel : ChannelsManager::getAllChannels())
            titles += channel->title();
        return titles;
    }

    // Gives the first channel with this title, or null, so a test needs titles that differ.
    static ChannelsManager::Channel find(const QString& title)
    {
        for (const auto& channel : ChannelsManager::getAllChannels())
            if (channel->title() == title)
                return channel;
        return nullptr;
    }

    // A channel of the user's own.
    ChannelsManager::Channel start(const QString& title)
    {
        screens.show(Screens::RootScreen);
        // The title is passed as Base64 of its UTF-8 bytes, which carries Cyrillic and emoji
        // unharmed.
        ChannelsManager::startNewChannel(QString::fromLatin1(title.toUtf8().toBase64()), "all", {});
        untilTrue([&] { return find(title) != nullptr; });
        // Null when the channel hasn't appeared in time, so the caller has to check it.
        return find(title);
    }

    static inline int lists = 0;
    static inline QStringList events {};
};
}

TEST_F(ChannelsManagerTest, subscribedChannelsLeadTheList)
{
    load();
    EXPECT_EQ(titles(),
        QStringList({"Add new channel", "Market news", "Balcony gardens 🌱", "Новости города", "Travel tips ✈️",
            "编程", "Chess", "Announcements"}));
    ChannelsManager::getChannels();
    // The second call announces the list again but makes no second request, as the list is still
    // fresh.
    EXPECT_EQ(lists, 2);
    EXPECT_EQ(callsOf("irc.channels"), 1);

    static bool done;
    done = false;
    const auto chess = find("Chess");
    ChannelsManager::subscribe(chess->uid(), [](bool success) { done = success; });
    ASSERT_TRUE(untilTrue([] { return done; }));
    // Chess was at index 6, behind a channel that isn't subscribed. Now it moves up to 5, right
    // after the subscribed ones.
    EXPECT_EQ(titles().indexOf("Chess"), 5);
}

TEST_F(ChannelsManagerTest, aChannelStartedWhileTheListIsOnItsWayStays)
{
    load();
    const auto size = titles().size();
    seconds(21); // the list is fresh for a while; and after such a silence the socket is replaced
    ASSERT_TRUE(untilTrue([] { return WS::connected(); }));
    // The next answer holds a single channel and is kept back, so it describes the list from
    // before the new channel was started.
    server.tell(R"(answer irc.channels {"channels":[{"uid":"no1","type":"public","title":"Only"}],"hash":"old"})");
    server.tell("hold irc.channels");
    ChannelsManager::getChannels();
    ASSERT_TRUE(untilTrue([this] { return callsOf("irc.channels") == 2; }));
    static bool done;
    ChannelsManager::startNewChannel(
        QString::fromLatin1(QByteArray("Mine").toBase64()), "all", {}, [](bool success) { done = success; });
    ASSERT_TRUE(untilTrue([] { return find("Mine") != nullptr; }));
    EXPECT_FALSE(find("Only"));
    server.tell("release");
    // The smaller size shows that the late answer has replaced the old list. "Mine" isn't in that
    // answer and must be kept all the same.
    ASSERT_TRUE(untilTrue([&] { return find("Only") && titles().size() < size; }));
    EXPECT_TRUE(done);
    EXPECT_TRUE(find("Mine"));
}

TEST_F(ChannelsManagerTest, whatWasReadOfflineStaysReadThoughTheChannelsComeLate)
{
    const auto isReported
        = [this](int times) { return untilTrue([=, this] { return callsOf("chat.updateUnreaded") == times; }, 20); };
    load();
    // The server gets the report, but the app never hears that it has arrived, so it has to be
    // made once more.
    server.tell("cut chat.updateUnreaded");
    screens.show(Screens::ChatScreen);
    ChatManager::openChatByVO(find("Chess"));
    ASSERT_TRUE(isReported(1));
    untilTrue([] { return false; }, 0.5);
    screens.show(Screens::RootScreen);
    SessionEnd::empty(); // the next run
    Auth::S_AUTHORIZED.invoke();
    loadList();
    // load() waits until lists is above 0, which the first load has already done. Without the
    // reset it would return before the list of the second run is there.
    lists = 0;
    load();
    server.tell("drop");
    EXPECT_TRUE(isReported(2));
}

TEST_F(ChannelsManagerTest, settingsThatTheNetworkLostComeWithTheNextConnection)
{
    load();
    const auto channel = find("Chess");
    // Emptied so that opening the channel has to ask for them.
    channel->settings = {};
    server.tell("cut irc.getSettings");
    ChatManager::openChatByVO(channel);
    ASSERT_TRUE(untilTrue([this] { return callsOf("irc.getSettings") == 1; }));
    seconds(1);
    // Makes sure that the first answer was really lost; otherwise the last check would prove
    // nothing.
    ASSERT_FALSE(channel->settings.dataReady);
    server.tell("drop");
    EXPECT_TRUE(untilTrue([&] { return channel->settings.dataReady; }, 20));
}

TEST_F(ChannelsManagerTest, aNewChannelIsThereAfterARestart)
{
    load();
    ASSERT_TRUE(start("Mine"));
    static QString stored;
    // Reads back what was stored, and the count below shows that no second request for the list
    // was needed.
    Store::load(Store::VAR_CHANNELS, [](const QJsonValue& list) { stored = Json::write(list.toArray()); });
    ASSERT_TRUE(untilTrue([] { return !stored.isEmpty(); }));
    EXPECT_TRUE(stored.contains("Mine"));
    EXPECT_EQ(callsOf("irc.channels"), 1);
}

TEST_F(ChannelsManagerTest, theOwnerRulesHisChannel)
{
    load();
    const auto channel = start("Кухня 🍲");
    ASSERT_TRUE(channel);
    EXPECT_TRUE(untilTrue([&] { return screens.shown() == "ChatScreen " + channel->uid(); }));
    // Index 0 is the entry "Add new channel", so the user's own new channel leads the rest.
    EXPECT_EQ(titles().at(1), "Кухня 🍲");

    ChannelsManager::addModerator(channel->uid(), "u2003");
    // Each change is waited for before the next is made, which fixes the order of the three events
    // below.
    ASSERT_TRUE(untilTrue([&] { return channel->isModerator("u2003"); }));
    ChannelsManager::removeModerator(channel->uid(), "u2003");
    ASSERT_TRUE(untilTrue([&] { return !channel->isModerator("u2003"); }));
    ChannelsManager::updateChannelMode(channel->uid(), "owner");
    ASSERT_TRUE(untilTrue([&] { return channel->settings.mode == "owner"; }));
    EXPECT_EQ(events, QStringList({"eventModeratorAdded", "eventModeratorRemoved", "eventModeChanged"}));

    static std::shared_ptr<ChannelsManager::Members> banned;
    static int changes;
    changes = 0;
    ChannelsManager::S_BANS_LIST_UPDATE.add(
        +[](const QString&, const std::shared_ptr<ChannelsManager::Members>& users) {
            banned = users;
            ++changes;
        });
    UserBanData ban;
    ban.duration = UserBanData::DURATION_HOUR;
    ban.reason = "spam";
    ChannelsManager::banUser(channel->uid(), "u2004", ban);
    ASSERT_TRUE(untilTrue([] { return changes == 1; }));
    // After a ban the signal comes with no list, as a sign that the old one is out of date. The
    // list itself comes when it is asked for.
    EXPECT_EQ(banned, nullptr);
    ChannelsManager::getBannedUsers(channel->uid());
    ASSERT_TRUE(untilTrue([] { return banned != nullptr; }));
    ASSERT_EQ(banned->size(), 1u);
    EXPECT_EQ(banned->front()->uid(), "u2004");
    EXPECT_EQ(banned->front()->banData->reason, "spam");
    EXPECT_EQ(banned->front()->banData->getDurationText(), "1 Hour");

    const QString uid = channel->uid();
    ChannelsManager::deleteChannel(uid, {});
    ASSERT_TRUE(untilTrue([&] { return !ChannelsManager::getChannel(uid); }));
}

TEST_F(ChannelsManagerTest, aChannelOfTheUsersOtherPhoneComesAndGoes)
{
    load();
    server.tell(R"(answer chat.get {"uid":"no1","type":"public","title":"Elsewhere"})");
    // The notice has just the uid. The title is fetched with chat.get, whose answer was prepared
    // above.
    const QJsonObject notice {{"cuid", "no1"}, {"senderUID", Auth::uid()}};
    WSClient::S_CHANNEL_NEW.invoke(notice);
    ASSERT_TRUE(untilTrue([] { return find("Elsewhere") != nullptr; }));
    // A closing is believed when the server no longer knows the channel, so chat.get has to fail
    // first.
    server.tell("fail chat.get chat.02 No chat");
    WSClient::S_CHANNEL_CLOSED.invoke(notice);
    EXPECT_TRUE(untilTrue([] { return !find("Elsewhere"); }));
}

TEST_F(ChannelsManagerTest, aForgedClosingRemovesNothing)
{
    load();
    const auto chess = find("Chess");
    // The notice comes from somebody else while the server still has the channel, so the app asks
    // with chat.get and keeps it.
    const auto close = [&] { WSClient::S_CHANNEL_CLOSED.invoke({{"cuid", chess->uid()}, {"senderUID", "u2010"}}); };
    close();
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.get") == 1; }));
    // Gives a wrong removal the time to show itself.
    frames(10);
    EXPECT_TRUE(find("Chess"));
    server.tell("fail chat.get chat.02 No chat");
    close();
    EXPECT_TRUE(untilTrue([] { return !find("Chess"); }));
}

TEST_F(ChannelsManagerTest, aFloodOfNoticesIsOneLookAtTheList)
{
    load();
    const int lists = callsOf("irc.channels");
    // None of these names its sender, and the channels don't exist. They must end in one request
    // for the list, not in a chat.get for each.
    for (int i = 0; i < 500; ++i)
        WSClient::S_CHANNEL_NEW.invoke({{"cuid", "invented" + QString::number(i)}});
    ASSERT_TRUE(untilTrue([&] { return callsOf("irc.channels") > lists; }));
    // The pause would let a second request show up before the counting.
    untilTrue([] { return false; }, 1.5);
    EXPECT_EQ(callsOf("irc.channels"), lists + 1);
    EXPECT_EQ(callsOf("chat.get"), 0);
    EXPECT_TRUE(find("Chess"));
}

TEST_F(ChannelsManagerTest, aBannedReaderLearnsIt)
{
    load();
    const auto chess = find("Chess");
    const auto ban = make<UserBanData>();
    ban->uid = Auth::uid();
    WSClient::S_CHANNEL_UPDATE.invoke({.event = ChannelUpdate::BANNED, .chatUID = chess->uid(), .ban = ban});
    EXPECT_TRUE(Auth::isBanned(chess->uid()));
    // A ban names the user inside ban, its end names him in value.
    WSClient::S_CHANNEL_UPDATE.invoke({.event = ChannelUpdate::UNBAN, .chatUID = chess->uid(), .value = Auth::uid()});
    EXPECT_FALSE(Auth::isBanned(chess->uid()));
}

TEST_F(ChannelsManagerTest, whoIsForgivenReadsAgain)
{
    load();
    const auto channel = find("Market news");
    const QString reader = channel->uid() + ' ' + Auth::uid();
    // The commands take the channel first and then the user, separated by a space.
    server.tell("banin " + reader + " 60");
    ASSERT_TRUE(untilTrue([&] { return Auth::isBanned(channel->uid()); }));
    ChatManager::openChatByVO(channel);
    ASSERT_TRUE(untilTrue([this] { return callsOf("chat.hGetMessages") == 1; }));
    // The request for messages was made, but a banned reader gets none.
    EXPECT_TRUE(channel->messages().empty());
    server.tell("unbanin " + reader);
    // The channel stays open, so the end of the ban must fetch the messages without opening it
    // again.
    EXPECT_TRUE(untilTrue([&] { return !channel->messages().empty(); }));
}

TEST_F(ChannelsManagerTest, botsServeAChannel)
{
    load();
    static std::shared_ptr<BotManager::Bots> bots;
    BotManager::S_BOTS.add(+[](const std::shared_ptr<BotManager::Bots>& list) { bots = list; });
    BotManager::getAllBots();
    ASSERT_TRUE(untilTrue([] { return bots != nullptr; }));
    ASSERT_EQ(bots->size(), 2u);
    EXPECT_EQ(bots->front()->name(), "Helper");

    const auto channel = start("With a bot");
    static QString added;
    BotManager::S_BOT_ADDED_TO_CHAT.add(
        +[](const BotManager::Added& bot) { added = bot.success ? bot.botUID : "failed"; });
    BotManager::addBotToChannel(channel->uid(), bots->front()->uid(), "r1");
    ASSERT_TRUE(untilTrue([] { return !added.isEmpty(); }));
    EXPECT_EQ(added, "!helper");
    EXPECT_TRUE(channel->getUser("!helper"));

    server.tell("fail irc.signBotToChannel irc..04 No access");
    BotManager::removeBotFromChannel(channel->uid(), "!helper");
    // The bot disappears at once, before the server has answered. When the request fails, it has
    // to be put back.
    EXPECT_FALSE(channel->getUser("!helper"));
    EXPECT_TRUE(untilTrue([&] { return channel->getUser("!helper") != nullptr; })) << "it is still there";
}

TEST_F(ChannelsManagerTest, aPublicQuestionsChannelFollowsItsModeratorsToo)
{
    load();
    // This channel was never in ChannelsManager's list. It is known just because ChatManager has
    // it open, and the update must reach it there.
    const auto channel = make<ChatVO>(QJsonObject {{"uid", "q1"}, {"type", "public"}, {"qUID", "7"}});
    ChatManager::openChatByVO(channel);
    WSClient::S_CHANNEL_UPDATE.invoke({.event = ChannelUpdate::MODE_CHANGED, .chatUID = "q1", .value = "owner"});
    EXPECT_EQ(channel->settings.mode, "owner");
    EXPECT_EQ(events, QStringList("eventModeChanged"));
}
