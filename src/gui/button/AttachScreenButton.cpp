/*
 * Wraps a BitmapButton that shows an action's icon and passes taps on to the action. The inner
 * button starts hidden and inactive, so a tap needs setSizes(), draw(), activate() and show()
 * first. Subclasses reserve room below the icon through getAdditionalContentHeight(), which draw()
 * reads before it fits the icon.
 */
#include "gui/button/AttachScreenButton.h"

#include "Config.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"

namespace {
constexpr double inactive = 0.4;
constexpr double startScale = 0.85;
}

void AttachScreenButton::construct()
{
    Sprite::construct();
    create();
    deactivate();
}

void AttachScreenButton::create()
{
    m_buttonClip = make<BitmapButton>();
    m_buttonClip->setStandartButtonParams(BitmapButton::Press::Darkens);
    m_buttonClip->scrollAlong();
    m_buttonClip->tapCallback = bind<&AttachScreenButton::onTap>(this);
    m_buttonClip->hide();
    addChild(m_buttonClip);
}

void AttachScreenButton::setSizes(int boxWidth, int boxHeight, int inset)
{
    m_box = {boxWidth, boxHeight};
    m_inset = inset == -1 ? 2 * Config::DOUBLE_MARGIN() : inset;
}

void AttachScreenButton::draw()
{
    const double below = getAdditionalContentHeight();
    QSize icon;
    if (const auto id = m_action ? m_action->getIconClass() : std::nullopt) {
        const auto face = makeIcon(*id, m_box.width() - m_inset, int(m_box.height() - m_inset - below));
        m_buttonClip->setBitmapData(face, true);
        icon = face->rect().size();
    }
    const int x = (m_box.width() - icon.width()) / 2;
    const int y = int((m_box.height() - icon.height() - below) / 2);
    m_buttonClip->setPosition(x, y);
    // The overflow fills the box around the icon. In a box of 100 x 100 with 20 kept below, an
    // icon of 60 x 60 lies at x 20, y 10; the touch zone then grows by 10 above, 20 on either side
    // and 30 below.
    m_buttonClip->setOverflow(y, x, m_box.width() - icon.width() - x, m_box.height() - icon.height() - y);
}

void AttachScreenButton::show(double time, double delay, bool overrideAnimation)
{
    m_buttonClip->show(time, delay, overrideAnimation, startScale, 0);
}

void AttachScreenButton::hide() { m_buttonClip->hide(); }

void AttachScreenButton::activate()
{
    setAlpha(1);
    m_buttonClip->activate();
}

void AttachScreenButton::deactivate()
{
    setAlpha(inactive);
    m_buttonClip->deactivate();
}

void AttachScreenButton::onTap()
{
    if (const auto action = m_action)
        action->execute();
}

void AttachScreenButton::dispose()
{
    m_buttonClip->dispose();
    // Null after takeAction(), so an action that another button took over is not disposed here.
    if (const auto action = takeAction())
        action->dispose();
}
