/*
 * Draws chat and day rows in a List on the simulated stage and checks what a reader would see or
 * could touch: texts, heights, hit zones and single pixels. The fixture signs in as "me" and keeps
 * one list; show() hands it rows and lets frames pass, after which heightOf() and zonesOf()
 * question the drawn row by its number. A test that later changes a message or the open chat has
 * to make the list draw again, through updateItem() or refresh() and then frames(), before it
 * looks. The signed-in user and the open chat are shared state that reaches the rows without being
 * passed to show().
 */
#include "gui/list/renderers/ListChatItem.h"

#include "Config.h"
#include "data/DayRow.h"
#include "gui/list/List.h"
#include "gui/list/renderers/chatMessageElements/MessageElementTest.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "platform/Settings.h"
#include "platform/simulator/TextFinder.h"
#include "sys/auth/AuthState.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/imageManager/PictureServer.h"
#include "type/HitZoneType.h"
#include "vo/ChatVO.h"

#include <QImage>

class ChatRowTest : public MessageElementTest {
protected:
    ChatRowTest()
    {
        // Messages whose sender is "me" count as the user's own from here on.
        AuthState::get().uid = "me";
        m_list = make<List>("Chat");
        stage().addChild(m_list->view());
        m_list->setWidthAndHeight(800, 1200);
    }

    void show(const List::Rows& rows)
    {
        m_list->setData(rows, rendererOf<ListChatItem>);
        frames();
    }
    int heightOf(int row) { return m_list->getItemByNum(row)->height(); }
    // Types come in the order in which the row reports its zones, and a type is listed twice if
    // two zones share it.
    QStringList zonesOf(int row)
    {
        QStringList types;
        for (const HitZoneData& zone : m_list->getItemByNum(row)->getHitZones())
            types += zone.type;
        return types;
    }

    std::shared_ptr<List> m_list {};
};

TEST_F(ChatRowTest, daysHaveNames)
{
    const QDate today = Clock::localTime().date();
    show({make<DayRow>(QDate(2021, 3, 5)), make<DayRow>(today.addDays(-1)), make<DayRow>(today)});
    // Month titles are counted from 0 while QDate counts months from 1, so index 2 belongs to
    // month 3 of the first row.
    EXPECT_TRUE(sees(Lang::getMonthTitleByIndex(2) + " 5, 2021"));
    EXPECT_TRUE(sees(Lang::textYesterday.text().toUpper()));
    EXPECT_TRUE(sees(Lang::textToday.text().toUpper()));
    EXPECT_EQ(heightOf(0), int(0.8 * Config::FINGER_SIZE()));
}

TEST_F(ChatRowTest, facesStandAtTheLastOfSeveral)
{
    show({message({.text = "One", .id = 1}), message({.text = "Two", .id = 2}),
        message({.text = "Mine", .id = 3, .sender = "me"})});
    // Rows 0 and 1 come from the same sender, so the face waits for the second of them. Row 2 is
    // the user's own and has no face, though it is the last.
    EXPECT_FALSE(zonesOf(0).contains(HitZoneType::AVATAR));
    EXPECT_TRUE(zonesOf(1).contains(HitZoneType::AVATAR));
    EXPECT_FALSE(zonesOf(2).contains(HitZoneType::AVATAR));
    EXPECT_LT(heightOf(1), heightOf(0)) << "what one person writes at once stands close together";
}

TEST_F(ChatRowTest, aPictureIsNoHigherThanAPhoneOnItsSide)
{
    stage().resize({1280, 720});
    m_list->setWidthAndHeight(1280, 500);
    show({message(QJsonObject {{"type", "file"}, {"fileType", "img"}, {"additionalData", "photo.jpg"}})});
    // The list is only 500 high, but the limit is the 720 of the stage: a picture may be higher
    // than the list, not higher than the screen.
    EXPECT_GT(heightOf(0), 300);
    EXPECT_LT(heightOf(0), 720);
}

TEST_F(ChatRowTest, likesFollowTheMessage)
{
    const auto liked = message({.text = "Nice", .id = 1});
    show({liked});
    EXPECT_TRUE(zonesOf(0).contains(HitZoneType::ADD_REACTION_LIKE));
    liked->addReaction(ChatMessageReaction(QJsonObject {{"id", 1}, {"reaction", "like"}, {"user_uid", "me"}}));
    // The like must belong to the signed-in user, as it is his own like that he can take back.
    liked->reactions.back().userUID = "me";
    // The list still holds the same message object, so it has to be told that the content has
    // changed.
    m_list->updateItem(liked);
    frames();
    EXPECT_TRUE(zonesOf(0).contains(HitZoneType::REMOVE_REACTION_LIKE)) << zonesOf(0).join(' ').toStdString();
}

// Rows outlive their messages: a page that came anew has disposed them.
TEST_F(ChatRowTest, aMessageThatEndedLeavesAnEmptyRow)
{
    const auto gone = message({.text = "Gone", .id = 1});
    show({gone});
    ASSERT_TRUE(sees("Gone"));
    gone->dispose();
    m_list->refresh();
    frames();
    // The list still owns the message after dispose(), so the row is drawn once more from an ended
    // object. It must show neither the old text nor the notice of a deleted message, and offer
    // nothing to touch.
    EXPECT_FALSE(sees("Gone") || sees(Lang::deletedMessage));
    EXPECT_TRUE(zonesOf(0).isEmpty());
}

// It would stand still for a minute.
TEST_F(ChatRowTest, aTextWithoutEndIsLaidOutAsFarAsItCanBeSeen)
{
    show({message({.text = QString(1000000, 'w'), .id = 1})});
    // A million letters would need far more room, so the height stops at exactly 8000, and less
    // than a tenth of the letters may reach the text fields.
    EXPECT_EQ(heightOf(0), 8000);
    EXPECT_LT(texts().join(' ').size(), 100000);
    // A card has the same trouble with its currency: of 200000 letters, fewer than 1000 may arrive
    // on the stage.
    const QJsonObject gift {{"type", 5}, {"customValue", 2}, {"currency", QString(200000, 'w')}};
    show({message(QJsonObject {{"type", "gift"}, {"method", "giftSent"}, {"additionalData", gift}})});
    EXPECT_LT(texts().join(' ').size(), 1000);
}

TEST_F(ChatRowTest, besideAShortBubbleLikesLeaveRoomForTheDeliveryMark)
{
    const auto own = message({.text = "Hi", .id = -5, .sender = "me"});
    own->addReaction(ChatMessageReaction(QJsonObject {{"id", -5}, {"reaction", "like"}, {"user_uid", "anna"}}));
    show({own});
    m_list->setWidthAndHeight(450, 800);
    frames();
    // The count of likes is located before this test opens a chat. With the chat open the mark
    // stands beside the bubble, and the count must have moved left by at least a quarter of a
    // finger.
    const double withoutMark = centre("1").x();
    ChatManager::openChatByVO(make<ChatVO>(QJsonObject {{"uid", "c1"}, {"securityKey", key}, {"type", "private"}}));
    m_list->refresh();
    frames();
    EXPECT_LE(centre("1").x(), withoutMark - 0.25 * Config::FINGER_SIZE());
}

// The composer of questions has one, whatever lies behind the chat that was open last.
TEST_F(ChatRowTest, whatStandsBesideTheBubblesIsReadOnTheListsOwnGround)
{
    const auto chat = make<ChatVO>(QJsonObject {{"uid", "c1"}, {"securityKey", key}, {"type", "private"}});
    ChatManager::openChatByVO(chat);
    // The open chat claims a black background while the list paints its own white one. Whoever
    // picked the colour of the count by the chat would get light digits on white.
    chat->settings.backgroundBrightness = 0;
    m_list->setBackground(true);
    m_list->setBackgroundColor(AppTheme::WHITE);
    const auto liked = message({.text = "Hi", .id = 5});
    liked->addReaction(ChatMessageReaction(QJsonObject {{"id", 5}, {"reaction", "like"}, {"user_uid", "anna"}}));
    show({liked});
    // Cuts out 18 by 18 pixels round the middle of the count. Dark digits bring the darkest grey
    // below 128, while light ones on white would leave it above.
    const QImage count = stage().image().copy(QRectF(centre("1"), QSizeF()).adjusted(-9, -9, 9, 9).toRect());
    int darkest = 255;
    for (int i = 0; i < count.width() * count.height(); ++i)
        darkest = std::min(darkest, qGray(count.pixel(i % count.width(), i / count.width())));
    EXPECT_LT(darkest, 128);
}

// Its like makes way for it.
TEST_F(ChatRowTest, theReadMarkFallsBackWhenTheLastMessageIsRemoved)
{
    const auto chat = make<ChatVO>(QJsonObject {{"uid", "c1"}, {"securityKey", key}, {"type", "private"}});
    ChatManager::openChatByVO(chat);
    frames();
    const auto own = message({.text = "Hi", .id = 5, .sender = "me"});
    own->addReaction(ChatMessageReaction(QJsonObject {{"id", 5}, {"reaction", "like"}, {"user_uid", "anna"}}));
    // The list shows message 5 alone; message 6 is known only to the chat, where it decides which
    // message bears the mark.
    chat->messages() = {own, message({.text = "Hello?", .id = 6, .sender = "me"})};
    // Anna has read up to id 6, so the mark belongs to message 6 and row 5 is drawn without it.
    // Once 6 is deleted, 5 is the last own message she has read and takes the mark over.
    chat->addStat({QJsonObject {{"uid", "anna"}, {"lastID", 6}}});
    m_list->setWidthAndHeight(450, 800);
    show({own});
    const double withoutMark = centre("1").x();
    chat->deleteMessage(6);
    m_list->refresh();
    frames();
    EXPECT_LE(centre("1").x(), withoutMark - 0.25 * Config::FINGER_SIZE());
}

TEST_F(ChatRowTest, theTimeKeepsClearOfTheHeartHoweverWideTheBubbleIs)
{
    m_list->setWidthAndHeight(450, 800);
    // Time and heart may collide at a few widths only, so bubbles of 5 to 59 letters are tried one
    // by one.
    for (int length = 5; length < 60; ++length) {
        const auto written = message({.text = QString(length, 'o'), .id = 1});
        show({written});
        m_list->getItemByNum(0)->drawTime = true;
        m_list->updateItem(written);
        frames();
        const HitZoneData zone = m_list->getItemByNum(0)->getHitZones().front();
        // The zone is larger than the heart drawn in it, so the heart is worked out from the zone.
        // With a finger of 100 and a zone 130 high, the heart is 30 wide and begins 35 from the
        // zone's left and top.
        const int side = zone.height - Config::FINGER_SIZE();
        const int margin = int((Config::FINGER_SIZE() - side) / 2);
        const QRectF heart(zone.x + margin, zone.y + margin, side, side);
        const auto time = TextFinder(stage()).find(written->datePrecence().toLocalTime().toString("HH:mm"));
        ASSERT_TRUE(time);
        EXPECT_FALSE(time->box.intersects(heart)) << length;
    }
}

TEST_F(ChatRowTest, anOldPictureIsPutTogetherByTheKeyOfItsChat)
{
    pose("android", 320, {800, 1200});
    // 4 x 4 tiles, of which the first and the last have changed places.
    QString tiles;
    // The key of the chat is itself the order of the tiles. Here tile % 15 is 0 for tiles 0 and 15
    // only, which become 15 and 0; the others keep their number.
    for (int tile = 0; tile < 16; ++tile)
        tiles += QStringLiteral(".%1%2").arg(Config::BASE62()[0]).arg(Config::BASE62()[tile % 15 ? tile : 15 - tile]);
    Pixels scrambled(160, 160, true, 0xFF00FF00);
    // Red fills the last tile, from 120 to 160 both ways. Put in order, it has to appear in the
    // first tile, from 0 to 40.
    scrambled.fill({120, 120, 40, 40}, 0xFFFF0000);
    PictureServer server;
    server.files["file"] = scrambled.toPng();
    Settings::set("URL_PHP_CORE_SERVER_FILE", server.url("file"));
    ChatManager::openChatByVO(make<ChatVO>(QJsonObject {{"uid", "c1"}, {"securityKey", tiles}}));

    const auto picture = message(QJsonObject {{"type", "file"}, {"method", "fileSended"}, {"fileType", "img"},
        {"title", "a.jpg"}, {"additionalData", "p1,160,160"}});
    m_list->setData(List::Rows {picture}, rendererOf<ListChatItem>, {"imageThumbURLWithKey"});
    frames();
    const HitZoneData tile = m_list->getItemByNum(0)->getHitZones().back();
    ASSERT_EQ(tile.type, HitZoneType::BALLOON);
    const auto colourAt = [&](double share) {
        return stage().image().pixel(QPointF(tile.x + share * tile.width, tile.y + share * tile.height).toPoint());
    };
    // The picture comes through the server, so the red is waited for. A share of 0.2 is pixel 32
    // of 160, inside the first tile, and 0.8 is pixel 128, inside the last, which must now be
    // green.
    EXPECT_TRUE(untilTrue([&] { return colourAt(0.2) == 0xFFFF0000; }));
    EXPECT_EQ(colourAt(0.8), 0xFF00FF00);
}
