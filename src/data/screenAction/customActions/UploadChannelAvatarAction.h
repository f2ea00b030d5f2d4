#pragma once

#include "data/screenAction/customActions/ServerAction.h"

// Makes its data, an ImageBitmapData, the channel's avatar. Succeeds with the uid of the file.
class UploadChannelAvatarAction : public ServerAction {
public:
    explicit UploadChannelAvatarAction(const QString& channelUID)
        : m_channelUID(channelUID)
    {
    }
    void execute() override;

private:
    void onReply(const PHPRespond& respond);

    const QString m_channelUID;
};
