#include "gui/tabs/TabsItemBottom.h"

#include "Config.h"
#include "platform/Picture.h"
#include "platform/TextField.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"
#include "utils/Convert.h"

namespace {
double fingers(double part) { return Config::FINGER_SIZE() * part; }
double fontSize() { return std::max(9.0, fingers(0.22)); }

// Above the home indicator there is room to come down.
int iconShift() { return Config::APPLE_BOTTOM_OFFSET() > 0 ? int(fingers(0.17)) : 0; }

std::shared_ptr<Picture> picture(IconId icon, int size)
{
    return make<Picture>(icon == IconId::None ? nullptr : makeIcon(icon, size, size));
}

std::shared_ptr<TextField> label(const TextFormat& format)
{
    const auto field = make<TextField>();
    field->setFormat(format);
    field->setAutoSize(AutoSize::Left);
    return field;
}
}

TabsItemBottom::TabsItemBottom(TabsItemBottomLook look)
    : m_look(std::move(look))
{
}

void TabsItemBottom::construct()
{
    Pressable::construct();
    usePreventOnDown = false;
    m_name = label({.size = fontSize(), .colour = m_look.textColour});
    m_name->setText(m_look.name);
    m_icon = picture(m_look.icon, m_look.iconSize);
    m_notSelectedIcon = picture(m_look.notSelectedIcon, m_look.iconSize);
    m_attention = picture(IconId::AttentionIcon, Config::FINGER_SIZE_DOT_35());
    m_count = make<Sprite>();
    m_countText = label({.size = fingers(0.22), .colour = AppTheme::WHITE, .bold = true});
    m_countText->setX(fingers(0.05));
    m_count->addChild(m_countText);
    for (const std::shared_ptr<Node>& part :
        std::initializer_list<std::shared_ptr<Node>> {m_name, m_icon, m_notSelectedIcon, m_attention, m_count})
        addChild(part);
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
    graphics().beginFill(m_look.backgroundColour, m_look.backgroundAlpha);
    graphics().drawRect(0, 0, m_width, m_height);
    graphics().endFill();
    m_name->setPosition((m_width - m_name->width()) / 2, Convert::roundHalfUp((m_height - m_name->height()) / 2));
    for (const auto& icon : {m_icon, m_notSelectedIcon})
        icon->setPosition(int((m_width - icon->width()) / 2), int((m_height - icon->height()) / 2) + iconShift());
    m_attention->setPosition(m_icon->x() + 0.8 * m_icon->width(), Config::MARGIN());
    drawCount();
}

void TabsItemBottom::drawCount()
{
    Graphics& badge = m_count->graphics();
    const double width = m_countText->width() + fingers(0.1);
    badge.clear();
    badge.beginFill(AppTheme::GREEN_LIGHT);
    badge.drawRoundRect(0, 0, width, m_countText->height(), fingers(0.2));
    badge.endFill();
    // A large number stays within its tab, the last one's on the screen.
    m_count->setPosition(std::min(0.6 * m_width, m_width - width), fingers(0.1));
}

void TabsItemBottom::select(bool selected)
{
    m_icon->setVisible(selected);
    m_notSelectedIcon->setVisible(!selected);
}

void TabsItemBottom::notificate(bool shown) { m_attention->setVisible(shown); }

void TabsItemBottom::displayNewItemsNum(int count)
{
    m_countText->setText(QString::number(count));
    m_count->setVisible(count > 0);
    drawCount();
}

void TabsItemBottom::pressed() { notificate(false); }

void TabsItemBottom::released(bool inside)
{
    if (inside)
        tapCallback(id());
}
