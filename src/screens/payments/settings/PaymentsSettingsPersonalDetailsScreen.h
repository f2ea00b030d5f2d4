#pragma once

#include "screens/payments/PaymentsBaseScreen.h"

class FieldInfoComponent;

// What the bank knows about the customer, to read.
class PaymentsSettingsPersonalDetailsScreen : public PaymentsBaseScreen {
public:
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    QString title() const override;

private:
    std::vector<std::shared_ptr<FieldInfoComponent>> m_fields {};
};
