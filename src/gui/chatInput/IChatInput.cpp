/*
 * Makes the composer that suits the platform.
 */
#include "gui/chatInput/IChatInput.h"

#include "Config.h"
#include "gui/chatInput/ChatInputAndroid.h"
#include "gui/chatInput/ChatInputIOS.h"
#include "langs/Lang.h"

std::shared_ptr<IChatInput> IChatInput::ofThisPhone(const QString& placeholder, const QString& snapshotType)
{
    // Only a null placeholder is replaced by the default text; an empty one is passed on.
    if (Config::PLATFORM_APPLE())
        return make<ChatInputIOS>(placeholder.isNull() ? Lang::typeMessage : placeholder, snapshotType);
    return make<ChatInputAndroid>();
}
