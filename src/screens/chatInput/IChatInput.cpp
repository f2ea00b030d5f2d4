/*
 * Picks the composer for the platform, and puts a refused text back in front of whatever the field
 * holds by then.
 */
#include "screens/chatInput/IChatInput.h"

#include "Config.h"
#include "langs/Lang.h"
#include "screens/chatInput/ChatInputAndroid.h"
#include "screens/chatInput/ChatInputIOS.h"
#include "utils/joinedLines.h"

std::shared_ptr<IChatInput> IChatInput::ofThisPhone(const QString& placeholder, const QString& snapshotType)
{
    // Only a null placeholder falls back to the usual one; an empty string stays empty.
    if (Config::PLATFORM_APPLE())
        return make<ChatInputIOS>(placeholder.isNull() ? Lang::typeMessage : placeholder, snapshotType);
    return make<ChatInputAndroid>();
}

void IChatInput::putBack(const QString& text)
{
    setValue(joinedLines(text, value()));
    takeFocus();
}
