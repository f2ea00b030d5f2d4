/*
 * Shows one row, a finger high, whose type decides its control. With an arrow or a plus the whole
 * row is one button wearing a snapshot of the content; a switch row lays an OptionSwitcher over
 * the drawn content; other types show the content alone. layOut runs at construction and after
 * each change of width, and places the switch before drawContent, which measures the label against
 * it. Button and switch report to the same callback with the id of the row.
 */
#include "gui/components/groupList/ItemGroupList.h"

#include "Config.h"
#include "gui/button/BitmapToggleSwitch.h"
#include "gui/button/OptionSwitcher.h"
#include "gui/button/RowLabel.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/theme/AppTheme.h"
#include "utils/fittingSize.h"

namespace {
constexpr Rgb greyBlue = AppTheme::GREY_MEDIUM;
int iconSide() { return Config::fingers(0.4); }

std::shared_ptr<Picture> addAt(Sprite& row, double x, const std::shared_ptr<Pixels>& bitmap)
{
    const auto picture = make<Picture>(bitmap);
    picture->setPosition(x, (Config::FINGER_SIZE() - bitmap->height()) / 2);
    row.addChild(picture);
    return picture;
}
}

void ItemGroupList::construct()
{
    Sprite::construct();
    // The sign at the right end also tells whether the row is a button.
    if (sign() != IconId::None) {
        m_button = make<BitmapButton>();
        m_button->setStandartButtonParams(BitmapButton::Press::Lightens);
        m_button->scrollAlong();
        m_button->tapCallback = bind<&ItemGroupList::onTap>(this);
        m_button->activate();
        addChild(m_button);
    } else if (type() == QLatin1String(TYPE_SWITCH)) {
        m_switch = make<OptionSwitcher>();
        // The label is a mere blank, because drawContent draws the text. The width does not follow
        // the row: with a double margin of 20 it is 320 - 40 = 280, and later layouts only move
        // the switch.
        m_switch->create({
            .width = std::max(320 - 2 * Config::DOUBLE_MARGIN(), Config::FINGER_SIZE_DOUBLE()),
            .height = Config::fingers(0.8),
            .label = QStringLiteral(" "),
        });
        m_switch->onSwitchCallback = bind<&ItemGroupList::onSwitch>(this);
        m_switch->activate();
        addChild(m_switch);
    }
    m_line = make<Picture>(UI::getColorTexture(AppTheme::GREY_LIGHT));
    // The line lies over the button or the switch and must not catch their presses.
    m_line->setTakesPointer(false);
    m_line->setHeight(1);
    m_line->setY(Config::FINGER_SIZE() - 1);
    addChild(m_line);
    layOut();
}

void ItemGroupList::setWidthAndHeight(int width, int)
{
    if (width == m_width)
        return;
    m_width = width;
    layOut();
}

double ItemGroupList::height() const { return Config::FINGER_SIZE(); }

IconId ItemGroupList::sign() const
{
    if (type() == QLatin1String(TYPE_ARRAW))
        return IconId::IconArrowRight;
    return type() == QLatin1String(TYPE_PLUS) ? IconId::AddItemButton : IconId::None;
}

void ItemGroupList::layOut()
{
    if (m_switch) {
        // Set from the right end: in a row of 400, a switch of 280 and a margin of 10 give an x of
        // 110.
        m_switch->setPosition(
            m_width - m_switch->width() - Config::MARGIN(), (Config::FINGER_SIZE() - m_switch->viewHeight()) / 2);
    }
    const auto content = drawContent();
    if (m_button) {
        // Icon, label and sign become one bitmap, so that a press lightens them together.
        m_button->setBitmapData(UI::getSnapshot(content, QStringLiteral("ItemGroupList")), true);
    } else {
        UI::safeRemoveChild(m_label);
        m_label = content;
        // Put at the very bottom, so that a redrawn label does not cover the switch and the line.
        addChildAt(m_label, 0);
    }
    m_line->setWidth(m_width);
}

std::shared_ptr<Sprite> ItemGroupList::drawContent() const
{
    const int gap = Config::DOUBLE_MARGIN();
    const auto row = make<Sprite>();
    // An invisible ground that gives the content the size of the whole row, also where nothing is
    // drawn.
    row->graphics().fillRect(0, 0, m_width, Config::FINGER_SIZE(), 0, 0);

    // The label gets what lies between left and right. In a row of 400 with gaps of 20, icons of
    // 40 and a margin of 10, left becomes 20 + 40 + 20 = 80 and right 380 - 40 - 10 = 330, which
    // leaves 250.
    double left = gap;
    if (m_content.icon != IconId::None)
        left += addAt(*row, gap, makeIcon(m_content.icon, iconSide(), iconSide(), greyBlue))->width() + gap;
    double right = m_width - gap;
    if (sign() != IconId::None) {
        const auto icon = makeIcon(sign(), iconSide(), iconSide(), greyBlue);
        right -= icon->width();
        addAt(*row, right, icon);
        right -= Config::MARGIN();
    } else if (m_switch) {
        // The toggler's x counts from the switch, so both are added: 110 + 220 - 10 ends the label
        // at 320.
        right = m_switch->x() + m_switch->toggler->x() - Config::MARGIN();
    }
    // Beside a switch the text size is chosen to suit the room left; in other rows it is the side
    // of the icon.
    const int size = int(m_switch ? fittingSize(m_content.label, iconSide(), right - left) : iconSide());
    addAt(*row, left, RowLabel::render(m_content.label, right - left, size, AppTheme::GREY_DARK));
    return row;
}

void ItemGroupList::onTap() { m_content.callback({.id = id()}); }

// Unlike a tap, this also carries the new state.
void ItemGroupList::onSwitch(bool selected) { m_content.callback({.id = id(), .switchSelected = selected}); }

void ItemGroupList::dispose()
{
    if (m_button)
        m_button->dispose();
    if (m_switch)
        m_switch->dispose();
    removeChildren();
}
