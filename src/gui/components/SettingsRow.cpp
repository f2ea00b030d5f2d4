/*
 * Shows a settings row either as a button, whose whole look is one rendered bitmap, or as a
 * switch. A new content or width leads to draw, which picks one of the two and ends in
 * updateActivity, so that a control just made takes touches only if the row is both active and
 * enabled. Until a positive width is set, nothing is drawn. A redraw keeps the button and gives it
 * another bitmap, but replaces the switch.
 */
#include "gui/components/SettingsRow.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/button/OptionSwitcherCustomLayout.h"
#include "gui/components/setActive.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr Rgb greyBlue = 0x6E92AF;

int rowHeight() { return Config::fingers(0.8); }
double titleSize() { return 0.34 * Config::FINGER_SIZE(); }
double subtitleSize() { return 0.24 * Config::FINGER_SIZE(); }
constexpr int labelGutter = 4; // a switch's label begins with it, that of a button does not
int arrowSide() { return Config::fingers(0.3); }

struct Columns {
    int iconSide = 0;
    int iconCentre = 0;
    int text = 0;
};

// Gives the side and the centre of the icon and the start of the text. With a finger of 100, an
// icon of 36 is centred at 18 and so touches the left edge, with the text at 60; in a column for
// pictures an icon of 40 is centred at 35, the middle of a strip of 70, and the text follows one
// and a half margins after that strip.
Columns columnsOf(SettingsRow::Room room)
{
    if (room == SettingsRow::Room::ForPictures)
        return {Config::fingers(0.4), Config::fingers(0.35), int(Config::fingers(0.7) + 1.5 * Config::MARGIN())};
    const int side = Config::fingers(0.36);
    return {side, side / 2, Config::fingers(0.6)};
}

std::shared_ptr<Pixels> iconOf(const SettingsRow::Content& content, int side)
{
    if (content.icon == IconId::None)
        return nullptr;
    return makeIcon(content.icon, side, side, content.isRed ? AppTheme::RED_MEDIUM : greyBlue);
}
}

void SettingsRow::setContent(const Content& content)
{
    m_content = content;
    draw();
}

void SettingsRow::setIsOn(bool on)
{
    // Without a switch on show the state is just recorded, and the next draw turns the row into
    // one with a switch.
    m_content.isOn = on;
    if (m_switch)
        m_switch->setIsSelected(on);
}

void SettingsRow::setWidthAndHeight(int width, int)
{
    if (width == m_width)
        return;
    m_width = width;
    draw();
}

double SettingsRow::height() const { return rowHeight(); }

// --- Drawing ---

void SettingsRow::draw()
{
    if (m_width <= 0)
        return;
    // Tests whether there is a state, not what it is: a switch that is off is still drawn as a
    // switch.
    if (m_content.isOn)
        drawSwitch();
    else
        drawButton();
    updateActivity();
}

void SettingsRow::drawButton()
{
    removeSwitch();
    if (!m_button) {
        m_button = make<BitmapButton>();
        m_button->setStandartButtonParams(BitmapButton::Press::Lightens);
        m_button->scrollAlong();
        m_button->tapCallback = bind<&SettingsRow::onTap>(this);
        addChild(m_button);
    }
    const Columns columns = columnsOf(m_room);
    const Rgb colour = m_content.isRed ? AppTheme::RED_MEDIUM : AppTheme::GREY_DARK;
    SettingsRowLook look {
        .width = double(m_width),
        .height = double(rowHeight()),
        .title = {.text = m_content.title, .color = colour, .size = titleSize()},
        .iconPosition = double(columns.iconCentre),
        .textPosition = double(columns.text),
        .iconLeft = m_content.picture,
    };
    // An icon takes the place of the picture where the content has both.
    if (const auto icon = iconOf(m_content, columns.iconSide))
        look.iconLeft = make<Picture>(icon);
    if (!m_content.subtitle.isEmpty())
        look.subtitle = {.text = m_content.subtitle, .color = AppTheme::GREEN_MEDIUM, .size = subtitleSize()};
    if (!m_content.rightText.isEmpty())
        look.rightText = {.text = m_content.rightText, .color = AppTheme::GREY_MEDIUM, .size = titleSize()};
    if (m_content.hasArrow)
        look.iconRight = make<Picture>(makeIcon(IconId::IconArrowRight, arrowSide(), arrowSide()));
    m_button->setBitmapData(UI::renderSettingsButtonCustomPositions(look), true);
}

void SettingsRow::drawSwitch()
{
    // The member is emptied as well, because drawButton makes a button only where it finds none.
    if (m_button)
        std::exchange(m_button, nullptr)->dispose();
    removeSwitch();
    const Columns columns = columnsOf(m_room);
    m_switch = make<OptionSwitcherCustomLayout>();
    m_switch->iconPosition = columns.iconCentre;
    // Takes the gutter off again, so that the label lines up with the texts of button rows: 60 - 4
    // puts the visible text at 60.
    m_switch->textPosition = columns.text - labelGutter;
    // A switch row shows the icon and the title only; subtitle, right text, arrow and picture are
    // not passed on, and isRed tints the icon alone.
    m_switch->create({
        .width = m_width,
        .height = rowHeight(),
        .icon = iconOf(m_content, columns.iconSide),
        .label = m_content.title,
        .selected = *m_content.isOn,
    });
    m_switch->onSwitchCallback = bind<&SettingsRow::onSwitch>(this);
    addChild(m_switch);
}

void SettingsRow::removeSwitch()
{
    if (!m_switch)
        return;
    m_switch->dispose();
    m_switch->removeFromParent();
    m_switch = nullptr;
}

// --- Use ---

void SettingsRow::activate()
{
    m_isActive = true;
    updateActivity();
}

void SettingsRow::deactivate()
{
    m_isActive = false;
    updateActivity();
}

void SettingsRow::setIsEnabled(bool enabled)
{
    // Kept apart from m_isActive, so that a disabled row stays out of use when its screen is
    // activated again.
    m_isEnabled = enabled;
    updateActivity();
}

void SettingsRow::updateActivity()
{
    const bool isOn = m_isActive && m_isEnabled;
    // A button without an onTap stays inactive, which is why onTap can call it without a test.
    setActive(isOn && m_content.onTap, m_button);
    setActive(isOn, m_switch);
}

void SettingsRow::onTap() { m_content.onTap(); }

void SettingsRow::onSwitch(bool on)
{
    // Stored before the call, so that a callback which sets the switch back through setIsOn has
    // the last word.
    m_content.isOn = on;
    m_content.onSwitch(on);
}

void SettingsRow::dispose()
{
    if (m_button)
        m_button->dispose();
    removeSwitch();
    removeFromParent();
}
