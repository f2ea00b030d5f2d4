/*
 * Shows a spinner that grows in, turns faster up to a limit and shrinks away again. The size is a
 * tween on m_holder, while the turning is a handler called by Loop at each frame, so each has to
 * be stopped by itself. hide() only starts the shrinking; onHidden() does the rest at its end.
 */
#include "gui/components/Preloader.h"

#include "Config.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "utils/Loop.h"

namespace {
constexpr int MAX_SPEED = 13; // degrees a frame
constexpr double showTime = 0.4;
}

Preloader::Preloader(int size, IconId icon)
    : m_size(size == -1 ? Config::FINGER_SIZE() : size)
    , m_icon(icon)
{
}

void Preloader::construct()
{
    Sprite::construct();
    setTakesPointer(false);
    setChildrenTakePointer(false);
    setVisible(false);
    const auto picture = make<Picture>(makeIcon(m_icon, m_size, m_size), true);
    m_originalSize = picture->bitmap()->rect().size();
    // Puts the middle of the picture on the holder's origin, the point it turns and grows around.
    picture->setPosition(-m_originalSize.width() / 2.0, -m_originalSize.height() / 2.0);
    m_holder = make<Sprite>();
    m_holder->addChild(picture);
    addChild(m_holder);
}

void Preloader::show(bool overrideAnimation, bool animate)
{
    if (m_isDisposed || (m_isShown && animate && !overrideAnimation))
        return;
    m_isShown = true;
    setVisible(true);
    // Ends a hide() still under way, whose end would take the spinner off the screen again.
    Tween::stop(m_holder.get());
    if (!animate) {
        m_holder->setScale(1);
        return;
    }
    m_speed = 0;
    startAnimation();
    m_holder->setScale(0);
    Tween::to(m_holder, {.time = showTime, .ease = Ease::BackOut, .scale = MAX_SCALE});
}

void Preloader::setShown(bool shown)
{
    if (shown)
        show();
    else if (m_isShown)
        hide();
}

void Preloader::hide(bool disposeOnHide, const Callback<>& callback, double hideTime, double delay)
{
    if (m_isDisposed)
        return;
    // Cleared before the shrinking is over, so a show() in the meantime starts afresh even without
    // overrideAnimation.
    m_isShown = false;
    m_disposeOnHide = disposeOnHide;
    m_onHidden = callback;
    Tween::stop(m_holder.get());
    Tween::to(m_holder,
        {.time = hideTime,
            .delay = delay,
            .ease = Ease::QuintOut,
            .scale = 0,
            .onEnd = bind<&Preloader::onHidden>(this)});
}

void Preloader::onHidden()
{
    if (m_disposeOnHide) {
        dispose();
    } else {
        stopAnimation();
        setVisible(false);
    }
    m_onHidden();
}

void Preloader::startAnimation()
{
    if (!m_isDisposed)
        Loop::add(bind<&Preloader::onFrame>(this));
}

void Preloader::stopAnimation()
{
    Loop::remove(bind<&Preloader::onFrame>(this));
    m_holder->setRotation(0);
}

void Preloader::onFrame()
{
    m_holder->setRotation(m_holder->rotation() + m_speed);
    // After show() the frames turn by 0, 1, 2 and so on, and by 13 from the fourteenth on.
    m_speed = std::min(m_speed + 1, MAX_SPEED);
}

void Preloader::dispose()
{
    if (m_isDisposed)
        return;
    // Set first: from here on show(), hide() and startAnimation() do nothing.
    m_isDisposed = true;
    Tween::stop(m_holder.get());
    stopAnimation();
    removeChildren();
    removeFromParent();
}
