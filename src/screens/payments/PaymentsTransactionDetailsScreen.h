#pragma once

#include "screens/payments/PaymentsRowsScreen.h"

// One operation with its transactions: to accept it by its protection code, or to repeat it. Takes a PayRecord with
// the UID.
class PaymentsTransactionDetailsScreen : public PaymentsRowsScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void drawViewLang() override;

protected:
    void onRowTap(const std::shared_ptr<PayRecord>& row, int index) override;

private:
    void request(const QString& code = {});
    void onDetails(const QString& uid, const QJsonValue& details);
    void onCodeAccepted();
    void onUnanswered(const QString& callID);
    void showOperation();
    bool needsCode() const;
    void onCodeEntered(int button, const QString& code);
    void repeat() const;

    std::shared_ptr<PayRecord> m_operation {}; // null until it has come
    PayRecords m_transactions {};
    bool m_mayBeAccepted = false; // a code was sent, and no answer came
};
