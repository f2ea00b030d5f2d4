#include "gui/list/renderers/chatMessageElements/IMessageRenderer.h"

#include "Config.h"

int IMessageRenderer::getSmallGap(const ListItem*) const { return int(0.06 * Config::FINGER_SIZE()); }
