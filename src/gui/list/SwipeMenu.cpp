/*
 * Draws the action buttons that lie under a row and moves the row aside to uncover them. setOpen()
 * follows the finger, while the glides run to an end through a tween; both go through show(),
 * which shifts the row and clips the buttons to the gap. m_open is where the row stands now,
 * m_goal where it is heading.
 */
#include "gui/list/SwipeMenu.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "sys/assets/makeIcon.h"
#include "sys/theme/AppTheme.h"

#include <cmath>

namespace {
constexpr double glideTime = 0.2;

double actionWidth() { return Config::fingers(1.5); }
int iconSide() { return Config::fingers(0.36); }

// As small as the longest word asks for: only whole words go into the next line.
double fontSize(const QString& caption)
{
    const double size = 0.2 * Config::FINGER_SIZE();
    const auto words = make<TextField>();
    words->setMultiline(true);
    words->setFormat({.font = Config::defaultFontName, .size = size});
    // With each word on its own line, the text's width is that of the longest word.
    words->setText(QString(caption).replace(' ', '\n'));
    const double room = actionWidth() - Config::MARGIN();
    // At size 20, a longest word of 100 in a room of 80 gives 16; short words don't enlarge the
    // type.
    return std::min(size, std::floor(size * room / words->textWidth()));
}

std::shared_ptr<Sprite> drawAction(const ContextAction& action, double height)
{
    const auto button = make<Sprite>();
    Graphics& graphics = button->graphics();
    graphics.fillRect(0, 0, actionWidth(), height, action.backgroundColor);

    const auto icon = make<Picture>(makeIcon(action.icon, iconSide(), iconSide(), AppTheme::WHITE));
    const auto caption = make<TextField>();
    caption->setAutoSize(AutoSize::Center);
    caption->setMultiline(true);
    caption->setWordWrap(true);
    caption->setWidth(actionWidth());
    const QString text = action.text.toUpper();
    caption->setFormat(
        {.font = Config::defaultFontName, .size = fontSize(text), .colour = AppTheme::WHITE, .align = Align::Center});
    caption->setText(text);
    // Icon and caption are centred as one block, so the caption needs its text before its height
    // is read.
    const double top = int((height - icon->height() - caption->height()) / 2);
    icon->setPosition(int((actionWidth() - icon->width()) / 2), top);
    caption->setPosition(0, top + icon->height());
    button->addChild(icon);
    button->addChild(caption);
    return button;
}
}

void SwipeMenu::construct()
{
    m_view = make<Sprite>();
    m_view->setY(m_item->y());
    // The buttons end at the row's right edge: two of 75 in a row of 400 start at 250.
    double x = m_item->width() - fullWidth();
    for (const ContextAction& action : m_actions) {
        const auto button = drawAction(action, m_item->height());
        button->setX(x);
        m_view->addChild(button);
        x += actionWidth();
    }
    setOpen(0);
}

double SwipeMenu::fullWidth() const { return double(m_actions.size()) * actionWidth(); }

void SwipeMenu::setOpen(double pixels)
{
    // A glide still running would pull the row away from the finger.
    Tween::stop(this);
    m_goal = std::clamp(pixels, 0.0, fullWidth());
    show(m_goal);
}

void SwipeMenu::show(double open)
{
    // Row and clip use the same whole pixels: open by 60.7 in a width of 400, the row goes to -60
    // and the clip begins at 340.
    m_open = open;
    if (const auto row = m_item->liView())
        row->setX(-int(open));
    // Rows may be see-through.
    m_view->setClip(QRectF(m_item->width() - int(open), 0, int(open), m_item->height()));
}

void SwipeMenu::glideTo(double open)
{
    m_goal = open;
    Tween::stop(this);
    Tween::number(this, m_open, open, {.time = glideTime}, bind<&SwipeMenu::show>(this));
}

void SwipeMenu::glideToNearerEnd() { glideTo(m_open > fullWidth() / 2 ? fullWidth() : 0); }

void SwipeMenu::remove()
{
    // Stops the glide and puts the row back before its buttons go.
    setOpen(0);
    m_view->removeFromParent();
}

const ContextAction* SwipeMenu::actionAt(double x) const
{
    const double within = x - (m_item->width() - fullWidth());
    // Buttons still covered by the row can't be hit, and a negative offset must not reach the
    // unsigned index.
    if (x < m_item->width() - m_open || within < 0)
        return nullptr;
    // In a row of 400 with two buttons of 75, x = 330 is 80 past their start, so index 1.
    const auto index = std::size_t(within / actionWidth());
    return index < m_actions.size() ? &m_actions[index] : nullptr;
}
