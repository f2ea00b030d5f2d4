/*
 * Picks palette colours, either from a text or in turn, and checks texts for letter avatars.
 */
#include "sys/theme/AppTheme.h"

#include "Config.h"
#include "utils/TextUtils.h"

#include <algorithm>
#include <iterator>
#include <numeric>

int AppTheme::BUTTON_CORNER_RADIUS() { return Config::FINGER_SIZE() / 10; }

Rgb AppTheme::getColorFromPallete(const QString& text)
{
    // "AB" gives 65 + 66 = 131, and 131 % 24 = 11. The order of the characters does not matter, so
    // "BA" gets the same colour.
    const quint32 sum = std::accumulate(
        text.begin(), text.end(), quint32(0), [](quint32 sum, QChar character) { return sum + character.unicode(); });
    return colorPallete[sum % std::size(colorPallete)];
}

Rgb AppTheme::getColorFromPallete()
{
    // The first call gives the colour at index 1; index 0 comes after 23.
    static std::size_t cursor = 0;
    cursor = (cursor + 1) % std::size(colorPallete);
    return colorPallete[cursor];
}

bool AppTheme::isLetterSupported(const QString& text)
{
    return std::any_of(text.begin(), text.end(), TextUtils::isAvatarLetterSupported);
}
