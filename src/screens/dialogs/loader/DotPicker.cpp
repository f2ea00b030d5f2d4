#include "screens/dialogs/loader/DotPicker.h"

#include "Config.h"
#include "sys/theme/AppTheme.h"

namespace {
double size() { return 0.1 * Config::FINGER_SIZE(); }
int radius() { return int(0.8 * size()); }

void drawDot(Graphics& graphics, int x, Rgb colour)
{
    graphics.beginFill(colour);
    graphics.drawCircle(x + radius(), radius(), radius());
    graphics.endFill();
}
}

void DotPicker::construct()
{
    int x = 0;
    for (int i = 0; i < m_count; ++i) {
        drawDot(graphics(), x, AppTheme::GREY_LIGHT);
        m_places.push_back(x);
        x = int(x + 3 * size());
    }
    m_marker = make<Sprite>();
    drawDot(m_marker->graphics(), 0, AppTheme::GREY_MEDIUM);
    addChild(m_marker);
}

void DotPicker::setPosByIndex(int index)
{
    if (index >= 0 && index < int(m_places.size()))
        m_marker->setX(m_places[index]);
}

void DotPicker::dispose()
{
    m_places.clear();
    graphics().clear();
    removeChildren();
}
