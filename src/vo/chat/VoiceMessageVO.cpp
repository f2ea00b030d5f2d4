/*
 * Reads a voice record from JSON and can empty it again.
 */
#include "vo/chat/VoiceMessageVO.h"

#include "utils/Convert.h"

VoiceMessageVO::VoiceMessageVO(const QJsonObject& data)
    : uid(Convert::toText(data["uid"]))
    , duration(Convert::toInt32(data["duration"]))
{
    // Only a missing key keeps the default codec; one that is present replaces it.
    if (data.contains("codec"))
        codec = Convert::toText(data["codec"]);
}

void VoiceMessageVO::dispose()
{
    uid = codec = speakerMode = QString();
    duration = currentTime = 0;
}
