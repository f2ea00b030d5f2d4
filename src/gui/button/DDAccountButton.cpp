/*
 * Turns an account record into the texts of the field and picks the look by style. The base class
 * calls these overrides while it redraws, so they only read the record and the style.
 */
#include "gui/button/DDAccountButton.h"

#include "Config.h"
#include "sys/payments/PayNumbers.h"
#include "sys/theme/AppTheme.h"
#include "utils/Convert.h"

namespace {
constexpr Rgb green = 0x78C043;
}

DropDownField::Content DDAccountButton::contentOf(const QJsonObject& account) const
{
    const QString iban = Convert::toText(account["IBAN"]);
    const QString number = Convert::toText(account["ACCOUNT_NUMBER"]);
    // Without an IBAN the first eight characters are dropped: "1234567890123" becomes "....
    // 90123", or ".... 0123" when room is short. A shortened IBAN has no shorter form, so the base
    // class cuts it.
    return {
        .text = iban.isNull() ? QStringLiteral(".... ") + number.mid(8) : PayNumbers::shortIban(iban),
        .shortText = iban.isNull() ? QStringLiteral(".... ") + number.right(4) : QString(),
        .amount = Convert::toText(account["BALANCE"]),
        .currency = Convert::toText(account["CURRENCY"]),
    };
}

Rgb DDAccountButton::amountColour() const { return m_style == STYLE_1 ? green : DropDownField::amountColour(); }

void DDAccountButton::drawBox(Graphics& box, int width, int height) const
{
    if (m_style == STYLE_DEFAULT) {
        DropDownField::drawBox(box, width, height);
        return;
    }
    const int thickness = std::max(1, Config::fingers(0.03));
    box.fillRect(1, 1, width, height, AppTheme::WHITE);
    box.fillRect(0, height - thickness, width, thickness, green);
}
