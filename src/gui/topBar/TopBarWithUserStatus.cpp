#include "gui/topBar/TopBarWithUserStatus.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "sys/auth/Auth.h"
#include "sys/theme/AppTheme.h"
#include "sys/usersManager/UsersManager.h"

namespace {
constexpr Rgb online = 0x65BF37;
constexpr double revealTime = 0.7;
constexpr double revealDelay = 1;
constexpr int gutter = 2;

int radius() { return int(Config::TOP_BAR_HEIGHT() * 0.11); }
}

void TopBarWithUserStatus::activate(double delay)
{
    TopBarScreen::activate(delay);
    if (!isActivated() || statusUserUID.isEmpty())
        return;
    UsersManager::S_ONLINE_CHANGED.add(bind<&TopBarWithUserStatus::onOnlineChanged>(this));
    UsersManager::USER_BLOCK_CHANGED.add(bind<&TopBarWithUserStatus::onBlockChanged>(this));
    const auto status = UsersManager::isOnline(statusUserUID);
    m_isOnline = status && status->online;
    m_isBlocked = Auth::blocked().contains(statusUserUID);
    drawStatus();
}

void TopBarWithUserStatus::deactivate()
{
    TopBarScreen::deactivate();
    UsersManager::S_ONLINE_CHANGED.remove(bind<&TopBarWithUserStatus::onOnlineChanged>(this));
    UsersManager::USER_BLOCK_CHANGED.remove(bind<&TopBarWithUserStatus::onBlockChanged>(this));
}

void TopBarWithUserStatus::onOnlineChanged(const std::shared_ptr<OnlineStatus>& status)
{
    if (!status || status->uid != statusUserUID || status->online == m_isOnline)
        return;
    m_isOnline = status->online;
    drawStatus();
}

void TopBarWithUserStatus::onBlockChanged(const QString& uid, UserBlockStatusType change)
{
    const bool isBlocked = Auth::blocked().contains(statusUserUID);
    if (uid != statusUserUID || change == UserBlockStatusType::NO_CHANGE || isBlocked == m_isBlocked)
        return;
    m_isBlocked = isBlocked;
    drawStatus();
}

void TopBarWithUserStatus::drawStatus()
{
    const bool isNew = !m_status;
    if (isNew) {
        m_status = make<Sprite>();
        m_text = make<Picture>(nullptr, true);
        m_status->addChild(m_text);
    }
    QString text = m_isOnline ? Lang::textOnline : Lang::textOffline;
    if (m_isBlocked)
        text += QLatin1Char('-') + Lang::textBlocked;
    UI::disposeBMD(m_text->bitmap());
    m_text->setBitmap(UI::renderText({
        .text = text,
        .width = double(titleWidth()),
        .multiline = false,
        .align = Align::Left,
        .fontSize = Config::TOP_BAR_HEIGHT() * 0.25,
        .textColor = AppTheme::WHITE,
        .isTransparent = true,
        .customName = QStringLiteral("ChatTop.status"),
    }));
    m_text->setX(2 * radius() + Config::MARGIN());

    // The dot stands on the text's baseline.
    const double baseline = m_text->height() - UI::getTextField()->line(0).descent;
    Graphics& graphics = m_status->graphics();
    graphics.clear();
    graphics.beginFill(m_isOnline ? online : AppTheme::WHITE);
    graphics.drawCircle(radius(), baseline - radius() + 2, radius());
    graphics.endFill();
    if (isNew)
        reveal();
}

void TopBarWithUserStatus::reveal()
{
    const int space = int((Config::TOP_BAR_HEIGHT() - title()->height() - m_status->height()) * 0.33);
    const double titleY = Config::APPLE_TOP_OFFSET() + space;
    // Close together, but no "g" of the title may reach into the status.
    const double statusY = titleY + title()->height() - std::min(space, gutter);
    m_status->setPosition(title()->x() + 2, statusY);
    m_status->setAlpha(0);
    addChild(m_status);
    Tween::to(m_status, {.time = revealTime, .delay = revealDelay, .alpha = 1});
    Tween::to(title(), {.time = revealTime, .delay = revealDelay, .y = titleY});
}

void TopBarWithUserStatus::setTitleY(double y)
{
    // A new title takes the old one's place.
    if (!m_status)
        TopBarScreen::setTitleY(y);
}

void TopBarWithUserStatus::dispose()
{
    deactivate();
    TopBarScreen::dispose();
    if (!m_status)
        return;
    Tween::stop(title().get());
    Tween::stop(m_status.get());
    UI::destroy(m_text);
    UI::destroy(m_status);
}
