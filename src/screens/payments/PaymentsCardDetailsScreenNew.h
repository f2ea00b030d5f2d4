/*
 * Declares the details screen for one bank-issued card on top of CardDetailsScreen, which it
 * supplies with a view, a list of actions and a card face. Answers to its calls are taken together
 * with the ID of the call they belong to.
 */
#pragma once

#include "screens/payments/CardDetailsScreen.h"

class PayRespond;

// A prepaid card of the bank: activated, topped up, blocked and unblocked.
class PaymentsCardDetailsScreenNew : public CardDetailsScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void dispose() override;

protected:
    void createView() override;
    std::vector<Action> actions() override;
    std::shared_ptr<IListPayCardAdvanced> makeFace() const override;

private:
    void onDetails(const QJsonValue& details, const QString& callID);
    void askDigits();
    void onDigits(int button, const QString& digits);
    void block();
    void unblock();
    void onChanged(const QString& callID, const PayRespond& respond, bool isDone);
    void showTransactions();

    std::shared_ptr<PayWait> m_detailsWait {};
};
