#pragma once

#include "platform/Colour.h"
#include "sys/assets/IconId.h"

#include <QString>

// One of the built-in pictures behind a chat.
struct BackgroundModel {
    QString id {}; // what the chat's settings store
    IconId big = IconId::None;
    IconId small = IconId::None;
    Rgb averageColor = 0xFFFFFF;
    Rgb invertedColor = 0xFFFFFF; // for texts that lie on the picture
};
