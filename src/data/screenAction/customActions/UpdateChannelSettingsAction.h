#pragma once

#include "data/screenAction/customActions/ServerAction.h"

// Keeps its data, a TextValue, as a setting of the channel: "cover" or "back". Succeeds with the same.
class UpdateChannelSettingsAction : public ServerAction {
public:
    UpdateChannelSettingsAction(const QString& channelUID, const QString& setting)
        : m_channelUID(channelUID)
        , m_setting(setting)
    {
    }
    void execute() override;

private:
    void onReply(const PHPRespond& respond);

    const QString m_channelUID;
    const QString m_setting;
};
