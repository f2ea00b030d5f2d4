/*
 * Draws the pale dots once into its own graphics and the mark as a child sprite above them, so
 * that moving the mark needs no redrawing.
 */
#include "screens/dialogs/loader/DotRow.h"

#include "sys/theme/AppTheme.h"

namespace {
// Takes the left edge, not the centre, so a place serves equally as the mark's x.
void drawDot(Graphics& graphics, int x, int radius, Rgb colour)
{
    graphics.beginFill(colour);
    graphics.drawCircle(x + radius, radius, radius);
    graphics.endFill();
}
}

void DotRow::drawDots(const std::vector<int>& places, int radius)
{
    m_places = places;
    for (const int x : places)
        drawDot(graphics(), x, radius, AppTheme::GREY_LIGHT);
    m_marker = make<Sprite>();
    drawDot(m_marker->graphics(), 0, radius, AppTheme::GREY_MEDIUM);
    addChild(m_marker);
}

void DotRow::mark(int dot)
{
    // Before drawDots() and after dispose() there are no places, so any index ends here and
    // m_marker is not touched.
    if (dot < 0 || dot >= int(m_places.size()))
        return;
    m_marker->setVisible(true);
    m_marker->setX(m_places[std::size_t(dot)]);
}

void DotRow::dispose()
{
    m_places.clear();
    graphics().clear();
    removeChildren();
}
