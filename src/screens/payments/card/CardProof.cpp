/*
 * Runs two dialogs that lead into each other: agreeing to the explanation opens the question, and
 * button 2 of the question goes back to the explanation. No object lives between them, so each
 * step carries the card and the callback along by value.
 */
#include "screens/payments/card/CardProof.h"

#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/ifAgreed.h"
#include "sys/payments/vo/PayRecord.h"

// Each dialog closes only after its answer, so the next one waits for a frame.

void CardProof::explain(const std::shared_ptr<PayRecord>& card, const Given& given)
{
    DialogManager::alert({
        .title = Lang::TEXT_VERIFY_YOUR_CARD,
        .text = Lang::TEXT_ALERT_VERIFY,
        .buttons = {Lang::BTN_NEXT_STEP, Lang::textBack},
        .callback = ifAgreed([card, given] { Delayed::answer(1, [card, given] { ask(card, given); }); }),
    });
}

void CardProof::ask(const std::shared_ptr<PayRecord>& card, const Given& given)
{
    const auto answer = [card, given](int button, const QString& value, const QString& kind) {
        // Button 1 with nothing typed ends the talk without an answer, as does any button but
        // these two.
        if (button == 1 && !value.isEmpty())
            given(value, kind);
        else if (button == 2)
            Delayed::answer(1, [card, given] { explain(card, given); });
    };
    DialogManager::showVerify(answer, card);
}
