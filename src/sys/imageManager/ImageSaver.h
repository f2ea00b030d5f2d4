#pragma once

#include "sys/imageManager/ImageBitmapData.h"

#include <QByteArray>

// Writes the pictures that have been loaded to the disk, one at a time and the newest first. A file's name is a
// prefix and a digest of the picture's address.
class ImageSaver {
public:
    static constexpr const char* PREFIX = "!"; // pixels of a deciphered picture; those of others have no prefix
    static constexpr const char* JPEG_PRREFIX = "~"; // an enciphered picture as it came
    static constexpr int longestStoredSide = 2000; // the pixels of larger pictures are not kept

    // What is waiting or being written already is not saved again.
    static void saveImage(
        const QString& cachedFileName, const std::shared_ptr<ImageBitmapData>& bitmap, const QString& imageUrl);
    static void saveJPEGImageData(const QString& cachedFileName, const QByteArray& imageData, const QString& imageUrl);

    // What is still to be written under the name: one of both, or neither.
    struct Item {
        std::shared_ptr<ImageBitmapData> bitmap {};
        QByteArray imageData {};
    };
    static Item getItemInSaveProcess(const QString& cachedFileName);
    static bool isInSaveProcess(const QString& imageUrl);

    static void stopSave(const QString& cachedFileName);
    // The write under way goes on.
    static void stopSaveAll();
};
