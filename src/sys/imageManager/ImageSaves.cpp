/*
 * Links bitmaps to the disk writer; until that sets the hook, no picture counts as being saved.
 */
#include "sys/imageManager/ImageSaves.h"

bool (*ImageSaves::isInSaveProcess)(const QString& name) = [](const QString&) { return false; };
constinit Signal<QString> ImageSaves::S_IMAGE_SAVED("ImageManager.S_IMAGE_SAVED");

QString ImageSaves::withoutReadBack(const QString& name)
{
    return name.startsWith(READ_BACK) ? name.mid(READ_BACK.size()) : name;
}
