#include "screens/payments/settings/PaymentsSettingsOneClickScreen.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/components/Preloader.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/groupList/GroupListComponent.h"
#include "langs/Lang.h"
#include "screens/payments/settings/LimitWithoutSetting.h"
#include "screens/payments/showOneClickTerms.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/offerPayAccount.h"
#include "sys/payments/payCallID.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr const char* oneClickRow = "oneClickPayments";
constexpr double retryHideTime = 0.2;
}

void PaymentsSettingsOneClickScreen::createView()
{
    PaymentsBaseScreen::createView();
    m_readiness = make<PayReadiness>(bind<&PaymentsSettingsOneClickScreen::onReadiness>(this));
    m_spinner = make<Preloader>();
    _view->addChild(m_spinner);
    m_retry = make<IconButton>(IconId::PaymentsRefreshIcon, Config::FINGER_SIZE(), AppTheme::RED_MEDIUM);
    m_retry->tapCallback = bind<&PaymentsSettingsOneClickScreen::load>(this);
    m_retry->hide();
    _view->addChild(m_retry);
}

QString PaymentsSettingsOneClickScreen::title() const { return Lang::oneClickPayments; }

void PaymentsSettingsOneClickScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PaymentsBaseScreen::initScreen(data);
    hear<PayManager::S_ACCOUNT_SETTINGS_POST>(bind<&PaymentsSettingsOneClickScreen::followSetting>(this));
    hear<PayManager::S_GIVEN_UP>(bind<&PaymentsSettingsOneClickScreen::followSetting>(this));
    hear<PayManager::S_ACCOUNT>(bind<&PaymentsSettingsOneClickScreen::followSetting>(this));
    if (PayReadiness::isReady())
        buildParts();
    else
        load();
}

// --- Without an account ---

void PaymentsSettingsOneClickScreen::load() { m_readiness->begin(); }

void PaymentsSettingsOneClickScreen::onReadiness(PayReadiness::State state)
{
    using enum PayReadiness::State;
    if (state == Loading) {
        m_spinner->show();
        m_retry->hide(retryHideTime);
        m_retry->deactivate();
        return;
    }
    m_spinner->hide();
    if (state == Ready) {
        buildParts();
        return;
    }
    if (m_switch)
        return;
    m_retry->show();
    if (_isActivated)
        m_retry->activate();
    if (state == NoAccount)
        offerPayAccount();
}

// --- The switch ---

void PaymentsSettingsOneClickScreen::buildParts()
{
    if (!m_switch) {
        m_switch = make<GroupListComponent>();
        m_switch->add({},
            {make<ItemGroupList>(ItemGroupList::Content {
                .label = Lang::oneClickPayments,
                .id = QString::fromLatin1(oneClickRow),
                .callback = bind<&PaymentsSettingsOneClickScreen::onSwitch>(this),
                .type = QString::fromLatin1(ItemGroupList::TYPE_SWITCH),
            })});
        m_panel->addObject(m_switch);
        m_limits = make<LimitWithoutSetting>();
    }
    followSetting();
    drawView();
}

void PaymentsSettingsOneClickScreen::followSetting()
{
    const auto& account = PayManager::accountInfo();
    if (m_switch && account && !_isDisposed)
        show(account->setting && account->setting->PWP_ENABLED());
}

void PaymentsSettingsOneClickScreen::show(bool enabled)
{
    m_switch->changeState(ItemGroupList::TYPE_SWITCH, oneClickRow, enabled);
    const bool wasShown = m_limits->isShown();
    if (enabled)
        m_limits->show();
    else
        m_limits->hide();
    if (enabled == wasShown)
        return;
    if (enabled)
        m_panel->addObject(m_limits);
    else
        m_panel->removeObject(m_limits);
    if (_isActivated)
        m_limits->activate();
    m_panel->updateObjects();
}

void PaymentsSettingsOneClickScreen::onSwitch(const VOItemGL& row)
{
    if (!row.switchSelected) {
        show(false);
        send(false);
        return;
    }
    showOneClickTerms(answerTo<&PaymentsSettingsOneClickScreen::onTerms>(this));
}

void PaymentsSettingsOneClickScreen::onTerms(int button)
{
    if (_isDisposed)
        return;
    const bool agrees = button == 1;
    show(agrees);
    send(agrees);
}

void PaymentsSettingsOneClickScreen::send(bool enabled)
{
    PayManager::callPostAccountSettings(payCallID(), enabled ? 1 : 0);
}

// --- Looks ---

void PaymentsSettingsOneClickScreen::drawView()
{
    if (_isDisposing)
        return;
    if (m_switch) {
        m_switch->setWidthAndHeight(_width);
        m_switch->setY(Config::MARGIN());
        m_limits->draw(_width);
        m_limits->setY(m_switch->y() + m_switch->height() + Config::MARGIN());
    }
    m_spinner->setPosition(_width / 2, _height / 2);
    m_retry->setPosition(int((_width - m_retry->width()) / 2), int((_height - m_retry->height()) / 2));
    PaymentsBaseScreen::drawView();
}

// --- Life ---

void PaymentsSettingsOneClickScreen::activateScreen()
{
    if (_isDisposed)
        return;
    PaymentsBaseScreen::activateScreen();
    followSetting();
    if (m_limits)
        m_limits->activate();
    if (m_retry->getIsShown())
        m_retry->activate();
}

void PaymentsSettingsOneClickScreen::deactivateScreen()
{
    if (_isDisposed)
        return;
    PaymentsBaseScreen::deactivateScreen();
    if (m_limits)
        m_limits->deactivate();
    m_retry->deactivate();
}

void PaymentsSettingsOneClickScreen::dispose()
{
    if (_isDisposing)
        return;
    PaymentsBaseScreen::dispose();
    m_readiness->stop();
    if (m_switch) {
        m_switch->dispose();
        m_limits->dispose();
    }
    m_spinner->dispose();
    m_retry->dispose();
}
