/*
 * Encodes the picture as a JPEG url, sends it as the channel's avatar and succeeds with the text
 * of the reply.
 */
#include "data/screenAction/customActions/UploadChannelAvatarAction.h"

#include "sys/channelsManager/ChannelsManager.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/php/PHP.h"
#include "utils/Convert.h"

void UploadChannelAvatarAction::execute()
{
    const auto image = picture();
    if (!image)
        return fail();
    const QString url = jpegUrl(*image);
    image->dispose();
    PHP::irc_setAvatar(answerTo<&UploadChannelAvatarAction::onReply>(this), m_channelUID, url);
}

void UploadChannelAvatarAction::onReply(const PHPRespond& respond)
{
    if (!accept(respond))
        return;
    const QString avatar = Convert::toText(respond.data);
    const auto channel = ChannelsManager::getChannel(m_channelUID);
    // The signal needs both a channel found here and a non-empty reply; the action succeeds in
    // either case.
    if (channel && !avatar.isEmpty())
        ChannelsManager::S_CHANNEL_UPDATED.invoke(channel);
    succeedWith(avatar);
}
