/*
 * Asks for one icon per sticker group and opens the tabs once every request has been answered; a
 * preloader stands in until then. The requests go out some frames after initScreen, each answer
 * lands in onIcon, and the last one leads to setTabs. Icons without a preloader therefore mean
 * that the tabs exist.
 */
#include "screens/keyboardScreens/StickersScreen.h"

#include "gui/components/Preloader.h"
#include "platform/Delayed.h"
#include "screens/keyboardScreens/InnerStickerScreen.h"
#include "sys/stickerManager/StickerManager.h"
#include "type/Screens.h"

#include <algorithm>

namespace {
constexpr int framesBeforeIcons = 30; // the panel slides in first
}

StickersScreen::StickersScreen()
    : CellsPanel("Stickers", Screens::InnerStickerScreen1, Screens::InnerStickerScreen2)
{
}

void StickersScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    CellsPanel::initScreen(data);
    // initScreen can run again on a panel that was kept. The preloader marks the wait before the
    // icons are asked for, m_icons the time after, so they are requested once.
    if (m_preloader || !m_icons.empty())
        return;
    m_preloader = make<Preloader>();
    _view->addChild(m_preloader);
    m_preloader->show();
    Delayed::frames(framesBeforeIcons, bind<&StickersScreen::askForIcons>(this));
}

void StickersScreen::drawView()
{
    CellsPanel::drawView();
    if (m_preloader)
        m_preloader->setPosition(_width / 2, _height / 2);
}

void StickersScreen::askForIcons()
{
    m_icons.resize(StickerManager::getAllStickers().size());
    // The key ties a later answer to its group and is needed again to cancel the request.
    for (std::size_t i = 0; i < m_icons.size(); ++i)
        m_icons[i].key = StickerManager::getGroupIcon(int(i), bind<&StickersScreen::onIcon>(this));
}

void StickersScreen::onIcon(const QString& key, ImageUse& picture)
{
    const auto icon = std::ranges::find(m_icons, key, &Icon::key);
    if (icon == m_icons.end() || _isDisposed)
        return;
    icon->picture = std::move(picture);
    icon->hasCome = true; // without a picture, when that is late
    // The tabs are already there, so this picture comes late; the + 1 skips the recent tab.
    if (!m_preloader)
        setTabPicture(int(icon - m_icons.begin()) + 1, icon->picture.bitmap());
    else if (std::ranges::all_of(m_icons, &Icon::hasCome))
        onAllIcons();
}

void StickersScreen::onAllIcons()
{
    // With the pointer null, onIcon puts pictures straight into the strip from here on.
    std::exchange(m_preloader, nullptr)->hide(true);
    std::vector<NewTabs::Tab> tabs;
    for (const Icon& icon : m_icons)
        tabs.push_back({.picture = icon.picture.bitmap()});
    setTabs(tabs);
}

bool StickersScreen::hasRecent() const { return !StickerManager::recentStickers().empty(); }

std::shared_ptr<ScreenData> StickersScreen::pageOf(int tab) const
{
    if (tab == 0)
        return make<StickersData>(&StickerManager::recentStickers);
    return make<StickersData>([tab]() -> auto& {
        return StickerManager::getAllStickers()[std::size_t(tab - 1)].stickers;
    });
}

void StickersScreen::dispose()
{
    if (_isDisposed)
        return;
    CellsPanel::dispose();
    if (m_preloader)
        m_preloader->dispose();
    // Comes after the base class has disposed of the strip, whose tabs show these pictures.
    for (const Icon& icon : std::exchange(m_icons, {}))
        ImageManager::cancelLoad(icon.key, bind<&StickersScreen::onIcon>(this));
    StickerManager::saveRecentToStore();
}
