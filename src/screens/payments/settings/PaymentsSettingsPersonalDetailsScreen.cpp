#include "screens/payments/settings/PaymentsSettingsPersonalDetailsScreen.h"

#include "Config.h"
#include "gui/components/ScrollPanel.h"
#include "langs/Lang.h"
#include "screens/payments/settings/FieldInfoComponent.h"
#include "sys/payments/PayManager.h"

namespace {
QString addressOf(const AccountInfoVO& account)
{
    QStringList parts {account.ADDRESS, account.ZIP, account.CITY, account.COUNTRY};
    parts.removeAll(QString());
    return parts.join(", ");
}
}

void PaymentsSettingsPersonalDetailsScreen::createView()
{
    PaymentsBaseScreen::createView();
    const auto& account = PayManager::accountInfo();
    if (!account)
        return;
    m_fields = {
        make<FieldInfoComponent>(Lang::customerNumber, QString::number(account->CUSTOMER_NUMBER)),
        make<FieldInfoComponent>(Lang::textName, account->FIRST_NAME + ' ' + account->LAST_NAME),
        make<FieldInfoComponent>(Lang::email, account->EMAIL),
        make<FieldInfoComponent>(Lang::textPhone, account->PHONE),
        make<FieldInfoComponent>(Lang::textAddress, addressOf(*account)),
    };
    for (const auto& field : m_fields)
        m_panel->addObject(field);
}

QString PaymentsSettingsPersonalDetailsScreen::title() const { return Lang::personalDetails; }

void PaymentsSettingsPersonalDetailsScreen::drawView()
{
    if (_isDisposing)
        return;
    double y = Config::MARGIN();
    for (const auto& field : m_fields) {
        field->draw(_width);
        field->setY(int(y));
        y = field->y() + field->height() + Config::DOUBLE_MARGIN();
    }
    PaymentsBaseScreen::drawView();
}

void PaymentsSettingsPersonalDetailsScreen::dispose()
{
    if (_isDisposing)
        return;
    PaymentsBaseScreen::dispose();
    for (const auto& field : m_fields)
        field->dispose();
}
