/*
 * Shows a sticker from the local store, bare or inside the frame of a forwarded message. The row's
 * height follows from the width alone, so drawing has to fit whatever it shows into that height.
 * One picture node serves all messages that pass through, and each draw sets its bitmap,
 * visibility and place anew.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererSticker.h"

#include "Config.h"
#include "platform/Picture.h"
#include "sys/stickerManager/StickerManager.h"
#include "type/ChatMessageType.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"

namespace {
constexpr int unknownVersion = -1;

int stickerSide(int maxWidth) { return std::min(maxWidth, 3 * Config::FINGER_SIZE()); }

std::shared_ptr<ImageBitmapData> pictureIn(const ChatMessageVO& message, int side)
{
    const auto& payload = message.systemMessageVO();
    if (!payload || payload->stikerVersion() == unknownVersion)
        return nullptr;
    return StickerManager::getLocalStickerVector(payload->stikerId(), side, side);
}
}

void ChatMessageRendererSticker::construct()
{
    ChatMessageRendererBase::construct();
    m_picture = make<Picture>();
    addChild(m_picture);
}

int ChatMessageRendererSticker::getHeight(const Message&, int maxWidth, ListItem&)
{
    return stickerSide(maxWidth) + vTextMargin();
}

void ChatMessageRendererSticker::draw(const Message& message, int maxWidth, ListItem* item)
{
    const auto forwarded
        = message->typeEnum() == ChatMessageType::FORWARDED ? message->systemMessageVO()->forwardVO() : nullptr;
    // The frame's line below it takes its height from the picture: the row has no more room.
    using Frame = ChatMessageRendererForwardView;
    // The picture gives up what the frame needs. With a side of 120, a text margin of 8, a
    // vertical margin of 5 and a comment of 20, the line is 23 and the side 97; 97 + 8 + 20 is
    // 125, just what getHeight gave.
    const int line = forwarded ? Frame::textMargin() - vTextMargin() + Frame::textCommentHeight() : 0;
    const int side = stickerSide(maxWidth) - line;
    const auto picture = pictureIn(forwarded ? *forwarded : *message, side);
    m_picture->setVisible(bool(picture));
    m_picture->setBitmap(picture);
    m_width = m_height = picture ? side : 0;
    // An earlier message may have left its frame here, so it is taken away. Without a picture the
    // size stays 0.
    if (!forwarded || !picture) {
        removeForwardView();
        m_picture->setPosition(0, 0);
        return;
    }
    auto& frame = forwardView();
    const Rgb colour = colourOnBackground(item).value_or(AppTheme::WHITE);
    frame.coverDisplayObject({side, side}, *message, maxWidth, {colour, colour}, !message->isOwn());
    showForwardView({});
    const QPointF place = frame.contentPlace();
    m_picture->setPosition(place.x(), place.y());
    m_width = int(frame.width());
    m_height = int(frame.height());
}
