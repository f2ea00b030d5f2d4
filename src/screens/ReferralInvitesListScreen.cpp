/*
 * Shows the invites of the user's promo data as a list below a top bar, and opens the profile of
 * whoever is tapped. createView makes both parts, drawView sizes them and fills the list, and taps
 * are heard only between activateScreen and deactivateScreen.
 */
#include "screens/ReferralInvitesListScreen.h"

#include "gui/list/List.h"
#include "gui/list/renderers/ListReferralInviteRenderer.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "sys/promocodes/ReferralProgram.h"
#include "sys/theme/AppTheme.h"
#include "sys/usersManager/showProfile.h"

void ReferralInvitesListScreen::createView()
{
    BaseScreen::createView();
    m_list = make<List>("ReferralInvitesScreen.list");
    m_list->setContextAvaliable(true);
    m_list->setBackground(true);
    m_list->setBackgroundColor(AppTheme::WHITE);
    m_topBar = make<TopBarScreen>();
    _view->addChild(m_list->view());
    _view->addChild(m_topBar);
}

void ReferralInvitesListScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.title = QStringLiteral("Referral invites screen");
    // The bar comes from createView, which must therefore have run by this point.
    m_topBar->setData(Lang::invites);
}

void ReferralInvitesListScreen::drawView()
{
    m_topBar->drawView(_width);
    const int top = TopBarScreen::trueHeight();
    m_list->view()->setY(top);
    m_list->setWidthAndHeight(_width, _height - top);
    // A redraw, say after a new size, leaves a filled list as it is; while the list is empty, each
    // draw reads the invites again.
    if (m_list->data().empty())
        m_list->setData(ReferralProgram::myPromoData().invites, rendererOf<ListReferralInviteRenderer>, {"avatarURL"});
}

void ReferralInvitesListScreen::onItemTap(const std::shared_ptr<Object>& record)
{
    const auto invite = std::dynamic_pointer_cast<ReferralProgramInviteData>(record);
    // A record of another type makes the cast null, and an invite may have no user: both taps are
    // ignored.
    if (!invite || !invite->user())
        return;
    showProfile(invite->user());
}

void ReferralInvitesListScreen::activateScreen()
{
    BaseScreen::activateScreen();
    m_topBar->activate();
    m_list->activate();
    m_list->S_ITEM_TAP.add(bind<&ReferralInvitesListScreen::onItemTap>(this));
}

void ReferralInvitesListScreen::deactivateScreen()
{
    BaseScreen::deactivateScreen();
    m_topBar->deactivate();
    m_list->deactivate();
    // Removal works by an equal binding, so it must name the same method and object as the add in
    // activateScreen.
    m_list->S_ITEM_TAP.remove(bind<&ReferralInvitesListScreen::onItemTap>(this));
}

void ReferralInvitesListScreen::dispose()
{
    if (_isDisposing)
        return;
    BaseScreen::dispose();
    m_list->dispose();
    m_topBar->dispose();
}
