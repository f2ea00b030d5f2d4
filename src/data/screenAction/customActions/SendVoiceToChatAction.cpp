/*
 * Wraps the id and duration of a stored record in a system message of the voice type, sends it to
 * the given chat and disposes itself.
 */
#include "data/screenAction/customActions/SendVoiceToChatAction.h"

#include "data/RemoteSoundFileData.h"
#include "sys/applicationError/ApplicationError.h"
#include "sys/chatManager/ChatManager.h"
#include "vo/ChatSystemMsgVO.h"

void SendVoiceToChatAction::execute()
{
    const auto file = std::dynamic_pointer_cast<RemoteSoundFileData>(data);
    // Wrong data throws instead of using the fail signal, so it does not pass as an ordinary
    // failure.
    if (!file)
        throw ApplicationError(ApplicationError::SEND_VOICE_ACTION_WRONG_DATA);
    const QJsonObject voice {{"title", "voice"}, {"type", ChatSystemMsgVO::TYPE_VOICE}, {"method", "voiceSent"},
        {"additionalData", QJsonObject {{"uid", file->id}, {"duration", file->duration}}}};
    ChatManager::sendMessage(ChatSystemMsgVO::write(voice), {.chatUID = TextValue::of(additionalData), .mid = mid});
    dispose();
}
