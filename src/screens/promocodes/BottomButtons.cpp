/*
 * Lays out two buttons side by side at the bottom of a screen and passes their taps on to onLeft
 * and onRight. draw() sets widths and position from the screen's size and has to be called again
 * when that changes. showLast() switches for good to a single button, after which draw() gives it
 * the full width and activate() leaves the left one out.
 */
#include "screens/promocodes/BottomButtons.h"

#include "Config.h"
#include "gui/button/RoundedButton.h"
#include "gui/homeMarkRoom.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr Rgb green = 0x7BC247;
constexpr double fadeTime = 0.3;

int margin() { return 2 * Config::MARGIN(); }
double corner() { return 2 * Config::fingers(0.1); }
int textSize() { return Config::fingers(0.38); }
}

BottomButtons::BottomButtons(const QString& left, const QString& right)
    : m_leftText(left)
    , m_rightText(right)
{
}

void BottomButtons::construct()
{
    Sprite::construct();
    m_left = makeButton(m_leftText, AppTheme::GREY_MEDIUM);
    m_right = makeButton(m_rightText, green);
    // Goes through a method that reads onLeft at the time of the tap, so the owner can set it
    // after the buttons are made.
    m_left->tapCallback = bind<&BottomButtons::onLeftTap>(this);
    m_right->tapCallback = bind<&BottomButtons::onRightTap>(this);
}

std::shared_ptr<RoundedButton> BottomButtons::makeButton(const QString& label, Rgb colour)
{
    const auto button = make<RoundedButton>(RoundedLook {
        .label = label,
        .topColor = colour,
        .bottomColor = colour,
        .cornerRounding = corner(),
        .shadowHeight = 0,
        .boxHeight = Config::FINGER_SIZE(),
        .fontSize = textSize(),
    });
    button->setStandartButtonParams(BitmapButton::Press::Darkens);
    addChild(button);
    return button;
}

double BottomButtons::height() const { return Config::FINGER_SIZE(); }

void BottomButtons::draw(int screenWidth, int screenHeight)
{
    // Five margins: two at each edge and one between. A screen 410 wide with a margin of 10 gives
    // 180 each, at 20 and 210; the last button alone gets 370.
    const int half = (screenWidth - 5 * Config::MARGIN()) / 2;
    const int rightWidth = m_isLast ? screenWidth - 2 * margin() : half;
    m_left->setSizeLimits(half, half);
    m_right->setSizeLimits(rightWidth, rightWidth);
    m_left->draw();
    m_right->draw();
    m_left->setX(margin());
    m_right->setX(screenWidth - margin() - rightWidth);
    // Keeps clear of the system's home mark where that needs more than a margin.
    setY(screenHeight - std::max(Config::MARGIN(), homeMarkRoom()) - height());
}

void BottomButtons::showLast(const QString& label)
{
    // The new width comes with the next draw(), so the caller has to draw after this.
    m_isLast = true;
    m_left->hide();
    m_right->hide();
    m_right->setValue(label);
    m_right->show(fadeTime, fadeTime, true, 1, 0);
}

void BottomButtons::activate()
{
    if (!m_isLast)
        m_left->activate();
    m_right->activate();
}

void BottomButtons::deactivate()
{
    m_left->deactivate();
    m_right->deactivate();
}

void BottomButtons::dispose()
{
    m_left->dispose();
    m_right->dispose();
}
