/*
 * Lays out the controls over the picture and moves them in and out. One number, m_shown from 0 to
 * 1, drives the header, the bottom button and the counter: toggle() animates it, follow() derives
 * it from a drag, and place() turns it into positions. Whether a button is visible is kept apart
 * from whether it takes input, so that deactivate() and activate() can pause and resume the same
 * set. setSize() supplies the measures that the placing relies on.
 */
#include "gui/lightbox/LightBoxControls.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/components/Preloader.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "sys/assets/makeIcon.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"

namespace {
constexpr double leastOpacity = 0.1;
constexpr double toggleTime = 0.5;
constexpr double bandOpacity = 0.8;
constexpr double pillOpacity = 0.15;

int headerHeight() { return Config::fingers(0.85); }
int arrowSide() { return Config::fingers(0.7); }
double arrowIndent() { return 0.3 * Config::FINGER_SIZE(); }
double waitingTextSize() { return 0.35 * Config::FINGER_SIZE(); }

// Even, so that it turns about its middle.
int spinnerSide(double fingers)
{
    const int side = Config::fingers(fingers);
    // An odd 45 becomes 46, while 44 stays.
    return side + side % 2;
}

std::shared_ptr<ImageBitmapData> pill(const QString& text, double sidePadding = -1)
{
    return TextUtils::createbutton({.text = text, .color = AppTheme::WHITE, .size = 0.28 * Config::FINGER_SIZE()},
        {.backgroundColor = AppTheme::WHITE, .backgroundAlpha = pillOpacity, .sidePadding = sidePadding});
}
}

void LightBoxControls::construct()
{
    Sprite::construct();
    m_strip = make<LightboxMenu>();
    addChild(m_strip);

    m_headerWindow = make<Sprite>();
    m_header = make<LightboxHeader>(m_stage->size().width(), headerHeight());
    m_headerWindow->addChild(m_header);
    addChild(m_headerWindow);

    m_waitingText = make<Picture>(nullptr, true);
    addChild(m_waitingText);

    m_button = make<BitmapButton>();
    m_button->setStandartButtonParams(BitmapButton::Press::Lightens);
    m_button->tapCallback = bind<&LightBoxControls::onButtonTap>(this);
    m_button->setVisible(false);
    addChild(m_button);

    m_counter = make<Picture>(nullptr, true);
    addChild(m_counter);

    m_next = addArrow(IconId::NextIcon);
    m_next->tapCallback = bind<&LightBoxControls::onNextTap>(this);
    m_previous = addArrow(IconId::PrewIcon);
    m_previous->tapCallback = bind<&LightBoxControls::onPreviousTap>(this);

    m_listSpinner = make<Preloader>(spinnerSide(0.5), IconId::CircleLoaderShape);
    addChild(m_listSpinner);
    m_spinner = make<Preloader>(spinnerSide(0.8), IconId::CircleLoaderShape);
    addChild(m_spinner);

    if (Config::PLATFORM_APPLE()) {
        m_statusBand = make<Sprite>();
        addChild(m_statusBand);
    }
}

std::shared_ptr<BitmapButton> LightBoxControls::addArrow(IconId icon)
{
    const auto arrow = make<BitmapButton>();
    arrow->setStandartButtonParams(BitmapButton::Press::Lightens);
    arrow->setBitmapData(makeIcon(icon, arrowSide(), arrowSide()));
    const int beside = Config::FINGER_SIZE_DOT_25();
    const int above = 2 * Config::FINGER_SIZE();
    arrow->setOverflow(above, beside, beside, above);
    arrow->setVisible(false);
    addChild(arrow);
    return arrow;
}

// --- Places ---

void LightBoxControls::setSize(QSize size, const ViewTurn& turn)
{
    m_size = size;
    m_turn = turn;
    m_strip->setSize(size.width(), size.height());
    m_header->setSize(size.width(), headerHeight(), turn);
    // Cuts the header off at the window's edge, so that it vanishes there when place() moves it up
    // instead of sliding over the status bar.
    m_headerWindow->setClip(QRectF(0, 0, size.width(), headerHeight()));
    // Only an upright view has the status bar above it.
    m_headerWindow->setY(turn.degrees == 0 ? Config::APPLE_TOP_OFFSET() : 0);
    if (m_statusBand) {
        // Without this each new size would paint another translucent band over the last and darken
        // it.
        m_statusBand->graphics().clear();
        m_statusBand->graphics().fillRect(
            0, 0, size.width(), turn.degrees == 0 ? Config::APPLE_TOP_OFFSET() : 0, 0, bandOpacity);
    }
    for (const auto& button : {m_button, m_next, m_previous})
        button->rotationAdded = turn.degrees;
    // With a width of 1000, an arrow of 70 and an indent of 30, the arrow starts at 900.
    m_next->setPosition(size.width() - m_next->width() - arrowIndent(), int((size.height() - m_next->height()) / 2));
    m_previous->setPosition(arrowIndent(), m_next->y());
    const double corner = Config::MARGIN() + 0.5 * Config::FINGER_SIZE();
    m_listSpinner->setPosition(corner, size.height() - corner);
    m_spinner->setPosition(int(size.width() / 2), int(size.height() / 2));
    // Needs the spinner's new position, from which it places the text.
    placeWaiting();
    place();
}

// Header and bottom line, as far as they are in view.
void LightBoxControls::place()
{
    // With a header 80 high and m_shown at 0.25, y is -60, so the lowest 20 remain in view.
    m_header->setY(-int((1 - m_shown) * m_header->getHeight()));
    const double margin = Config::MARGIN();
    const auto bottom = [&](const Node& node) {
        // The way from just out of view to rest. With a height of 1000, margin 20, node 60 and
        // bottom offset 30 it is 130: y is 1020 when hidden and 890 when shown, which leaves the
        // margin above the offset.
        const double way = 2 * margin + node.height() + Config::APPLE_BOTTOM_OFFSET();
        return m_size.height() + margin - way * m_shown;
    };
    m_button->setPosition(m_size.width() - m_button->width() - margin, bottom(*m_button));
    m_counter->setPosition(margin + m_turn.leftGap, bottom(*m_counter));
}

void LightBoxControls::setShown(double part)
{
    m_shown = part;
    place();
}

void LightBoxControls::reset()
{
    // A toggle still running would go on changing m_shown after it has been set to 1.
    Tween::stop(this);
    m_isHidden = false;
    setShown(1);
    m_next->setAlpha(1);
    m_previous->setAlpha(1);
    setArrows(false, false);
}

void LightBoxControls::toggle()
{
    m_isHidden = !m_isHidden;
    Tween::stop(this);
    // Starts from the current m_shown, so a second tap halfway turns the movement round without a
    // jump. The arrows take no part in it.
    Tween::number(this, m_shown, m_isHidden ? 0 : 1, {.time = toggleTime}, bind<&LightBoxControls::setShown>(this));
}

void LightBoxControls::follow(double dragOpacity)
{
    const int stripHeight = m_stage->size().height() / 10;
    // On a stage 1000 high the strip counts as 100: the offset is 0 at rest and 90 at an opacity
    // of 0.1.
    m_strip->setHideOffset(int(stripHeight - dragOpacity * stripHeight));
    m_next->setAlpha(dragOpacity);
    m_previous->setAlpha(dragOpacity);
    // What a tap has hidden stays hidden; otherwise the end of a drag, back at 1, would bring it
    // in again. Strip and arrows follow the drag either way.
    if (m_isHidden)
        return;
    Tween::stop(this);
    // Stretches 0.1 to 1 over the full 0 to 1: an opacity of 0.55 gives 0.5.
    setShown((dragOpacity - leastOpacity) / (1 - leastOpacity));
}

// --- What is there ---

void LightBoxControls::setConfirmation(const Callback<>& onCancel, const Callback<>& onOk)
{
    m_strip->setCallbacks(onCancel, onOk);
    // One callback is enough for the strip. Both are passed on even when empty, so that those of
    // the previous page do not linger.
    const bool asks = onCancel || onOk;
    if (asks)
        m_strip->show();
    else
        m_strip->hide();
    if (m_statusBand)
        m_statusBand->setVisible(!asks);
}

void LightBoxControls::setArrows(bool hasPrevious, bool hasNext)
{
    setButton(*m_previous, hasPrevious);
    setButton(*m_next, hasNext);
}

void LightBoxControls::setButton(BitmapButton& button, bool shown)
{
    button.setVisible(shown);
    // A button shown while the controls are inactive only becomes visible; activate() later
    // switches it on, going by its visibility.
    if (shown && m_isActive)
        button.activate();
    else
        button.deactivate();
}

void LightBoxControls::setCounter(const QString& text)
{
    UI::replaceBitmap(*m_counter, text.isEmpty() ? nullptr : pill(text, 1.5 * Config::MARGIN()));
    // The new bitmap can differ in height, which the bottom line's position depends on.
    place();
}

void LightBoxControls::showButton(const QString& text, const Callback<>& onTap)
{
    m_onButton = onTap;
    m_button->setBitmapData(pill(text), true);
    setButton(*m_button, true);
    place();
}

void LightBoxControls::hideButton() { setButton(*m_button, false); }

void LightBoxControls::setListIsLoading(bool loading) { m_listSpinner->setShown(loading); }

void LightBoxControls::showWaiting(const QString& text)
{
    UI::replaceBitmap(*m_waitingText, nullptr);
    // Only null ends the waiting; an empty text that is not null keeps the spinner.
    if (text.isNull()) {
        m_spinner->setShown(false);
        return;
    }
    m_spinner->show(false);
    m_waitingText->setBitmap(TextUtils::createTextFieldData({
        .text = text,
        .width = double(std::max(1, m_size.width() - 2 * Config::DOUBLE_MARGIN())),
        .multiline = false,
        .align = Align::Left,
        .fontSize = waitingTextSize(),
        .textColor = AppTheme::WHITE,
        .isTransparent = true,
    }));
    placeWaiting();
}

void LightBoxControls::placeWaiting()
{
    // The spinner's x is its middle: at 500, a text 300 wide begins at 350.
    m_waitingText->setPosition(
        int(m_spinner->x() - m_waitingText->width() / 2), m_spinner->y() + m_spinner->originalHeight());
}

// --- Input ---

void LightBoxControls::activate()
{
    // Set before the loop, because setButton() reads it.
    m_isActive = true;
    m_header->activate();
    for (const auto& button : {m_button, m_next, m_previous})
        setButton(*button, button->visible());
}

void LightBoxControls::deactivate()
{
    m_isActive = false;
    m_header->deactivate();
    // Leaves the visibility alone, as activate() reads from it which buttons to switch on again.
    for (const auto& button : {m_button, m_next, m_previous})
        button->deactivate();
}
