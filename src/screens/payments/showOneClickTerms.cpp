/*
 * Asks the user to agree to the one-click payment terms, in the European wording when the current
 * payments API is the European one and in the Swiss wording otherwise; the answer goes straight to
 * the caller.
 */
#include "screens/payments/showOneClickTerms.h"

#include "langs/Lang.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/payments/PayAPIManager.h"

void showOneClickTerms(const Answer<int>& onAnswer)
{
    const bool isEurope = PayAPIManager::getCurrentAPI() == QLatin1String(PayAPIManager::EUROPE_API_NAME);
    DialogManager::alert({
        .title = Lang::oneClickPayments + ' ' + Lang::termsAndConditions,
        .text = isEurope ? Lang::oneClickPaymentsDescEUROPE : Lang::oneClickPaymentsDescSWISS,
        .buttons = {Lang::iAgree, Lang::textCancel},
        .callback = onAnswer,
        .showFullTitle = true,
    });
}
