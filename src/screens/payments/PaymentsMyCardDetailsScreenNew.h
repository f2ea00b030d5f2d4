/*
 * Declares what a card of the user's own adds to CardDetailsScreen: a set of actions, a face and
 * the handlers for their answers.
 */
#pragma once

#include "screens/payments/CardDetailsScreen.h"

class PayRespond;

// One of the user's own bank cards: verified, topped up, deleted.
class PaymentsMyCardDetailsScreenNew : public CardDetailsScreen {
public:
protected:
    void createView() override;
    std::vector<Action> actions() override;
    std::shared_ptr<IListPayCardAdvanced> makeFace() const override;

private:
    void verify();
    void onProof(const QString& value, const QString& kind);
    void onVerified(const QString& callID, const PayRespond& respond, bool isDone);
    void deleteCard();
    // The common end of verifying and deleting.
    void leaveAfter(const PayRespond& respond);
};
