/*
 * Builds the record for a support chat, and tells by uid which chat a record asks for.
 */
#include "vo/screen/ChatScreenData.h"

#include "type/Screens.h"
#include "vo/ChatVO.h"

std::shared_ptr<ChatScreenData> ChatScreenData::ofSupport(int entryPoint)
{
    const auto data = make<ChatScreenData>();
    data->type = ChatScreenType::Company;
    data->pid = entryPoint;
    data->backScreen = &Screens::RootScreen;
    return data;
}

// An existing chatVO outranks chatUID, which counts while there is none.
QString ChatScreenData::targetUid() const { return chatVO ? chatVO->uid() : chatUID; }

QString ChatScreenData::describe() const { return "chat " + targetUid() + ' ' + ScreenData::describe(); }
