/*
 * Shows the user's paid bans in a list and opens the profile of the one tapped. load() asks for
 * the bans, on opening and again at each connection; onBans() keeps the answer in m_bans and has
 * the updater refill the list through fill(). New user data only refreshes the rows.
 */
#include "screens/dialogs/paidBan/PaidBanUsersListScreen.h"

#include "gui/list/ListUpdater.h"
#include "gui/list/renderers/ListBanUserRenderer.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/showProfile.h"
#include "sys/ws/WS.h"
#include "vo/screen/TitledScreenData.h"
#include "vo/users/adds/UserBanRavloVO.h"

void PaidBanUsersListScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    ListScreen::initScreen(data);
    _params.title = QStringLiteral("Paid bans screen");
    const auto titled = dataAs<TitledScreenData>();
    topBar()->setData(titled ? titled->title : Lang::myBans.text());
    hear<UsersManager::S_USERS_FULL_DATA>(bind<&PaidBanUsersListScreen::onFullData>(this));
    hear<PaidBan::S_BANS_LIST>(bind<&PaidBanUsersListScreen::onBans>(this));
    hear<WS::S_CONNECTED>(bind<&PaidBanUsersListScreen::load>(this));
    // Comes after the listeners are set, so that an answer given at once is heard.
    load();
}

void PaidBanUsersListScreen::load()
{
    PaidBan::getBans();
    // Bans already held stay on view while they are asked for again.
    setIsWaiting(!m_bans);
}

void PaidBanUsersListScreen::onBans(const std::shared_ptr<const PaidBan::Bans>& bans)
{
    // A signal without bans leaves m_bans as it is.
    if (!bans)
        return list()->refresh(); // the prices have come
    m_bans = bans;
    setIsWaiting(false);
    updater()->refill();
}

void PaidBanUsersListScreen::fill()
{
    if (m_bans)
        list()->updateData(*m_bans, rendererOf<ListBanUserRenderer>, {"avatarURL"});
}

void PaidBanUsersListScreen::onFullData() { list()->refresh(); }

void PaidBanUsersListScreen::onItemTap(const std::shared_ptr<Object>& record, int)
{
    const auto ban = std::dynamic_pointer_cast<UserBanRavloVO>(record);
    // A ban whose user is absent or has no name yet opens nothing.
    if (!ban || !ban->user() || ban->user()->getDisplayName().isEmpty())
        return;
    showProfile(ban->user());
}
