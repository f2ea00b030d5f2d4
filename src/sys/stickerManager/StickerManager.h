#pragma once

#include "data/Sticker.h"
#include "sys/imageManager/ImageManager.h"

#include <vector>

using Stickers = std::vector<std::shared_ptr<Sticker>>;

struct StickerGroup {
    int id = 0;
    const char* name = nullptr;
    const char* iconFigure = nullptr; // empty: the server has the icon
    Stickers stickers {}; // in the keyboard's order
};

// The stickers: which there are, their pictures, and which the user sent most. The keyboard loads the recent ones
// first and saves them at its end.
class StickerManager {
public:
    static const std::vector<StickerGroup>& getAllStickers();
    static inline constinit Signal<> S_STICKERS {"StickerManager.S_STICKERS"};
    static void getStickers(); // raises S_STICKERS at once

    // As large as fits the box, null for an unknown id: also ids from outside may be asked for. The bitmap is shared.
    static std::shared_ptr<ImageBitmapData> getLocalStickerVector(int id, int width, int height);
    // Where the server keeps the picture.
    static QString getSticker(int id, int version);
    // The icon of a group by its place comes a frame later or when it is loaded, with the key given back here.
    static QString getGroupIcon(int index, const ImageManager::Loaded& callback);

    // Most used first, at most 60.
    static const Stickers& recentStickers();
    static void addRecent(const std::shared_ptr<Sticker>& sticker);
    static void saveRecentToStore();
    static void loadRecentFromStore(); // once in a session

    // Sets its `wasDown` for a second.
    static void addWaitingSticker(const std::shared_ptr<Sticker>& sticker);
    static inline constinit Signal<> S_WAITING_TIMER_ENDS {"StickerManager.S_WAITING_TIMER_ENDS"};
};
