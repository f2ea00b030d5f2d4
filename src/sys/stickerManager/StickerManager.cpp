/*
 * Builds the sticker table once from stickers.def and serves the rest from it: bitmaps drawn from
 * SVG figures, server addresses, and the stickers used most. Drawn bitmaps go through a small list
 * ordered by last use, which is cut by bytes. Groups, the lookup by id and the recent list share
 * the same Sticker objects, so a change to `uses` or `wasDown` shows in all three. Recent stickers
 * are counted in memory, merged once with the stored list, and written back whole.
 */
#include "sys/stickerManager/StickerManager.h"

#include "Config.h"
#include "platform/Delayed.h"
#include "platform/PictureFile.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/store/Store.h"
#include "utils/Convert.h"
#include "utils/MostUsed.h"
#include "utils/Urls.h"

#include <QHash>
#include <QJsonArray>
#include <QJsonObject>

namespace {
constexpr const char* storeKey = "recentStickers";
constexpr double waitingTime = 1; // seconds
constexpr int groupVersion = 1;
constexpr int iconSide = 96;
// An accent covers the lower right of a figure that is a little smaller for it.
constexpr double figureSize = 0.9;
constexpr double accentSize = 0.46;
// The pictures drawn last stay in memory: two keyboards of stickers, or what a chat shows.
constexpr qint64 maxPictureBytes = 8 << 20;

struct StickerLook {
    const char* figure = nullptr;
    // Empty when the figure stands alone. Never null, since draw() reads its first character.
    const char* accent = nullptr;
};

struct StickerPicture {
    int id = 0;
    int side = 0;
    std::shared_ptr<ImageBitmapData> bitmap {};
};

struct StickersState {
    std::vector<StickerGroup> groups {};
    QHash<int, std::shared_ptr<Sticker>> byId {};
    QHash<int, StickerLook> looks {};
    std::vector<StickerPicture> pictures {}; // the one asked for last stands first

    void addGroup(int id, const char* name, const char* iconFigure) { groups.push_back({id, name, iconFigure}); }
    // The sticker joins the group added last, so in stickers.def a GROUP has to stand before its
    // STICKER lines. One object goes into both the group and `byId`.
    void addSticker(int id, int version, const StickerLook& look)
    {
        looks[id] = look;
        groups.back().stickers.push_back(byId[id] = make<Sticker>(id, version));
    }
};

StickersState& state()
{
    // Made at the first call and never deleted, so references and pointers into the groups hold
    // until the process ends.
    static auto* state = [] {
        auto* made = new StickersState;
// The included list expands to one call for each entry, in the order written, which becomes the
// order of the groups and of the stickers in them.
#define GROUP(id, name, iconFigure) made->addGroup(id, name, iconFigure);
#define STICKER(id, version, figure, accent) made->addSticker(id, version, {figure, accent});
#include "sys/stickerManager/stickers.def"
#undef STICKER
#undef GROUP
        return made;
    }();
    return *state;
}

constinit OfSession<MostUsed<Sticker, &Sticker::id>> recent;

std::shared_ptr<Pixels> drawPart(const char* name, int side)
{
    return PictureFile::draw(
        QStringLiteral(":/assets/pictures/stickers/%1.svg").arg(QLatin1String(name)), {side, side});
}

std::shared_ptr<ImageBitmapData> draw(const StickerLook& look, int side, const QString& name)
{
    auto picture = make<ImageBitmapData>(name, side, side, true, 0, true);
    // Without an accent the figure fills the whole square.
    if (!*look.accent) {
        picture->copyPixels(*drawPart(look.figure, side), picture->rect(), {});
        return picture;
    }
    // The figure stays at the upper left and the accent is moved to the lower right corner. For a
    // side of 64 the figure takes 57 pixels, the accent 29, and the accent starts at 64 - 29 = 35
    // both ways. A tiny side would round down to 0, hence the least size of 1.
    picture->copyPixels(*drawPart(look.figure, std::max(1, int(side * figureSize))), picture->rect(), {});
    const auto accent = drawPart(look.accent, std::max(1, int(side * accentSize)));
    picture->draw(*accent, {.matrix = Matrix::translation(side - accent->width(), side - accent->height())});
    return picture;
}

// Sums the bytes from the newest picture on and drops the one that passes the limit with all
// behind it. With bitmaps of 1 MiB each, eight stay and the ninth goes. The first stays however
// large it is, so the list must not be empty here. A bitmap still shown elsewhere lives on through
// its shared pointer.
void forgetOldPictures(std::vector<StickerPicture>& pictures)
{
    qint64 bytes = 0;
    const auto tooMuch = std::ranges::find_if(pictures,
        [&bytes](const StickerPicture& kept) { return (bytes += kept.bitmap->byteSize()) > maxPictureBytes; });
    pictures.erase(std::max(tooMuch, pictures.begin() + 1), pictures.end());
}

// What was sent before the list came counts, too.
void onRecentLoaded(const QJsonValue& value, bool error)
{
    if (error || !value.isArray())
        return;
    Stickers& mostUsed = recent().entries;
    for (const QJsonValue entry : value.toArray()) {
        // A stored id that the table no longer has gives null and is skipped.
        const auto sticker = state().byId.value(Convert::toInt32(entry["id"]));
        if (!sticker)
            continue;
        // Adds to what is counted already: 5 stored and 2 from this session make 7. An entry
        // without a usable count is worth one use.
        sticker->uses += std::max(1, Convert::toInt32(entry["count"]));
        // A sticker sent before the list came is in it already and must not appear twice.
        if (std::ranges::find(mostUsed, sticker) == mostUsed.end())
            mostUsed.push_back(sticker);
    }
    // Stable, so among equal counts those of this session stay ahead of the ones just appended.
    std::ranges::stable_sort(mostUsed, std::greater(), [](const auto& sticker) { return sticker->uses; });
    mostUsed.resize(std::min(mostUsed.size(), recent().most));
}
}

const std::vector<StickerGroup>& StickerManager::getAllStickers() { return state().groups; }

void StickerManager::getStickers() { S_STICKERS.invoke(); }

std::shared_ptr<ImageBitmapData> StickerManager::getLocalStickerVector(int id, int width, int height)
{
    const auto look = state().looks.constFind(id);
    // The pictures are square: a box of 80 by 120 gives a side of 80. The side is part of what a
    // kept picture is found by, so the same sticker in two sizes is kept twice.
    const int side = std::min(width, height);
    if (look == state().looks.cend() || side <= 0)
        return nullptr;
    auto& pictures = state().pictures;
    const auto kept = std::ranges::find_if(
        pictures, [&](const StickerPicture& picture) { return picture.id == id && picture.side == side; });
    if (kept != pictures.end()) {
        // Moves the hit to the front and the ones before it one place back: A, B, C with a hit on
        // C becomes C, A, B. forgetOldPictures() relies on this order.
        std::rotate(pictures.begin(), kept, kept + 1);
    } else {
        // Goes in at the front before the old ones are dropped, so the new picture itself is never
        // the one to go.
        pictures.insert(pictures.begin(), {id, side, draw(*look, side, QStringLiteral("sticker_%1").arg(id))});
        forgetOldPictures(pictures);
    }
    return pictures.front().bitmap;
}

QString StickerManager::getSticker(int id, int version)
{
    return Urls::build(Config::URL_PHP_CORE_SERVER(),
        {{"method", "stickers.img"}, {"key", Auth::NO_SESSION}, {"id", QString::number(id)},
            {"ver", QString::number(version)}});
}

QString StickerManager::getGroupIcon(int index, const ImageManager::Loaded& callback)
{
    // An index out of range throws, a negative one too, as the cast makes it huge.
    const StickerGroup& group = state().groups.at(std::size_t(index));
    if (!*group.iconFigure) {
        const QString url = Urls::build(Config::URL_PHP_CORE_SERVER(),
            {{"method", "stickers.img"}, {"key", Auth::NO_SESSION}, {"type", "g"}, {"id", QString::number(group.id)},
                {"ver", QString::number(groupVersion)}});
        // Loading starts only after the return, so the caller knows the address before the
        // callback can name it.
        Delayed::answer(1, [url, callback] { ImageManager::loadImage(url, callback); });
        return url;
    }
    const QString key = QStringLiteral("assets.stiker.Group_%1_%2").arg(group.id).arg(groupVersion);
    // Captures the figure's name and not the group. The icon is drawn anew at each call and does
    // not enter the kept pictures.
    Delayed::answer(1, [key, callback, figure = group.iconFigure] {
        ImageUse icon(draw({figure, ""}, iconSide, key));
        callback(key, icon, true);
    });
    return key;
}

const Stickers& StickerManager::recentStickers() { return recent().entries; }

void StickerManager::addRecent(const std::shared_ptr<Sticker>& sticker) { recent().count(sticker); }

void StickerManager::saveRecentToStore()
{
    if (!Auth::hasSession()) // the logout closes the panel
        return;
    QJsonArray list;
    for (const auto& sticker : recent().entries)
        list.append(QJsonObject {{"id", QString::number(sticker->id)}, {"ver", QString::number(sticker->version)},
            {"count", sticker->uses}});
    // Replaces the stored list whole, so the load must have been answered before, or the older
    // counts are lost.
    Store::save(storeKey, list);
}

void StickerManager::loadRecentFromStore()
{
    // Marked as asked before the answer comes: a second load would add the stored counts to `uses`
    // once more.
    if (!std::exchange(recent().isAsked, true))
        Store::load(storeKey, inThisSession(&onRecentLoaded));
}

void StickerManager::addWaitingSticker(const std::shared_ptr<Sticker>& sticker)
{
    sticker->wasDown = true;
    Delayed::seconds(waitingTime, bound(sticker.get(), [waiting = sticker.get()] {
        // Cleared before the signal, so that whoever hears it finds the sticker up again.
        waiting->wasDown = false;
        S_WAITING_TIMER_ENDS.invoke();
    }));
}
