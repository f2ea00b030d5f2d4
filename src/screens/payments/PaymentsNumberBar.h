#pragma once

#include "screens/payments/PaymentsTitleBar.h"

// Two lines high: the title, and below it the number of a wallet or a card.
class PaymentsNumberBar : public PaymentsTitleBar {
public:
    static int fullHeight();
    void setNumber(const QString& number) { m_text = number; }
    void drawView(int width) override;
    void dispose() override;

private:
    QString m_text {};
    std::shared_ptr<Picture> m_number {};
};
