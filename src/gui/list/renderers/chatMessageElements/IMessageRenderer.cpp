#include "gui/list/renderers/chatMessageElements/IMessageRenderer.h"

#include "Config.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/theme/AppTheme.h"
#include "vo/ChatVO.h"

#include <cmath>

int IMessageRenderer::getSmallGap(const ListItem*) const { return int(0.06 * Config::FINGER_SIZE()); }

std::optional<Rgb> IMessageRenderer::colourOnBackground()
{
    const auto chat = ChatManager::getCurrentChat();
    if (!chat || std::isnan(chat->settings.backgroundBrightness))
        return {};
    return chat->settings.backgroundBrightness > 0.5 ? AppTheme::BLACK : AppTheme::WHITE;
}
