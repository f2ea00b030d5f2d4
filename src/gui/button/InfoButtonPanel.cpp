/*
 * Builds a strip from two buttons, the rendered message and a cross over its right end, and
 * reports taps on either through one callback. A new text or width renders the message again and
 * then fits the cross to its height. Both start hidden until show().
 */
#include "gui/button/InfoButtonPanel.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/lightbox/UI.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr Rgb ground = 0xF7F8FA;
constexpr double roomForCross = 50;
constexpr double secondsBetween = 0.2;
}

void InfoButtonPanel::construct()
{
    Sprite::construct();
    m_info = make<BitmapButton>();
    m_info->setStandartButtonParams(BitmapButton::Press::Darkens);
    m_info->tapCallback = bind<&InfoButtonPanel::onInfo>(this);

    m_close = make<IconButton>(IconId::CloseIconThin, Config::fingers(0.32), AppTheme::RED_MEDIUM);
    m_close->tapCallback = bind<&InfoButtonPanel::onClose>(this);

    for (const auto& button : {m_info, m_close}) {
        addChild(button);
        button->hide();
    }
}

void InfoButtonPanel::setText(const QString& text)
{
    m_text = text;
    updateViewport();
}

void InfoButtonPanel::setViewWidth(int width)
{
    // The default width of 400 also returns here, so a strip of that width gets its face from
    // setText() or updateViewport().
    if (width == m_width)
        return;
    m_width = width;
    updateViewport();
}

double InfoButtonPanel::height() const { return m_info->height(); }

void InfoButtonPanel::updateViewport()
{
    const TextLook look {
        .text = m_text,
        .width = double(m_width),
        .align = Align::Left,
        .fontSize = double(Config::fingers(0.28)),
        .wordWrap = true,
        .textColor = AppTheme::RED_MEDIUM,
        .backgroundColor = ground,
        .isHtml = true,
    };
    const TextPlane plane {
        .borderColor = ground,
        .borderThickness = 2,
        .paddingH = double(Config::DOUBLE_MARGIN()),
        .paddingV = double(Config::MARGIN()),
        .rightOffset = roomForCross,
    };
    // The message must be rendered first, as height() reads the height of its new face.
    m_info->setBitmapData(UI::renderTextPlane(look, plane), true);
    // With a message 80 high and a cross of 32 this is 24. The same 24 on all sides lets the cross
    // take touches over the full height of the strip.
    const int around = int((height() - m_close->height()) / 2);
    m_close->setPosition(m_width - m_close->width() - Config::DOUBLE_MARGIN(), around);
    m_close->setOverflow(around, around, around, around);
}

void InfoButtonPanel::show(double time, double delay)
{
    // The flag changes at once, before the delay and the fading, so isShown() tells the last
    // request and not what is visible yet.
    m_isShown = true;
    m_info->show(time, delay);
    m_close->show(time, delay + secondsBetween);
}

void InfoButtonPanel::hide(double time, double delay)
{
    m_isShown = false;
    m_close->hide(time, delay);
    m_info->hide(time, delay + secondsBetween);
}

void InfoButtonPanel::activate()
{
    m_info->activate();
    m_close->activate();
}

void InfoButtonPanel::deactivate()
{
    m_info->deactivate();
    m_close->deactivate();
}

void InfoButtonPanel::dispose()
{
    // The buttons go before the callback is cleared, because their handlers call it without a
    // check. For the same reason the owner sets it before activate().
    m_info->dispose();
    m_close->dispose();
    tapCallback = nullptr;
}
