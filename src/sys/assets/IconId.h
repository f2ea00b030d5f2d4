#pragma once

#include <QString>

// Every picture compiled into the app; icons.def is the table of their files and colours.
enum class IconId {
    None,
#define ICON(name, file, colour) name,
#include "sys/assets/icons.def"
#undef ICON
};

// The picture's resource; empty for None.
QString iconFile(IconId id);

// The colour, 0xRRGGBB, that a silhouette takes where the code names no other; -1 for a coloured drawing.
int iconColour(IconId id);

// Flags are stored as squares and shown as discs.
bool isRoundIcon(IconId id);

QString iconName(IconId id);

// None for an unknown name.
IconId iconByName(QStringView name);
