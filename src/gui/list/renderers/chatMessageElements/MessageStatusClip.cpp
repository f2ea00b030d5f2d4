/*
 * Shows the icon that belongs to a message's delivery status, or none for a status it does not
 * know.
 */
#include "gui/list/renderers/chatMessageElements/MessageStatusClip.h"

#include "Config.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "vo/ChatMessageVO.h"

namespace {
IconId pictureOf(const QString& status)
{
    if (status == ChatMessageVO::STATUS_SENDING)
        return IconId::MessageStatusSindionIcon;
    if (status == ChatMessageVO::STATUS_SENT)
        return IconId::MessageStatusSentIcon;
    return status == ChatMessageVO::STATUS_READ ? IconId::MessageStatusReadIcon : IconId::None;
}
}

int MessageStatusClip::side() { return int(0.25 * Config::FINGER_SIZE()); }

void MessageStatusClip::setStatus(const QString& status)
{
    // The icon is made only when the status changes, so setting the same one on each drawing of a
    // row costs one comparison.
    if (status == m_status)
        return;
    m_status = status;
    const IconId picture = pictureOf(status);
    setBitmap(picture == IconId::None ? nullptr : makeIcon(picture, side(), side()));
}
