/*
 * Runs the password prompt as a state machine whose state is step. open leads through askWhenFree
 * to ask, which gets the password by finger or dialog; onPassword sends it to
 * PayManager::callPass, and onChecked ends the prompt, explains the failure or asks again. Dialogs
 * and delayed calls may answer late, so the callbacks look at step before they act. end tells the
 * listeners how it went, while cancel closes without a word. The change of the password runs
 * beside this, with its own flag changeIsOpen.
 */
#include "sys/payments/PayPassPrompt.h"

#include "MobileGui.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/Delayed.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayAuthManager.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayRefusals.h"
#include "sys/payments/PayState.h"
#include "sys/payments/payCallID.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/touchID/TouchIDManager.h"
#include "type/Screens.h"

namespace {
constexpr double untilDialogIsGone = 0.1; // seconds
constexpr double beforeForgotNotice = 0.7;

// Everything but Closed counts as open. Checking lasts from the password to the server's verdict,
// and also covers the short pauses before the alert or the next prompt that follows.
enum class PromptStep { Closed, Waiting, Asking, Checking, Explaining };

PromptStep step = PromptStep::Closed;
bool changeIsOpen = false;
QString& changeCall()
{
    // Never deleted, so no destructor runs at program exit while something may still use it.
    static auto* callID = new QString;
    return *callID;
}

bool mayShow()
{
    // Comes first, so a call keeps the prompt away even while PayAuthManager is active.
    if (ChatNeighbours::isCallActive())
        return false;
    if (PayAuthManager::isActive())
        return true;
    return PayManager::isInsidePaymentsScreenNow() && !PayState::isChoosingServer();
}

void end(PayPassPrompt::End how)
{
    // Set before anybody is told, so that a listener to S_ENDED can open the prompt again at once.
    step = PromptStep::Closed;
    // After an accepted password the held requests have already been sent again by PayManager, so
    // there is nothing to give up.
    if (how != PayPassPrompt::End::Accepted) {
        if (const auto& finger = MobileGui::touchIDManager)
            finger->waite_on_switcher = false;
        PayRefusals::giveUp(PayNeeds::Password);
    }
    PayPassPrompt::S_ENDED.invoke(how);
}

// The user can't be asked: he has gone on to something else.
void endUnasked()
{
    PayRefusals::giveUpAndTell(PayNeeds::Password);
    end(PayPassPrompt::End::Refused);
}

// An alert that finds another dialog open is dropped and never answers.
void explain(const DialogManager::Alert& alert)
{
    if (step == PromptStep::Closed)
        return;
    if (!mayShow() || DialogManager::hasOpenedDialog) {
        endUnasked();
        return;
    }
    step = PromptStep::Explaining;
    DialogManager::alert(alert);
}

// The prompt may have been cancelled under its alert.
template <void (*answer)(int)> void whileExplaining(int button)
{
    if (step == PromptStep::Explaining)
        answer(button);
}

// --- Forgotten ---

void onForgotAnswer(int button)
{
    const LangText& number = PayAPIManager::isCurrentlySwiss() ? Lang::BANK_PHONE_SWISS : Lang::BANK_PHONE_EUROPE;
    if (button == 1)
        Application::openLink("tel:" + number.text());
    // The prompt ends the same way whether the user calls the bank or closes the alert.
    end(PayPassPrompt::End::Forgotten);
}

void tellWhomToCall()
{
    explain({
        .title = Lang::forgotPassword,
        .text
        = PayAPIManager::isCurrentlySwiss() ? Lang::ALERT_FORGOT_PASSWORD_SWISS : Lang::ALERT_FORGOT_PASSWORD_EUROPE,
        .buttons = {Lang::textCall, Lang::textClose.text().toUpper()},
        .callback = whileExplaining<&onForgotAnswer>,
        .htmlText = true,
    });
}

// --- Asking ---

void onPassword(int button, const QString& password)
{
    if (step != PromptStep::Asking)
        return;
    if (button == 1) {
        // Set before the call, as onChecked ignores a verdict in any other step. If callPass sends
        // nothing no verdict will come, so the prompt ends right here.
        step = PromptStep::Checking;
        if (!PayManager::callPass(password))
            end(PayPassPrompt::End::Dismissed);
    } else if (button == 3) {
        // Nothing is being checked, but this step keeps the prompt open during the pause, and a
        // second answer is ignored.
        step = PromptStep::Checking;
        Delayed::seconds(beforeForgotNotice, &tellWhomToCall);
    } else {
        end(PayPassPrompt::End::Dismissed);
    }
}

void askByDialog() { DialogManager::showPayPass(&onPassword); }

void onFinger(int code, const QString& password)
{
    if (step != PromptStep::Asking)
        return;
    // Code 0 turns to the dialog; any other code is handled like a button of that dialog, so 1
    // comes with a password to check.
    if (code == 0)
        askByDialog();
    else
        onPassword(code, password);
}

void ask()
{
    // Set before the finger or the dialog is asked, since their answers count in this step alone.
    step = PromptStep::Asking;
    const auto& finger = MobileGui::touchIDManager;
    if (!finger || !finger->getSecretFrom(&onFinger))
        askByDialog();
}

void onDialogClosed();

// After the dialog that is open, if there is one.
void askWhenFree()
{
    if (step == PromptStep::Closed)
        return;
    if (!mayShow())
        endUnasked();
    else if (DialogManager::hasOpenedDialog)
        DialogManager::S_CLOSE_DIALOG.add(&onDialogClosed);
    else
        ask();
}

void onDialogClosed()
{
    DialogManager::S_CLOSE_DIALOG.remove(&onDialogClosed);
    // Goes back through askWhenFree and not straight to ask, as another dialog may have opened or
    // the user may have left during the pause.
    Delayed::seconds(untilDialogIsGone, &askWhenFree);
}

// --- Checked ---

void onWrongAnswer(int button)
{
    // The step stays Explaining until the prompt asks again, so it still counts as open and cancel
    // can stop it.
    if (button == 1)
        Delayed::seconds(untilDialogIsGone, &askWhenFree);
    else
        end(PayPassPrompt::End::Refused);
}

void explainWrong()
{
    explain({
        .title = Lang::alertAuthorisationError,
        .text = Lang::TEXT_PASS_INVALID,
        .buttons = {Lang::btnTryAgain},
        .callback = whileExplaining<&onWrongAnswer>,
    });
}

void onBlockedAnswer(int)
{
    end(PayPassPrompt::End::Refused);
    // A prompt opened elsewhere for PayAuthManager leaves the user on the screen where he is.
    if (PayManager::isInsidePaymentsScreenNow())
        MobileGui::changeMainScreen(Screens::RootScreen, nullptr, 1);
}

void explainBlocked()
{
    explain({
        .title = Lang::alertAuthorisationError,
        .text = Lang::PASS_VERIFICATION_BLOCKED,
        .callback = whileExplaining<&onBlockedAnswer>,
    });
}

// --- Change of the password ---

void askForChange();

// One that was given up may have left this listener to a change by the settings.
void onChangeReply(const PayRespond& respond)
{
    // A refusal keeps the listener for the reply that may still follow, and another call ID
    // belongs to somebody else's change.
    if (respond.isRefusal() || respond.callID() != changeCall())
        return;
    PayManager::S_PASS_CHANGE_RESPOND.remove(&onChangeReply);
    if (!respond.error)
        PayManager::callGetAccountInfo();
    else if (mayShow()) // without a connection the reply comes while the dialog is still open
        alertWhenFree({
            .title = Lang::textAlert,
            .text = respond.errorMsg,
            .callback = [] { Delayed::seconds(untilDialogIsGone, &askForChange); },
        });
}

void onNewPassword(int button, const QString& current, const QString& next)
{
    // cancel clears the flag, so an answer that comes after it, or a second one, does nothing.
    if (!std::exchange(changeIsOpen, false))
        return;
    if (button != 1) {
        PayPassPrompt::S_ENDED.invoke(PayPassPrompt::End::Dismissed); // what needs it does not go on
        return;
    }
    // The listener and the ID are in place before the call, so that even an immediate reply is
    // caught.
    PayManager::S_PASS_CHANGE_RESPOND.add(&onChangeReply);
    changeCall() = payCallID("_change");
    PayManager::callChangePassword(current, next, changeCall());
}

void askForChange()
{
    if (changeIsOpen || !mayShow())
        return;
    changeIsOpen = true;
    showWhenFree([] {
        // Looked at again when the dialog's turn comes: meanwhile cancel may have cleared the
        // flag, or the user may have left the payments screens.
        changeIsOpen = changeIsOpen && mayShow();
        if (changeIsOpen)
            DialogManager::showChangePayPass(&onNewPassword);
    });
}
}

bool PayPassPrompt::open()
{
    if (isOpen())
        return true;
    // A check sent before, whose prompt was cancelled for instance, keeps a new prompt from
    // opening while its reply is awaited.
    if (!mayShow() || PayManager::isWaitingForPass())
        return false;
    step = PromptStep::Waiting;
    askWhenFree();
    return true;
}

void PayPassPrompt::check(const QString& password)
{
    // An open one is about to ask by itself.
    if (isOpen())
        return;
    // onPassword takes an answer in this step alone, so the prompt passes through it without
    // showing anything.
    step = PromptStep::Asking;
    onPassword(1, password);
}

bool PayPassPrompt::isOpen() { return step != PromptStep::Closed; }

void PayPassPrompt::cancel()
{
    // Worked out before the state is reset. While Waiting, the open dialog is somebody else's and
    // must stay.
    const bool dialogIsOpen = step == PromptStep::Asking || step == PromptStep::Explaining || changeIsOpen;
    step = PromptStep::Closed;
    changeIsOpen = false;
    for (const auto& later : {&tellWhomToCall, &askWhenFree, &explainWrong, &explainBlocked, &askForChange})
        Delayed::cancel(later);
    // Removed before closeDialog, whose signal would otherwise schedule askWhenFree again.
    DialogManager::S_CLOSE_DIALOG.remove(&onDialogClosed);
    if (dialogIsOpen && DialogManager::hasOpenedDialog)
        DialogManager::closeDialog();
}

void PayPassPrompt::endUnwanted()
{
    // During a check there is no prompt to take away, and the server's verdict will end it.
    const bool isAsking = isOpen() && step != PromptStep::Checking;
    if (!isAsking || mayShow())
        return;
    // cancel has to come first: it needs the step to know whether the dialog is the prompt's own,
    // and end would reset that step and leave the dialog open.
    cancel();
    end(End::Dismissed);
}

void PayPassPrompt::onChecked(const PayRespond& respond, bool accepted)
{
    // The verdict on a check whose prompt was cancelled meanwhile, or that had none, ends here.
    if (step != PromptStep::Checking)
        return;
    if (accepted) {
        end(End::Accepted);
        return;
    }
    if (respond.isClosedToUser()) {
        end(End::Barred);
        return;
    }
    // Without a connection the answer comes while the dialog is still open.
    const bool isWrong = respond.errorCode == PayRespond::ERROR_PASSWORD_INVALID;
    const bool isBlocked = respond.errorCode == PayRespond::ERROR_CODE_TOO_MANY_WRONG_PASSWORD_ENTERED;
    if (respond.error && !isWrong && !isBlocked) // else the prompt that comes again looks like a wrong password
        ToastMessage::display(respond.errorMsg);
    // Wrong and blocked passwords get their alert first. Anything else, such as a lost connection
    // or a plain zero from the server, leads straight back to the prompt.
    Delayed::seconds(untilDialogIsGone, isWrong ? &explainWrong : isBlocked ? &explainBlocked : &askWhenFree);
}

void PayPassPrompt::onGivenUp()
{
    // In the other steps the prompt waits for the user or for a free screen, not for the server,
    // so it goes on.
    if (step == PromptStep::Checking)
        end(End::Refused);
}

void PayPassPrompt::openChange() { askForChange(); }
