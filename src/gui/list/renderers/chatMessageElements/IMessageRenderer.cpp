/*
 * The gap and the text colour that message elements use unless they bring their own.
 */
#include "gui/list/renderers/chatMessageElements/IMessageRenderer.h"

#include "Config.h"
#include "gui/list/List.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/theme/AppTheme.h"
#include "utils/ColorUtils.h"
#include "vo/ChatVO.h"

#include <cmath>

int IMessageRenderer::getSmallGap(const ListItem*) const { return int(0.06 * Config::FINGER_SIZE()); }

std::optional<Rgb> IMessageRenderer::colourOnBackground(const ListItem* item)
{
    const auto list = item ? item->list() : nullptr;
    const auto chat = ChatManager::getCurrentChat();
    // The list's own ground goes before the chat's setting. NaN stands for neither being known and
    // has to be caught below: compared with 0.5 it would count as dark and give white.
    const double brightness = list && list->background() ? ColorUtils::getColorBrightness(list->backgroundColor())
        : chat                                           ? chat->settings.backgroundBrightness
                                                         : std::numeric_limits<double>::quiet_NaN();
    if (std::isnan(brightness))
        return {};
    return brightness > 0.5 ? AppTheme::BLACK : AppTheme::WHITE;
}
