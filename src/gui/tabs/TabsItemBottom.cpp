/*
 * Draws one tab of a bar: a name, one of two icons, an attention mark and a count badge, all
 * created at once and then shown or hidden. rebuild() places them for the size the bar gives. A
 * press clears the mark, and a release inside hands the id to tapCallback; the tab does not select
 * itself but waits for select().
 */
#include "gui/tabs/TabsItemBottom.h"

#include "Config.h"
#include "gui/homeMarkRoom.h"
#include "platform/Nodes.h"
#include "platform/Picture.h"
#include "platform/TextField.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "utils/Convert.h"

namespace {
double fontSize() { return std::max(9.0, 0.22 * Config::FINGER_SIZE()); }

// Above the home indicator there is room to come down.
int iconShift() { return homeMarkRoom() > 0 ? Config::fingers(0.17) : 0; }

std::shared_ptr<Picture> picture(IconId icon, int size)
{
    return make<Picture>(icon == IconId::None ? nullptr : makeIcon(icon, size, size));
}

std::shared_ptr<TextField> label(const TextFormat& format)
{
    const auto field = make<TextField>();
    field->setFormat(format);
    // The field's width follows its text, which the centring in rebuild() and the badge's width
    // rely on.
    field->setAutoSize(AutoSize::Left);
    return field;
}
}

TabsItemBottom::TabsItemBottom(TabBarItem item, const TabBarLook& look)
    : m_item(std::move(item))
    , m_look(look)
{
}

void TabsItemBottom::construct()
{
    Pressable::construct();
    usePreventOnDown = false;
    m_name = label({.size = fontSize(), .colour = m_look.textColour});
    m_name->setText(m_item.name);
    m_icon = picture(m_item.icon, m_item.iconSize);
    m_notSelectedIcon = picture(m_item.notSelectedIcon, m_item.iconSize);
    m_attention = picture(IconId::AttentionIcon, Config::FINGER_SIZE_DOT_35());
    m_count = make<Sprite>();
    m_countText = label({.size = 0.22 * Config::FINGER_SIZE(), .colour = AppTheme::WHITE, .bold = true});
    m_countText->setX(0.05 * Config::FINGER_SIZE());
    m_count->addChild(m_countText);
    for (const auto& part : Nodes {m_name, m_icon, m_notSelectedIcon, m_attention, m_count})
        addChild(part);
    // Presses go to the tab itself, whichever part lies under the finger.
    setChildrenTakePointer(false);
    select(false);
    notificate(false);
    displayNewItemsNum(0);
    activate();
}

void TabsItemBottom::rebuild(int height, int width)
{
    m_height = std::max(1, height);
    m_width = width;
    graphics().clear();
    graphics().fillRect(0, 0, m_width, m_height, m_look.itemColour, m_look.itemAlpha);
    m_name->setPosition((m_width - m_name->width()) / 2, Convert::roundHalfUp((m_height - m_name->height()) / 2));
    for (const auto& icon : {m_icon, m_notSelectedIcon})
        icon->setPosition(int((m_width - icon->width()) / 2), int((m_height - icon->height()) / 2) + iconShift());
    // The icon has to stand in its place by now: at x 45 and 30 wide, it puts the mark at 45 + 24
    // = 69.
    m_attention->setPosition(m_icon->x() + 0.8 * m_icon->width(), Config::MARGIN());
    drawCount();
}

// In a tab of 106, a badge of 24 stands at 63.6; one of 54 would reach past the edge there and
// moves to 52.
void TabsItemBottom::drawCount()
{
    Graphics& badge = m_count->graphics();
    // The text starts at 0.05 of a finger, so 0.1 leaves the same edge at both sides.
    const double width = m_countText->width() + 0.1 * Config::FINGER_SIZE();
    badge.clear();
    badge.beginFill(AppTheme::GREEN_LIGHT);
    badge.drawRoundRect(0, 0, width, m_countText->height(), 0.2 * Config::FINGER_SIZE());
    badge.endFill();
    // A large number stays within its tab, the last one's on the screen.
    m_count->setPosition(std::min(0.6 * m_width, m_width - width), 0.1 * Config::FINGER_SIZE());
}

void TabsItemBottom::select(bool selected)
{
    m_icon->setVisible(selected);
    m_notSelectedIcon->setVisible(!selected);
}

void TabsItemBottom::notificate(bool shown) { m_attention->setVisible(shown); }

void TabsItemBottom::displayNewItemsNum(int count)
{
    // Set before drawCount(), which measures it.
    m_countText->setText(QString::number(count));
    m_count->setVisible(count > 0);
    drawCount();
}

// The mark goes even when the finger is then let go outside.
void TabsItemBottom::pressed() { notificate(false); }

void TabsItemBottom::released(bool inside)
{
    if (inside)
        tapCallback(id());
}
