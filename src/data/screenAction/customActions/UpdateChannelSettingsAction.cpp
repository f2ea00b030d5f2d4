/*
 * Sends one setting of a channel to the server and, once the reply is accepted, succeeds with the
 * data it sent.
 */
#include "data/screenAction/customActions/UpdateChannelSettingsAction.h"

#include "sys/php/PHP.h"

void UpdateChannelSettingsAction::execute()
{
    PHP::irc_updateSetting(
        answerTo<&UpdateChannelSettingsAction::onReply>(this), m_channelUID, m_setting, TextValue::of(data));
}

void UpdateChannelSettingsAction::onReply(const PHPRespond& respond)
{
    if (accept(respond))
        succeed(data);
}
