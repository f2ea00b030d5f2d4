#pragma once

#include "sys/imageManager/ImageBitmapData.h"
#include "sys/signals/Signal.h"

// Saves pictures to the phone's gallery, each once, under the address that it was loaded from.
class FilesSaveUtility {
public:
    static void saveFileToForGallery(const std::shared_ptr<ImageBitmapData>& bitmap, const QString& url);
    static bool getIsFileExists(const QString& url);
    static void openGalleryIfFileExists(const QString& url);

    static inline constinit Signal<> signalOnImageSaved {"FilesSaveUtility.signalOnImageSaved"};
};
