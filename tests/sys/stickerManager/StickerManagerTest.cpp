/*
 * Checks StickerManager's pictures, group icons, recently used stickers and the short wait after
 * sending. Pictures are returned directly, while icons and the stored recent list arrive later
 * through callbacks, so those tests let frames pass first. Recent stickers are compared as id and
 * uses, such as "98x3", with the most used first.
 */
#include "sys/stickerManager/StickerManager.h"

#include "support/StageTest.h"
#include "sys/auth/Auth.h"
#include "sys/auth/SessionEnd.h"
#include "sys/store/Store.h"

#include <QJsonArray>
#include <QJsonObject>
#include <set>

class StickerManagerTest : public StageTest {
protected:
    static const std::shared_ptr<Sticker>& girl(int place)
    {
        return StickerManager::getAllStickers()[0].stickers[place];
    }

    static QString recent()
    {
        QString all;
        for (const auto& sticker : StickerManager::recentStickers())
            all += QString("%1x%2 ").arg(sticker->id).arg(sticker->uses);
        return all;
    }

    static const StickerGroup& group(int id)
    {
        // The id must exist: the result of the search is dereferenced without a check.
        return *std::ranges::find(StickerManager::getAllStickers(), id, &StickerGroup::id);
    }
};

TEST_F(StickerManagerTest, everyStickerHasAPictureOfItsOwn)
{
    std::set<int> ids;
    std::set<QByteArray> pictures;
    for (const StickerGroup& group : StickerManager::getAllStickers()) {
        for (const auto& sticker : group.stickers) {
            const auto picture = StickerManager::getLocalStickerVector(sticker->id, 40, 60);
            ASSERT_TRUE(picture) << sticker->id;
            // Asked for 40 by 60, the picture is a square of the smaller side.
            EXPECT_EQ(picture->rect(), QRect(0, 0, 40, 40));
            EXPECT_GT(picture->visibleBox().width(), 15) << sticker->id;
            ids.insert(sticker->id);
            // Compared by their PNG bytes, so stickers that look the same count once, even with
            // different ids.
            pictures.insert(picture->toPng());
        }
    }
    EXPECT_EQ(ids.size(), 210u);
    EXPECT_GT(pictures.size(), 190u) << "few stand in two groups";
    // An id that does not exist and a width of zero both give null rather than an empty picture.
    EXPECT_EQ(StickerManager::getLocalStickerVector(257, 40, 40), nullptr);
    EXPECT_EQ(StickerManager::getLocalStickerVector(96, 0, 40), nullptr);
}

TEST_F(StickerManagerTest, aPictureIsDrawnOnceForItsSize)
{
    const auto picture = StickerManager::getLocalStickerVector(96, 200, 200);
    // Another sticker in between shows that more than the last picture is remembered.
    StickerManager::getLocalStickerVector(98, 200, 200);
    EXPECT_EQ(StickerManager::getLocalStickerVector(96, 200, 200), picture);
    EXPECT_NE(StickerManager::getLocalStickerVector(96, 100, 100), picture);
    // Drawing a whole group pushes the first picture out of the cache; a use count of 1 then means
    // that only this test still holds it.
    for (const auto& sticker : group(6).stickers)
        StickerManager::getLocalStickerVector(sticker->id, 200, 200);
    EXPECT_EQ(picture.use_count(), 1) << "memory does not grow with the number of stickers seen";
}

TEST_F(StickerManagerTest, groupIconsComeFromTheAppOrFromTheServer)
{
    QString key;
    std::shared_ptr<ImageBitmapData> icon;
    const auto owner = make<Object>();
    // The name is returned at once, but the callback with the picture comes in a later frame.
    EXPECT_EQ(StickerManager::getGroupIcon(0,
                  bound(owner.get(),
                      [&](const QString& name, ImageUse& use, bool) {
                          key = name;
                          icon = use.bitmap();
                      })),
        "assets.stiker.Group_5_1");
    EXPECT_EQ(icon, nullptr) << "not within the call";
    frames(2);
    EXPECT_EQ(key, "assets.stiker.Group_5_1");
    ASSERT_TRUE(icon);
    EXPECT_FALSE(icon->visibleBox().isEmpty());
    EXPECT_TRUE(StickerManager::getGroupIcon(3, {}).endsWith("?method=stickers.img&key=web&type=g&id=13&ver=1"));
}

TEST_F(StickerManagerTest, whatWasSentBeforeTheStoredListCameCountsToo)
{
    // The unknown id 9999 and the entry that is no object must be dropped without losing the valid
    // ones.
    Store::save("recentStickers",
        QJsonArray {QJsonObject {{"id", "98"}, {"ver", "1"}, {"count", 3}},
            QJsonObject {{"id", "96"}, {"ver", "1"}, {"count", 1}}, QJsonObject {{"id", "9999"}, {"count", 9}},
            "damaged"});
    // Used before loading, these are added to the stored counts: 96 has 1 + 1 = 2, 106 starts at
    // 1, and 98 keeps its 3.
    StickerManager::addRecent(girl(0));
    StickerManager::addRecent(girl(2));
    StickerManager::loadRecentFromStore();
    ASSERT_TRUE(untilTrue([] { return StickerManager::recentStickers().size() == 3; }));
    EXPECT_EQ(recent(), "98x3 96x2 106x1 ");

    Auth::not_recomendet_setAuth("session");
    StickerManager::saveRecentToStore();
    QJsonValue saved;
    Store::load("recentStickers", [&saved](const QJsonValue& value, bool) { saved = value; });
    ASSERT_TRUE(untilTrue([&saved] { return saved.isArray(); }));
    EXPECT_EQ(saved[0], (QJsonObject {{"id", "98"}, {"ver", "1"}, {"count", 3}}));

    SessionEnd::come();
    StickerManager::addRecent(girl(2));
    // 106 was used once before the session ended; a 2 here would mean that the old count had
    // survived.
    EXPECT_EQ(recent(), "106x1 ") << "the next user begins anew";
}

TEST_F(StickerManagerTest, aStickerJustSentWaitsASecond)
{
    StickerManager::addWaitingSticker(girl(0));
    // Still waiting after 0.9 seconds and free after 1.1; girl(1) shows that the wait concerns
    // only the sticker sent.
    seconds(0.9);
    EXPECT_TRUE(girl(0)->wasDown);
    EXPECT_FALSE(girl(1)->wasDown);
    seconds(0.2);
    EXPECT_FALSE(girl(0)->wasDown);
}
