/*
 * Builds the list of rows under a profile in one column and answers their taps. build() drops the
 * old rows and makes new ones from the user, the block list and the rights of whoever is logged
 * in. A tap on the block row locks it and asks UsersManager for the change; USER_BLOCK_CHANGED
 * then brings the outcome back to the row. The other taps open a screen or pass the user on to
 * PaidBan or PHP. construct() makes the column that the rest relies on, so it has to run first.
 */
#include "screens/userProfile/ProfileRows.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/screenAction/customActions/OpenOrbifynProfileAction.h"
#include "gui/components/SettingsColumn.h"
#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/php/PHP.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/paidBan/PaidBan.h"
#include "type/Screens.h"
#include "vo/screen/UserStatScreenData.h"
#include "vo/users/UserVO.h"

namespace {
// Tells the administrator alone.
PHP::Reply toastOf(const char* done, const char* failed)
{
    // The lambda keeps the two bare pointers until the reply comes, so the texts must live that
    // long, as the string literals passed below do.
    return
        [=](const PHPRespond& respond) { ToastMessage::display(QString::fromLatin1(respond.error ? failed : done)); };
}
}

ProfileRows::ProfileRows(std::shared_ptr<ScrollPanel> panel, std::shared_ptr<UserVO> user)
    : m_panel(std::move(panel))
    , m_user(std::move(user))
{
}

void ProfileRows::construct()
{
    Object::construct();
    m_column = make<SettingsColumn>(m_panel, SettingsRow::Room::ForIcons, Config::MARGIN());
    // dispose() takes this handler off again, so both places must bind the same method.
    UsersManager::USER_BLOCK_CHANGED.add(bind<&ProfileRows::onBlockChanged>(this));
}

void ProfileRows::layOut(QPoint corner, int width) { m_column->layOut(corner, width); }

// In the order in which build() added the rows; empty before it has run, or when the user has no
// uid.
std::vector<std::shared_ptr<BitmapButton>> ProfileRows::buttons() const
{
    std::vector<std::shared_ptr<BitmapButton>> buttons;
    for (const auto& row : m_rows)
        buttons.push_back(row->button());
    return buttons;
}

void ProfileRows::activate()
{
    // Nothing tells of a failure but its alert, which has closed.
    m_isChangingBlock = false;
    // There is no block row until build() has run for a user with a uid.
    if (m_block)
        m_block->setIsEnabled(true);
    m_column->activate();
}

void ProfileRows::deactivate() { m_column->deactivate(); }

void ProfileRows::dispose()
{
    UsersManager::USER_BLOCK_CHANGED.remove(bind<&ProfileRows::onBlockChanged>(this));
    m_column->dispose();
}

// --- The rows ---

void ProfileRows::build()
{
    using This = ProfileRows;
    m_column->clear();
    // Emptied together with the column, or buttons() would still return those of rows that are
    // gone.
    m_rows.clear();
    if (m_user->uid().isEmpty())
        return;
    if (m_user->orbifynID() != 0)
        m_rows.push_back(m_column->addRow({
            .icon = IconId::CommunityLogo,
            .title = Lang::communityProfile,
            .hasArrow = true,
            .onTap = bind<&This::onCommunity>(this),
        }));
    m_rows.push_back(m_column->addRow({
        .icon = IconId::StatisticsIcon,
        .title = Lang::textRavlostatistic,
        .hasArrow = true,
        .onTap = bind<&This::onStatistics>(this),
    }));
    // Read anew at each build, so that the title and the next request start from the current list.
    m_isBlocked = Auth::blocked().contains(m_user->uid());
    m_block = m_column->addRow({
        .icon = IconId::BlockUserIcon,
        .title = blockTitle(),
        .onTap = bind<&This::onBlock>(this),
    });
    // A rebuild while a request is under way, say for a new language, must not unlock the row.
    m_block->setIsEnabled(!m_isChangingBlock);
    m_rows.push_back(m_block);
    if (PaidBan::isAvaliable())
        addBanRow();
    if (Config::isAdmin(Auth::uid()))
        addAdminRows();
}

// Adds one row, chosen by rank: protection comes before a ban, and a ban before the offer to jail
// him. A user who is both protected and banned thus gets the protection row.
void ProfileRows::addBanRow()
{
    using This = ProfileRows;
    SettingsRow::Content row {
        .icon = IconId::KickIcon, .title = Lang::putInJail, .onTap = bind<&This::onPaidBan>(this)};
    if (m_user->paidPanProtection())
        row = {.icon = IconId::ProtectionIcon, .title = Lang::banProtection, .onTap = bind<&This::onProtection>(this)};
    else if (m_user->banRavloVO())
        row = {.icon = IconId::KickIcon, .title = Lang::getOutOfJail, .onTap = bind<&This::onPaidUnban>(this)};
    m_rows.push_back(m_column->addRow(row));
}

void ProfileRows::addAdminRows()
{
    using This = ProfileRows;
    const auto add = [this](IconId icon, const QString& title, const Callback<>& onTap) {
        m_rows.push_back(m_column->addRow({.icon = icon, .title = title, .isRed = true, .onTap = onTap}));
    };
    add(IconId::BanIcon, Lang::textBanUser, bind<&This::onBan>(this));
    add(IconId::BanForeverIcon, Lang::textBanForeverUser, bind<&This::onBanForever>(this));
    add(IconId::NoMoneyIcon, Lang::textZeroRating, bind<&This::onZeroRating>(this));
}

// --- Taps ---

void ProfileRows::onCommunity() { make<OpenOrbifynProfileAction>(m_user->login())->execute(); }

void ProfileRows::onStatistics()
{
    const auto data = make<UserStatScreenData>();
    data->userUID = m_user->uid();
    MobileGui::setBackToMainScreen(*data);
    MobileGui::changeMainScreen(Screens::UserQuestionsStatScreen, data);
}

QString ProfileRows::blockTitle() const { return m_isBlocked ? Lang::unblockUser : Lang::blockUser; }

// The title stays as it is until onBlockChanged() has the result. The lock comes before the
// request, so that a second tap sends nothing and an answer that came during the call would still
// be able to lift it.
void ProfileRows::onBlock()
{
    m_isChangingBlock = true;
    m_block->setIsEnabled(false);
    UsersManager::changeUserBlock(
        m_user->uid(), m_isBlocked ? UserBlockStatusType::UNBLOCK : UserBlockStatusType::BLOCK);
}

void ProfileRows::onBlockChanged(const QString& uid, UserBlockStatusType status)
{
    // The signal tells of every user whose block changes, not just of the one shown here.
    if (uid != m_user->uid() || !m_block)
        return;
    m_isChangingBlock = false;
    m_isBlocked = status == UserBlockStatusType::BLOCK;
    // Changes a copy of the row's content, so that its icon and tap handler stay.
    SettingsRow::Content row = m_block->content();
    row.title = blockTitle();
    m_block->setContent(row);
    m_block->setIsEnabled(true);
}

void ProfileRows::onPaidBan() { PaidBan::paidBanUser(m_user); }

void ProfileRows::onPaidUnban() { PaidBan::paidUnbanUser(m_user); }

void ProfileRows::onProtection() { PaidBan::showProtection(m_user); }

void ProfileRows::onBan() { PHP::adminRavlo_ban(toastOf("User banned", "User not banned"), m_user->uid()); }

void ProfileRows::onBanForever()
{
    PHP::adminRavlo_banForever(toastOf("User banned forever", "User not banned"), m_user->uid());
}

void ProfileRows::onZeroRating()
{
    PHP::adminRavlo_changeRating(toastOf("Rating setted", "Rating not setted"), m_user->uid());
}
