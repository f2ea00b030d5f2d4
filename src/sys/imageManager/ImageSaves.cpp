#include "sys/imageManager/ImageSaves.h"

bool (*ImageSaves::isInSaveProcess)(const QString& name) = [](const QString&) { return false; };
constinit Signal<QString> ImageSaves::S_IMAGE_SAVED("ImageManager.S_IMAGE_SAVED");
