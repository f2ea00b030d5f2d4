#pragma once

#include "data/MediaFileData.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/signals/Signal.h"

// Gets a photo or a video from the phone's camera or gallery. A request that comes while
// another picture is read or shown gets no picture of its own.
class PhotoGaleryManager {
public:
    struct Pick {
        bool showLightBox = false; // the user sees the picture whole and accepts it before it is given out
        bool includeVideo = false;
        QString target {}; // PUZZLE: answered by the puzzle's signal
    };
    static inline const QString PUZZLE = QStringLiteral("puzzle");

    static void takeCamera(const Pick& pick);
    static void takeImage(const Pick& pick);

    // Success, picture, title or error message. The picture is freed after the signal: listeners copy it.
    static inline constinit Signal<bool, std::shared_ptr<ImageBitmapData>, QString> S_GALLERY_IMAGE_LOADED {
        "PhotoGaleryManager.S_GALLERY_IMAGE_LOADED"};
    // Always a success: a missing picture tells the failure.
    static inline constinit Signal<bool, std::shared_ptr<ImageBitmapData>, QString> S_GALLERY_IMAGE_LOADED_PUZZLE {
        "PhotoGaleryManager.S_GALLERY_IMAGE_LOADED_PUZZLE"};
    static inline constinit Signal<std::shared_ptr<MediaFileData>> S_GALLERY_MEDIA_LOADED {
        "PhotoGaleryManager.S_GALLERY_MEDIA_LOADED"};
};
