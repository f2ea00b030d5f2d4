#pragma once

#include "platform/Callback.h"

#include <QJsonValue>
#include <QString>

// Money that moves once the user agrees on a page of the bank, from now on. The page ends alike when he refuses; the
// history knows.
class PageOperation {
public:
    // The type is one of TransferType. A deposit has no wallet that pays.
    PageOperation(const char* type, double amount, const QString& currency, const QString& wallet = {});

    // Its status. "" when it was not made, or nobody answers: the user is not asked for his password.
    void find(const Answer<QString>& answer) const;

private:
    bool isIt(const QJsonValue& operation) const;

    QString m_type;
    double m_amount;
    QString m_currency;
    QString m_wallet;
    double m_since; // on the bank's clock
};
