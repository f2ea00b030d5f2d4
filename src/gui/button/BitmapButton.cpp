/*
 * Keeps one picture of the face and turns presses, pulses, showing and hiding into tweens of it.
 * Pressable reports the finger: pressed() leads to the down look, released() and cancelled() lead
 * back through rest(), which gives way to a pulse and does nothing while the button is hidden.
 * Every motion is built on scaled(), which keeps the face centred, and the one before it is
 * stopped first, as they all move m_holder. m_isShown changes at the start of show() and hide(),
 * not at their end.
 */
#include "gui/button/BitmapButton.h"

#include "Config.h"
#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "sys/echo/echo.h"
#include "sys/theme/AppTheme.h"
#include "utils/Json.h"

#include <QJsonObject>

BitmapButton::BitmapButton(const QString& title)
    : VERTICAL_MOVE_SENSITIVITY(Config::FINGER_SIZE() / 2)
    , HORIZONTAL_MOVE_SENSITIVITY(Config::FINGER_SIZE() / 2)
    , m_title(title)
{
}

void BitmapButton::construct()
{
    Pressable::construct();
    createView();
}

void BitmapButton::createView()
{
    setChildrenTakePointer(false);
    m_holder = make<Picture>(nullptr, true);
    m_pressedHolder = make<Picture>(nullptr, true);
    m_pressedHolder->setVisible(false);
    addChild(m_holder);
    addChild(m_pressedHolder);
}

void BitmapButton::activate()
{
    Pressable::activate();
    if (m_takesNativeTaps && MobileGui::mte && !isDisposed())
        MobileGui::mte->onStatus().add(bind<&BitmapButton::onNativeStatus>(this));
}

void BitmapButton::deactivate()
{
    Pressable::deactivate();
    // Removed whatever m_takesNativeTaps says now, as it may have been switched off since
    // activate().
    if (MobileGui::mte)
        MobileGui::mte->onStatus().remove(bind<&BitmapButton::onNativeStatus>(this));
}

void BitmapButton::dispose()
{
    if (isDisposed())
        return;
    Pressable::dispose();
    Tween::stop(m_holder.get());
    tapCallback = nullptr;
    callbackParam = QStringLiteral("");
    if (disposeBitmapOnDestroy)
        UI::disposeBMD(m_face);
    m_face = nullptr;
    // Emptied before destroy(), so that a face belonging to somebody else is not touched there.
    m_holder->setBitmap(nullptr);
    UI::destroy(m_holder);
    UI::destroy(m_pressedHolder);
}

void BitmapButton::setBitmapData(const std::shared_ptr<Pixels>& bitmap, bool disposePrevious, bool autoHitzone)
{
    // Owners that draw into the same bitmap again hand it over again.
    if (disposePrevious && m_face != bitmap)
        UI::disposeBMD(m_face);
    m_face = bitmap;
    m_holder->setBitmap(bitmap);
    // A null bitmap leaves the touch zone as it was.
    if (autoHitzone && bitmap)
        setHitZone(bitmap->width(), bitmap->height());
}

void BitmapButton::scrollAlong()
{
    usePreventOnDown = false;
    cancelOnVerticalMovement = true;
}

double BitmapButton::width() const { return m_face ? m_face->width() : 0; }

double BitmapButton::height() const { return m_face ? m_face->height() : 0; }

QRectF BitmapButton::contentBox() const
{
    const QRectF box = Pressable::contentBox();
    return m_isShown ? box.united({0, 0, width(), height()}) : box;
}

void BitmapButton::setStandartButtonParams(Press press)
{
    // Sets the pressed look only; the tint of rest and the pulse keep their values.
    const bool isLight = press == Press::Lightens || press == Press::Grows;
    m_look.downScale = press == Press::Shrinks ? 0.95 : press == Press::Grows ? 1.3 : 1;
    m_look.hoverTime = 0.1;
    m_look.downColour = isLight ? AppTheme::WHITE : AppTheme::BLACK;
    m_look.downAlpha = 0.2;
}

void BitmapButton::setUpState(const std::shared_ptr<Pixels>& pressedPicture)
{
    UI::replaceBitmap(*m_pressedHolder, pressedPicture);
}

// About the centre of the face.
Motion BitmapButton::scaled(double scale) const
{
    // The offset makes up for scaling from the top left corner: a face 100 wide at scale 1.3 gets
    // x = -15 and spans -15 to 115, so its middle stays at 50.
    return {
        .ease = Ease::BackOut,
        .x = width() / 2 * (1 - scale),
        .y = height() / 2 * (1 - scale),
        .scale = scale,
        .tint = m_look.restAlpha,
        .tintColour = m_look.restColour,
    };
}

void BitmapButton::pressed()
{
    // Nothing stops the button's hiding.
    if (!m_isShown)
        return;
    Tween::stop(m_holder.get());
    // A pressed picture replaces the motion altogether; rest() hides it again.
    if (m_pressedHolder->bitmap()) {
        m_pressedHolder->setVisible(true);
        return;
    }
    Motion motion = scaled(m_look.downScale);
    motion.time = m_look.hoverTime;
    motion.tint = m_look.downAlpha;
    motion.tintColour = m_look.downColour;
    Tween::to(m_holder, motion);
}

void BitmapButton::held(QPointF way)
{
    // With a FINGER_SIZE of 80 the limit is 40: a way of 40 keeps the press, 41 ends it, and only
    // along an axis whose flag is set.
    if ((cancelOnVerticalMovement && abs(way.y()) > VERTICAL_MOVE_SENSITIVITY)
        || (cancelOnHorizontalMovement && abs(way.x()) > HORIZONTAL_MOVE_SENSITIVITY))
        cancelPress();
}

void BitmapButton::released(bool inside)
{
    // Comes before the callback, which may itself hide, restyle or dispose the button.
    rest(m_look.hoverTime);
    if (!inside)
        return;
    if (!m_title.isNull())
        S_CLICK.invoke(m_title);
    tapCallback(callbackParam);
}

void BitmapButton::cancelled() { rest(m_look.hoverTime); }

void BitmapButton::rest(double time)
{
    m_pressedHolder->setVisible(false);
    if (!m_isShown)
        return;
    // The given time does not matter here: the pulse starts anew and brings its own times.
    if (m_isBlinking) {
        startBlink();
        return;
    }
    Tween::stop(m_holder.get());
    Motion motion = scaled(1);
    motion.time = time;
    motion.alpha = 1; // a press may have cut a show() short
    motion.saturation = m_isDesaturated ? 0 : 1;
    Tween::to(m_holder, motion);
}

void BitmapButton::setRestTint(Rgb colour, double amount)
{
    m_look.restColour = colour;
    m_look.restAlpha = amount;
    // Does nothing on a hidden button, but the new tint is stored and show() picks it up through
    // scaled().
    rest(0);
}

void BitmapButton::startBlink()
{
    Tween::stop(m_holder.get());
    if (m_face && m_face->isFree()) {
        echo(QStringLiteral("BitmapButon"), QStringLiteral("startBlink"),
            QStringLiteral(" bitmap error!: the face is freed"), true);
        return;
    }
    Motion up = scaled(m_look.blinkScale);
    up.time = m_look.blinkTime;
    up.alpha = 1;
    up.tint = m_look.blinkAlpha;
    up.tintColour = m_look.blinkColour;
    up.saturation = m_isDesaturated ? 0 : 1;
    Tween::to(m_holder, up);

    Motion down = scaled(1);
    down.time = m_look.blinkTime;
    // Waits until the way up is over. With 0.5 s each way a pulse lasts 1 s, and onEnd then starts
    // the next one, until another motion stops the tween.
    down.delay = m_look.blinkTime;
    down.onEnd = bind<&BitmapButton::startBlink>(this);
    Tween::to(m_holder, down);
}

void BitmapButton::setIsBlinking(bool blinking)
{
    // The same value again must not restart a running pulse.
    if (blinking == m_isBlinking)
        return;
    m_isBlinking = blinking;
    rest(m_look.hoverTime);
}

void BitmapButton::setDesatureted(bool grey)
{
    if (grey == m_isDesaturated)
        return;
    m_isDesaturated = grey;
    // Set directly as well, because rest() returns early on a hidden button.
    m_holder->setSaturation(grey ? 0 : 1);
    rest(0);
}

void BitmapButton::setVisible(bool visible)
{
    if (visible == this->visible())
        return;
    Pressable::setVisible(visible);
    if (!m_isBlinking)
        return;
    if (visible) {
        startBlink();
        return;
    }
    // No endless pulse on an invisible button. m_isBlinking stays set, so becoming visible starts
    // it again.
    Tween::stop(m_holder.get());
    Tween::to(m_holder, scaled(1));
}

void BitmapButton::show(double time, double delay, bool overrideAnimation, double startScale, double startAlpha)
{
    if (m_isShown)
        return;
    m_isShown = true;
    // The base's version, because the own one would start the pulse at once; onShown() does so
    // after the tween.
    Pressable::setVisible(true);
    Tween::stop(m_holder.get());
    // Without this the face goes on from its present size and alpha, such as those of a hide() cut
    // short.
    if (overrideAnimation) {
        Motion start = scaled(startScale);
        start.rotation = 0;
        Tween::to(m_holder, start);
        m_holder->setAlpha(startAlpha);
    }
    Motion motion = scaled(1);
    motion.time = time;
    motion.delay = delay;
    motion.alpha = 1;
    motion.rotation = 0;
    motion.onEnd = bind<&BitmapButton::onShown>(this);
    Tween::to(m_holder, motion);
}

void BitmapButton::onShown()
{
    echo(QStringLiteral("BitmapButton"), QStringLiteral("onShowComplete"));
    if (m_isBlinking)
        startBlink();
}

void BitmapButton::hide(double time, double delay)
{
    if (!m_isShown)
        return;
    m_isShown = false;
    Tween::stop(m_holder.get());
    Motion motion = scaled(0);
    motion.time = time;
    motion.delay = delay;
    motion.ease = Ease::QuintOut;
    motion.rotation = 0;
    // The node stays visible until the tween has ended, though getIsShown() is already false.
    motion.onEnd = bind<&BitmapButton::onHidden>(this);
    Tween::to(m_holder, motion);
}

void BitmapButton::onHidden() { setVisible(false); }

void BitmapButton::onNativeStatus(StatusEvent& event)
{
    if (event.code != QLatin1String("didTapOnView"))
        return;
    event.stop();
    const QJsonObject point = Json::parse(event.level).toObject();
    const QJsonValue x = point.value(QLatin1String("x"));
    const QJsonValue y = point.value(QLatin1String("y"));
    // Calls back directly, without the pressed look or S_CLICK. Coordinates that are missing or
    // not numbers count as no tap.
    if (x.isDouble() && y.isDouble() && buttonHitTest(*this, x.toDouble(), y.toDouble()))
        tapCallback(callbackParam);
}
