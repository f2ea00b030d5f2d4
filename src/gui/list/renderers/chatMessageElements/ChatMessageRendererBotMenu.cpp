/*
 * Shows the words of a menu through a text renderer of its own and stacks the buttons below as
 * parts of the card. Both passes take the height of the words from measure() and then count the
 * buttons, so that they agree on the height. Every button brings a zone that carries its action
 * and caption to whoever handles the tap.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererBotMenu.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "platform/TextField.h"
#include "sys/theme/AppTheme.h"
#include "type/ChatMessageType.h"
#include "type/HitZoneType.h"
#include "utils/Convert.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"

#include <QJsonArray>

namespace {
constexpr Rgb separatorColour = 0xE2EFF8;
constexpr int separatorHeight = 2;

double corner() { return std::ceil(0.2 * Config::FINGER_SIZE()); }
}

void ChatMessageRendererBotMenu::construct()
{
    // The card must be constructed first: it makes the sprite that takes the buttons, and the
    // bubble then lies above it.
    ChatMessageRendererCard::construct();
    m_bubble = make<ChatMessageRendererText>();
    addChild(m_bubble);
}

QSize ChatMessageRendererBotMenu::layOut(const Message& message, int maxWidth, ListItem* item)
{
    if (paints())
        m_bubble->draw(message, maxWidth, item);
    m_bubbleHeight = m_bubble->measure(message, maxWidth);

    // A forwarded menu has nobody to answer it: its words alone are shown.
    const bool isForwarded = message->typeEnum() == ChatMessageType::FORWARDED;
    const auto& payload = message->systemMessageVO();
    // Without a payload, when forwarded, or when "items" is no array, the list is empty and the
    // row ends with the bubble.
    const QJsonArray items = payload && !isForwarded ? payload->botMenu()["items"].toArray() : QJsonArray();
    // The words of one's own menu stand at the right, and their buttons end with them.
    const int left = message->isOwn() ? m_bubble->getWidth() - maxWidth : 0;
    int y = m_bubbleHeight + (items.isEmpty() ? 0 : vTextMargin());
    // The height is checked before a button is added, so the last one taken may still end beyond
    // `tallest`.
    for (int i = 0; i < items.size() && y < tallest; ++i) {
        const bool isLast = i == items.size() - 1;
        y += addButton(items[i], {left, y}, maxWidth, {.top = i == 0, .bottom = isLast});
    }
    return {maxWidth, y};
}

int ChatMessageRendererBotMenu::addButton(const QJsonValue& item, QPoint at, int width, Corners rounded)
{
    const QString caption = Convert::toText(item["text"]);
    const auto text = makeLine({.text = caption,
        .size = 0.28,
        .colour = AppTheme::RED_MEDIUM,
        .wrapWidth = width - 2 * vTextMargin(),
        .align = Align::Center});
    // The height follows the wrapped caption: a text of 30 with margins of 10 makes a button of
    // 50.
    const QRect box(at, QSize(width, int(std::ceil(text->height())) + 2 * vTextMargin()));
    const double top = rounded.top ? corner() : 0;
    const double bottom = rounded.bottom ? corner() : 0;
    const auto face = make<Sprite>();
    UI::drawRoundRect(face->graphics(),
        {.color = AppTheme::WHITE,
            .width = double(box.width()),
            .height = double(box.height()),
            .topLeft = top,
            .topRight = top,
            .bottomLeft = bottom,
            .bottomRight = bottom});
    // Buttons touch each other, so all but the first draw a line along their upper edge.
    if (!rounded.top)
        face->graphics().fillRect(0, 0, box.width(), separatorHeight, separatorColour);
    // The face goes in before the caption, which it would otherwise cover.
    add(face, box.topLeft());
    add(text, box.topLeft() + QPoint(vTextMargin(), vTextMargin()));
    // Face and zone share one box, so the area that can be tapped is the one that is seen.
    HitZoneData button = zone(HitZoneType::BOT_MENU_ACTION, box);
    button.action = Convert::toText(item["action"]);
    button.text = caption;
    addZone(button);
    return box.height();
}
