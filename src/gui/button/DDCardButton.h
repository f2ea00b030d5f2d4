#pragma once

#include "gui/button/DropDownField.h"

// The drop-down field of a payment card.
class DDCardButton : public DropDownField {
public:
    explicit DDCardButton(const Callback<QString>& callback, const QJsonValue& card = QJsonValue::Null)
        : DropDownField(callback, card)
    {
    }

protected:
    Content contentOf(const QJsonObject& card) const override;
};
