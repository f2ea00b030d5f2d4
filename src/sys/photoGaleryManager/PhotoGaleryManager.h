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
        // Of the chat that the picture is for, also when another one is open by the time it comes. QUESTION for a
        // question's, empty for what goes into no chat.
        QString chatUID {};
    };
    static inline const QString PUZZLE = QStringLiteral("puzzle");
    static inline const QString QUESTION = QStringLiteral("que");

    static void init(); // an iPhone's keyboard picks by itself, too: for the open chat
    static void takeCamera(const Pick& pick);
    static void takeImage(const Pick& pick);

    // Success, picture, title or error message, the pick's chat. The picture is freed after the signal: listeners copy
    // it.
    static inline constinit Signal<bool, std::shared_ptr<ImageBitmapData>, QString, QString> S_GALLERY_IMAGE_LOADED {
        "PhotoGaleryManager.S_GALLERY_IMAGE_LOADED"};
    // Always a success: a missing picture tells the failure.
    static inline constinit Signal<bool, std::shared_ptr<ImageBitmapData>, QString> S_GALLERY_IMAGE_LOADED_PUZZLE {
        "PhotoGaleryManager.S_GALLERY_IMAGE_LOADED_PUZZLE"};
    // Video, the pick's chat. A long one comes twice: first without its file.
    static inline constinit Signal<std::shared_ptr<MediaFileData>, QString> S_GALLERY_MEDIA_LOADED {
        "PhotoGaleryManager.S_GALLERY_MEDIA_LOADED"};
};
