/*
 * Slides a strip with one line of text up from behind its own position and later down again. show
 * waits a moment before slideIn; once the strip has arrived, onSlidIn starts two timers, one that
 * carries out a hide asked for meanwhile and one that ends the show in any case. Both are dropped
 * by cancelAll when a newer text comes or the strip leaves. setSize has to come first, since the
 * height is also the distance of the slide.
 */
#include "gui/components/StatusClip.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "platform/Delayed.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "sys/auth/Auth.h"
#include "sys/theme/AppTheme.h"
#include "utils/FastUtils.h"
#include "utils/TextUtils.h"

namespace {
constexpr double showDelay = 0.2;
constexpr double slideTime = 0.3;
constexpr double readingTime = 1.5;
constexpr double longestTime = 4;
}

void StatusClip::construct()
{
    Sprite::construct();
    setVisible(false);
    m_content = make<Sprite>();
    m_picture = make<Picture>();
    m_content->addChild(m_picture);
    addChild(m_content);
}

void StatusClip::setSize(int width, int height)
{
    m_width = width;
    m_height = height;
    FastUtils::drawBoxToGraphics(
        m_content->graphics(), {.colour = AppTheme::GREY_DARK, .width = double(width), .height = double(height)});
    // Only the area above the position is visible. With a height of 40, content at y 0 covers 0 to
    // 40 and is cut off, while at -40 it fills the clip.
    setClip(QRectF(0, -height, width, height));
    drawText();
}

void StatusClip::drawText()
{
    UI::replaceBitmap(*m_picture, nullptr);
    if (m_text.isEmpty() || m_width <= 0)
        return;
    m_picture->setBitmap(TextUtils::createTextFieldData({
        .text = m_text,
        .width = double(m_width),
        .multiline = false,
        .fontSize = double(Config::fingers(0.26)),
        .textColor = AppTheme::WHITE,
        .backgroundColor = AppTheme::GREY_DARK,
    }));
    m_picture->setPosition(int((m_width - m_picture->width()) / 2), int((m_height - m_picture->height()) / 2));
}

void StatusClip::cancelAll()
{
    Delayed::cancel(bind<&StatusClip::slideIn>(this));
    Delayed::cancel(bind<&StatusClip::slideOut>(this));
    Delayed::cancel(bind<&StatusClip::onRead>(this));
}

void StatusClip::show(const QString& text)
{
    cancelAll();
    m_hideRequested = false;
    m_text = text;
    drawText();
    Delayed::seconds(showDelay, bind<&StatusClip::slideIn>(this));
}

void StatusClip::hide()
{
    // A text still waiting for its delay does not appear at all; one that is sliding in keeps the
    // request until onRead.
    Delayed::cancel(bind<&StatusClip::slideIn>(this));
    m_hideRequested = true;
    if (m_isShown)
        slideOut();
}

void StatusClip::slideTo(double y, const Callback<>& onEnd)
{
    // False during each movement, so that hide does not start a second slide while the strip is
    // already leaving.
    m_isShown = false;
    // Stopped first, so that a strip on its way out can turn round for a newer text.
    Tween::stop(m_content.get());
    Tween::to(m_content, {.time = slideTime, .y = y, .onEnd = onEnd});
}

void StatusClip::slideIn()
{
    setVisible(!Auth::companyID().isEmpty());
    slideTo(-m_height, bind<&StatusClip::onSlidIn>(this));
}

void StatusClip::onSlidIn()
{
    m_isShown = true;
    // Both times count from the arrival: a requested hide happens after 1.5 seconds, and without
    // one the strip leaves after 4.
    Delayed::seconds(readingTime, bind<&StatusClip::onRead>(this));
    Delayed::seconds(longestTime, bind<&StatusClip::slideOut>(this));
}

void StatusClip::onRead()
{
    if (m_hideRequested)
        slideOut();
}

void StatusClip::slideOut()
{
    // Called early by hide or onRead, it must drop the timer for the longest time, which would
    // otherwise slide the strip out again.
    cancelAll();
    slideTo(0, bind<&StatusClip::onSlidOut>(this));
}

void StatusClip::onSlidOut() { setVisible(false); }

void StatusClip::destroy()
{
    cancelAll();
    Tween::stop(m_content.get());
    UI::destroy(m_picture);
    UI::destroy(m_content);
    removeFromParent();
}
