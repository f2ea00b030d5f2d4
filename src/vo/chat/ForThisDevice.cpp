/*
 * Sorts a message by its id, its raw text and, once deciphered, its payload.
 */
#include "vo/chat/ForThisDevice.h"

#include "type/TextMark.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"

ForThisDevice forThisDevice(ChatMessageVO& message, const ChatVO& chat)
{
    // Written with a negation so that an id that is NaN is turned away too.
    if (!(message.id() < 0) || !message.rawObject()["text"].toString().startsWith(TextMark::LOCAL))
        return ForThisDevice::No;
    // The payload is asked for only after this.
    message.decrypt(chat.chatSecurityKey(), chat.pin());
    const auto& payload = message.systemMessageVO();
    return payload && payload->videoVO() ? ForThisDevice::Video : ForThisDevice::Notice;
}
