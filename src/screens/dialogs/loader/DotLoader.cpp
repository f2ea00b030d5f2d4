#include "screens/dialogs/loader/DotLoader.h"

#include "Config.h"
#include "platform/Delayed.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr int dots = 3;
constexpr double stepTime = 0.3;

int radius() { return Config::fingers(0.1); }
// The gaps are as wide as a radius.
int place(int dot) { return radius() + dot * 3 * radius(); }

void drawDot(Graphics& graphics, int x, Rgb colour)
{
    graphics.beginFill(colour);
    graphics.drawCircle(x + radius(), radius(), radius());
    graphics.endFill();
}
}

void DotLoader::construct()
{
    for (int dot = 0; dot < dots; ++dot)
        drawDot(graphics(), place(dot), AppTheme::GREY_LIGHT);
    m_marker = make<Sprite>();
    drawDot(m_marker->graphics(), 0, AppTheme::GREY_MEDIUM);
    m_marker->setX(place(1));
    addChild(m_marker);
}

void DotLoader::startAnim()
{
    if (m_isAnimating)
        return;
    m_isAnimating = true;
    step();
}

void DotLoader::stopAnim()
{
    m_isAnimating = false;
    Delayed::cancel(bind<&DotLoader::step>(this));
}

// First, second, third dot, none.
void DotLoader::step()
{
    m_marker->setVisible(m_step < dots);
    if (m_step < dots)
        m_marker->setX(place(m_step));
    m_step = (m_step + 1) % (dots + 1);
    Delayed::seconds(stepTime, bind<&DotLoader::step>(this));
}

void DotLoader::dispose()
{
    stopAnim();
    graphics().clear();
    removeChildren();
}
