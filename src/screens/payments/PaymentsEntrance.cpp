#include "screens/payments/PaymentsEntrance.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/button/renderMainButton.h"
#include "gui/components/Preloader.h"
#include "gui/lightbox/UIFactory.h"
#include "langs/Lang.h"
#include "platform/Nodes.h"
#include "screens/payments/PaymentsBranding.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/ifAgreed.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayManager.h"
#include "sys/theme/AppTheme.h"

namespace {
int belowLogo() { return Config::fingers(1.5); }

void askToRegister()
{
    if (!PayManager::isInsidePaymentsScreenNow())
        return;
    DialogManager::alert({
        .title = Lang::textConfirm,
        .text = Lang::alertConfirmNavigateToPaymentRegistration,
        .buttons = {Lang::textOk, Lang::textCancel.text().toUpper()},
        .callback = ifAgreed([] { PayAPIManager::openQENLink(); }),
    });
}
}

void PaymentsEntrance::construct()
{
    Sprite::construct();
    m_bank = make<PaymentsBranding>();
    m_openAccount = make<BitmapButton>();
    m_openAccount->setStandartButtonParams();
    m_openAccount->tapCallback = &askToRegister;
    m_openAccount->setVisible(false);
    m_spinner = make<Preloader>();
    m_lost = UIFactory::createParagraph(0.35, AppTheme::GREY_DARK);
    m_lost->setVisible(false);
    for (const auto& part : Nodes {m_bank, m_openAccount, m_spinner, m_lost})
        addChild(part);
}

void PaymentsEntrance::draw(int width, int height)
{
    m_width = width;
    m_height = height;
    m_spinner->setPosition(width / 2, height / 2 + belowLogo());
    drawBank();
    drawOffer();
    placeWords();
}

// --- The bank's picture ---

void PaymentsEntrance::showBank(bool shown)
{
    m_showsBank = shown;
    drawBank();
}

void PaymentsEntrance::drawBank()
{
    if (m_showsBank && m_width > 0)
        m_bank->draw(m_width, m_height);
    else
        m_bank->clear();
}

// --- What lies over it ---

void PaymentsEntrance::setLoading(bool loading)
{
    if (loading == m_spinner->isShown())
        return;
    if (loading)
        m_spinner->show();
    else
        m_spinner->hide();
}

void PaymentsEntrance::offerAccount(bool offered)
{
    m_openAccount->setVisible(offered);
    drawOffer();
}

void PaymentsEntrance::tellLost(bool lost)
{
    m_lost->setVisible(lost);
    placeWords();
}

void PaymentsEntrance::placeWords()
{
    if (!m_lost->visible() || m_width == 0)
        return;
    m_lost->setText(Lang::noInternetConnection);
    m_lost->setWidth(m_width - 2 * Config::DOUBLE_MARGIN());
    m_lost->setPosition(Config::DOUBLE_MARGIN(), m_height / 2 + Config::FINGER_SIZE());
}

void PaymentsEntrance::drawOffer()
{
    if (!m_openAccount->visible() || m_width == 0)
        return;
    const int margin = Config::DOUBLE_MARGIN();
    m_openAccount->setBitmapData(renderMainButton(Lang::openAccount, m_width - 2 * margin), true);
    m_openAccount->setPosition(margin, m_height - Config::APPLE_BOTTOM_OFFSET() - Config::FINGER_SIZE() - margin);
}

// --- Life ---

void PaymentsEntrance::activate() { m_openAccount->activate(); }

void PaymentsEntrance::deactivate() { m_openAccount->deactivate(); }

void PaymentsEntrance::dispose()
{
    m_bank->clear();
    m_openAccount->dispose();
    m_spinner->dispose();
}
