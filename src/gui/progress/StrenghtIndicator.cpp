/*
 * Draws six segments side by side and paints as many as the level says in that level's one colour,
 * the rest white; the setters store their value and redraw.
 */
#include "gui/progress/StrenghtIndicator.h"

#include "Config.h"
#include "gui/tabs/MainColors.h"
#include "sys/theme/AppTheme.h"

#include <algorithm>

namespace {
constexpr int segments = 6;
// Indexed by level, with 0 for none, so setStrenghtLevel clamps to 0..6 before the lookup.
constexpr Rgb levelColours[segments + 1] = {
    AppTheme::WHITE,
    AppTheme::RED_MEDIUM,
    AppTheme::RED_MEDIUM,
    MainColors::YELLOW,
    MainColors::YELLOW,
    AppTheme::GREEN_MEDIUM,
    AppTheme::GREEN_MEDIUM,
};
}

void StrenghtIndicator::construct()
{
    Sprite::construct();
    redraw();
}

void StrenghtIndicator::setWidth(double width)
{
    m_width = width;
    redraw();
}

void StrenghtIndicator::setStrenghtLevel(int level)
{
    m_level = std::clamp(level, 0, segments);
    redraw();
}

void StrenghtIndicator::redraw()
{
    if (m_isDisposed)
        return;
    const int padding = Config::fingers(0.11);
    // With a width of 100 and a padding of 5, int((100 - 25) / 6) = 12, so segments start at 0,
    // 17, 34 and so on.
    const int width = int((m_width - (segments - 1) * padding) / segments);
    graphics().clear();
    for (int i = 0; i < segments; ++i) {
        graphics().fillRect((width + padding) * i, 0, width, Config::fingers(0.05),
            i < m_level ? levelColours[m_level] : AppTheme::WHITE);
    }
}

void StrenghtIndicator::dispose()
{
    m_isDisposed = true;
    graphics().clear();
    removeFromParent();
}
