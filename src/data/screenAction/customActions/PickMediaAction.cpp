/*
 * Builds the request for the gallery or camera. A uid in the additional data wins over the current
 * chat; with neither, it stays empty.
 */
#include "data/screenAction/customActions/PickMediaAction.h"

#include "data/Value.h"
#include "sys/chatManager/ChatManager.h"
#include "vo/ChatVO.h"

PhotoGaleryManager::Pick PickMediaAction::pick(bool includeVideo) const
{
    const QString given = TextValue::of(additionalData);
    const auto open = ChatManager::getCurrentChat();
    return {.includeVideo = includeVideo, .chatUID = given.isEmpty() && open ? open->uid() : given};
}
