/*
 * Shows the icon for a file's name and the name beside it, in a bubble of fixed height. As the
 * name is cut to the lines that fit, it never changes the height.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererFile.h"

#include "Config.h"
#include "platform/TextField.h"
#include "sys/localFiles/LocalFilesManager.h"
#include "type/HitZoneType.h"
#include "utils/isolated.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"

namespace {
constexpr int nameLines = 3; // more do not fit

int inset() { return Config::fingers(0.2); }
int bubbleHeight() { return Config::FINGER_SIZE() + 2 * inset(); }
}

QSize ChatMessageRendererFile::layOut(const Message& message, int maxWidth, ListItem*)
{
    // Measuring needs no text: the height is the same in both passes, and only painting narrows
    // the width to the name.
    if (!paints())
        return {maxWidth, bubbleHeight()};
    updateBubbleColors(*message);
    const QString name = message->systemMessageVO() ? message->systemMessageVO()->title() : QString();
    const int icon = Config::FINGER_SIZE();
    addIcon({LocalFilesManager::getFileIconClassByName(name), icon}, QPointF(inset(), inset()));
    // Three insets are taken off, at the left, between icon and name, and at the right: 400 - 60 -
    // 3 * 12 leaves 304.
    const auto text = makeLine(
        {.text = isolated(name), .size = 0.3, .colour = colorText(), .wrapWidth = maxWidth - icon - 3 * inset()});
    keepLines(*text, nameLines, true);
    add(text, QPointF(icon + 2 * inset(), inset()));

    const QSize size(3 * inset() + icon + int(std::ceil(text->textWidth())) + 4, bubbleHeight());
    drawBubble(size.width(), size.height());
    addZone(zone(HitZoneType::BALLOON, QRectF({}, size)));
    return size;
}
