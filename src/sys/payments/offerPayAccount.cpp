/*
 * Shows an alert with two buttons; whichever is pressed, the caller's callback runs first, without
 * learning which, and only button 1 opens the account page.
 */
#include "sys/payments/offerPayAccount.h"

#include "langs/Lang.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/PayAPIManager.h"

void offerPayAccount(const Answer<>& answered)
{
    DialogManager::alert({
        .title = Lang::information,
        .text = Lang::featureNoPaments,
        .buttons = {Lang::registrate, Lang::textCancel},
        .callback =
            [answered](int button) {
                answered();
                if (button == 1)
                    PayAPIManager::openSwissQEN();
            },
    });
}
