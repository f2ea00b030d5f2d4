/*
 * Turns a tapped sticker into a system message and hands it to the signal of StickersScreen,
 * unless wasDown is set on the sticker. When the waiting time ends the page refreshes its list, at
 * once if it is active and otherwise on its next activation.
 */
#include "screens/keyboardScreens/InnerStickerScreen.h"

#include "Config.h"
#include "gui/list/renderers/ListItemStickers.h"
#include "langs/Lang.h"
#include "screens/keyboardScreens/StickersScreen.h"
#include "sys/stickerManager/StickerManager.h"
#include "vo/ChatSystemMsgVO.h"

namespace {
QString messageOf(const Sticker& sticker)
{
    // A sticker with id 12 and version 3 has "12,3" as its additional data.
    return ChatSystemMsgVO::write({
        {"type", ChatSystemMsgVO::TYPE_STICKER},
        {"method", "stickerSent"},
        {"title", QString(Lang::stikerSent)},
        {"additionalData", QStringLiteral("%1,%2").arg(sticker.id).arg(sticker.version)},
    });
}
}

InnerStickerScreen::InnerStickerScreen()
    : CellsPage("Stickers", rendererOf<ListItemStickers>)
{
}

void InnerStickerScreen::createView()
{
    CellsPage::createView();
    hear<StickerManager::S_WAITING_TIMER_ENDS>(bind<&InnerStickerScreen::onWaitingEnds>(this));
}

int InnerStickerScreen::cellSide() const { return Config::fingers(1.8); }

void InnerStickerScreen::onCell(const std::shared_ptr<Sticker>& sticker)
{
    if (sticker->wasDown)
        return;
    StickerManager::addWaitingSticker(sticker);
    StickersScreen::S_STICKER_PRESSED.invoke(messageOf(*sticker));
    StickerManager::addRecent(sticker);
}

void InnerStickerScreen::onWaitingEnds()
{
    m_isOutdated = !_isActivated;
    if (_isActivated)
        list()->refresh();
}

void InnerStickerScreen::activateScreen()
{
    CellsPage::activateScreen();
    // The flag is cleared only once the page is active; if activation fails, the refresh stays
    // due.
    if (_isActivated && std::exchange(m_isOutdated, false))
        list()->refresh();
}
