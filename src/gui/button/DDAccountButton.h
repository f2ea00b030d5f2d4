/*
 * Fits the general field to an account: the base class asks three overrides for texts, box and
 * amount colour while it redraws. The style is fixed at construction and steers the last two.
 */
#pragma once

#include "gui/button/DropDownField.h"

// The drop-down field of a payment account.
class DDAccountButton : public DropDownField {
public:
    enum Style {
        STYLE_DEFAULT, // framed
        STYLE_1, // underlined in green
    };
    explicit DDAccountButton(
        const Callback<QString>& callback, const QJsonValue& account = QJsonValue::Null, Style style = STYLE_DEFAULT)
        : DropDownField(callback, account)
        , m_style(style)
    {
    }

protected:
    Content contentOf(const QJsonObject& account) const override;
    void drawBox(Graphics& box, int width, int height) const override;
    Rgb amountColour() const override;

private:
    Style m_style;
};
