#pragma once

#include "platform/Callback.h"

#include <atomic>
#include <limits>

class Pixels;

struct PictureWish {
    int longestSide = std::numeric_limits<int>::max();
    std::shared_ptr<const std::atomic<bool>> isOver {}; // once set, nobody waits any more: the rest is left undone
};

// Turns bytes into bitmaps and back, beside the app's thread; answers come between frames.
class PictureDecoder {
public:
    // JPEG, PNG or GIF, told by content. Half as large with more than 16 million pixels, and no longer or wider than
    // asked for. Null for anything else, for more than 32 million, and for what takes more than three seconds of work.
    static void decode(const QByteArray& bytes, Answer<std::shared_ptr<Pixels>> answer, const PictureWish& wish = {});
    // A file of the phone's own. It stands as the camera was held, and comes smaller instead of not at all.
    static void decodePhoto(const QString& path, Answer<std::shared_ptr<Pixels>> answer);

    // Plain pixels: width and height, then alpha, red, green and blue of each pixel from the top left on, all
    // big-endian. The bitmap is taken as it is now.
    static void toRecord(const Pixels& bitmap, Answer<QByteArray> answer);
    // Null for a record that is cut short or has a longer side.
    static void fromRecord(const QByteArray& record, int longestSide, Answer<std::shared_ptr<Pixels>> answer);
};
