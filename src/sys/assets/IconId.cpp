#include "sys/assets/IconId.h"

#include <iterator>

namespace {
constexpr int own = -1;
constexpr int white = 0xFFFFFF;
constexpr int black = 0x000000;
constexpr int pale = 0xC5D2DB;
constexpr int grey = 0x93A2AE;
constexpr int slate = 0x6E92AF;
constexpr int dark = 0x3B4452;
constexpr int red = 0xCD3F43;
constexpr int darkRed = 0x8B1718;
constexpr int green = 0x77C043;
constexpr int amber = 0xE0992E;
constexpr int blue = 0x3498DB;

struct Icon {
    const char* name;
    const char* file;
    int colour;
};

constexpr Icon icons[] = {
    {"", "", own},
#define ICON(name, file, colour) {#name, file, colour},
#include "sys/assets/icons.def"
#undef ICON
};

const Icon& iconOf(IconId id) { return icons[static_cast<int>(id)]; }
}

QString iconFile(IconId id)
{
    return id == IconId::None ? QString() : QLatin1String(":/assets/pictures/") + QLatin1String(iconOf(id).file);
}

int iconColour(IconId id) { return iconOf(id).colour; }

bool isRoundIcon(IconId id) { return QLatin1String(iconOf(id).file).startsWith(QLatin1String("flags/")); }

QString iconName(IconId id) { return QLatin1String(iconOf(id).name); }

IconId iconByName(QStringView name)
{
    for (int i = 1; i < int(std::size(icons)); ++i)
        if (name == QLatin1String(icons[i].name))
            return static_cast<IconId>(i);
    return IconId::None;
}
