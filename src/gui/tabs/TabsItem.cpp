/*
 * Draws a tab as a filled rectangle with its name, sized by rebuild(), and with an icon over the
 * middle where the data has one.
 */
#include "gui/tabs/TabsItem.h"

#include "Config.h"
#include "platform/Picture.h"
#include "platform/TextField.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "utils/Convert.h"

TabsItem::TabsItem(TabsItemVO data, const Look& look)
    : m_data(std::move(data))
    , m_look(look)
{
}

void TabsItem::construct()
{
    m_text = make<TextField>();
    m_text->setFormat({.size = std::max(9.0, Config::FINGER_SIZE() * 0.22), .colour = m_look.textColour});
    m_text->setAutoSize(AutoSize::Left);
    m_text->setText(m_data.name);
    m_icon = make<Picture>();
    addChild(m_text);
    addChild(m_icon);
    setChildrenTakePointer(false);
}

int TabsItem::margin() { return Config::FINGER_SIZE_DOT_5(); }

double TabsItem::sides() const { return 2 * margin(); }

void TabsItem::rebuild(int height)
{
    // A name 50 wide with margins of 20 gives 50 + 4 + 40 = 94; without a name, 0.6 of a finger
    // stands in for the text.
    const double content = m_data.name.isEmpty() ? Config::FINGER_SIZE() * 0.6 : m_text->textWidth() + 4;
    m_width = int(content + sides());
    m_height = std::max(1, height);
    graphics().clear();
    graphics().fillRect(0, 0, m_width, m_height, m_look.backgroundColour, m_look.backgroundAlpha);
    m_text->setPosition(int(sides() / 2), Convert::roundHalfUp((m_height - m_text->height()) / 2));
    if (m_data.icon == IconId::None)
        return;
    // The icon follows the height, so each rebuild makes it anew.
    const int size = int(0.6 * m_height);
    m_icon->setBitmap(makeIcon(m_data.icon, size, size));
    m_icon->setPosition(int((m_width - m_icon->width()) / 2), int((m_height - m_icon->height()) / 2));
}

// The share replaces one of the two margins: 20 and a share of 30 give 50, and rebuild() puts the
// text at 25.
double TabsItemNew::sides() const { return margin() + m_shiftMargin; }
