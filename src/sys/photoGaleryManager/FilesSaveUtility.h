#pragma once

#include "sys/imageManager/ImageBitmapData.h"
#include "sys/photoGaleryManager/E_IosImagesAccesState.h"
#include "sys/signals/Signal.h"

class MorvaneExtension;

// Saves pictures to the phone's gallery or among a desktop's own, each once, under the address that it was loaded from.
class FilesSaveUtility {
public:
    // With an iPhone's own code; the first call counts.
    static void init(const std::shared_ptr<MorvaneExtension>& extension);

    static void saveFileToForGallery(const std::shared_ptr<ImageBitmapData>& bitmap, const QString& url);
    static bool getIsFileExists(const QString& url);
    static void openGalleryIfFileExists(const QString& url);

    static inline constinit Signal<> signalOnImageSaved {"FilesSaveUtility.signalOnImageSaved"};

    static bool isPossibleToSaveImage();
    static E_IosImagesAccesState currentIosImageAccessState();
    static void requestAuthorizationForSaveImages();

    static QString getFileName(const QString& path);
    // A line of a file beside the saved pictures, for the developer of an Android phone.
    static void logToTextFileAndroid(const QString& text, bool clear = false);
};
