#include "data/screenAction/customActions/SendVoiceToChatAction.h"

#include "Config.h"
#include "data/RemoteSoundFileData.h"
#include "sys/applicationError/ApplicationError.h"
#include "sys/chatManager/ChatManager.h"
#include "utils/Json.h"

#include <QJsonObject>

void SendVoiceToChatAction::execute()
{
    const auto file = std::dynamic_pointer_cast<RemoteSoundFileData>(data);
    if (!file)
        throw ApplicationError(ApplicationError::SEND_VOICE_ACTION_WRONG_DATA);
    const QJsonObject voice {{"title", "voice"}, {"type", "voice"}, {"method", "voiceSent"},
        {"additionalData", QJsonObject {{"uid", file->id}, {"duration", file->duration}}}};
    ChatManager::sendMessage(Config::BOUNDS + Json::write(voice), {.chatUID = TextValue::of(additionalData)});
    dispose();
}
