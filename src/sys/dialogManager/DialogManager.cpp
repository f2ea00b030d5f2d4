/*
 * Builds the data object for each kind of dialog and sends it, with its screen class and opacity,
 * through S_SHOW to the listeners that display it. Apart from the select-item popup, the openers
 * here end in showDialog(), which waits while an overlay covers everything, then sets
 * hasOpenedDialog and notes the dialog in shown(). closeDialog() clears that mark and signals.
 * Alerts read the mark to decide whether they are refused, and openComposition() reads both to
 * make an answer that reopens the dialog. The user's reply travels inside the data, as callback or
 * as a typed one such as onSend, onChoice or onOk.
 */
#include "sys/dialogManager/DialogManager.h"

#include "Config.h"
#include "langs/Lang.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/overlays/Overlays.h"
#include "type/Screens.h"

// Set up at compile time by constinit, so static objects elsewhere can use the signals in their
// constructors, whatever the order of initialisation.
constinit Signal<const ScreenClass*, std::shared_ptr<ScreenData>, double> DialogManager::S_SHOW {
    "DialogManager.S_SHOW"};
constinit Signal<> DialogManager::S_CLOSE_DIALOG {"DialogManager.S_CLOSE_DIALOG"};
// Set by showDialog() when S_SHOW has a listener, cleared by closeDialog(). The select-item popup
// leaves it as it was.
bool DialogManager::hasOpenedDialog = false;

namespace {
// What the last showDialog() sent. Closing does not reset it, so it describes an open dialog only
// while hasOpenedDialog is true.
struct Shown {
    const ScreenClass* kind = nullptr;
    // Weak, so that remembering a dialog does not keep its data, and the callbacks in it, alive
    // after everybody else has let go.
    std::weak_ptr<ScreenData> data {};
    double opacity = 0;
};
Shown& shown()
{
    // Never deleted, so the reference stays valid even while other static objects are destroyed at
    // exit.
    static auto* last = new Shown;
    return *last;
}

// Fills the three fields that the dialogs share. With a derived Data the caller gets that type
// back and adds its own fields before showing it.
template <class Data = DialogData>
std::shared_ptr<Data> dialog(DialogAnswer callback, const QString& title = {}, const QStringList& buttons = {})
{
    const auto data = make<Data>();
    data->callback = std::move(callback);
    data->title = title;
    data->buttons = buttons;
    return data;
}

// The record is shared, not copied: a change made to it elsewhere shows in the dialog's data too.
std::shared_ptr<RecordDialogData> recordDialog(const std::shared_ptr<Object>& record, DialogAnswer callback = {},
    const QString& title = {}, const QStringList& buttons = {})
{
    const auto data = dialog<RecordDialogData>(std::move(callback), title, buttons);
    data->record = record;
    return data;
}

std::shared_ptr<DialogData> alertData(const DialogManager::Alert& alert)
{
    const auto data = dialog(alert.callback, alert.title, alert.buttons);
    // Without this an alert given no buttons would carry an empty list.
    if (data->buttons.isEmpty())
        data->buttons = {Lang::textOk};
    data->text = alert.text;
    data->textCentred = alert.textCentred;
    data->htmlText = alert.htmlText;
    data->showFullTitle = alert.showFullTitle;
    data->onContentTap = alert.onContentTap;
    data->closeTimer = alert.closeTimer;
    data->paddingRight = alert.paddingRight;
    data->inSight = alert.inSight;
    return data;
}

// A refused alert is dropped: it is not queued and its callback is not called. Under a covering
// overlay with no dialog open the mark is still false, so the alert passes here and showDialog()
// queues it; several raised in that time all wait.
void showAlert(const ScreenClass& kind, const DialogManager::Alert& alert)
{
    if (!DialogManager::hasOpenedDialog)
        DialogManager::showDialog(kind, alertData(alert), alert.opacity);
}

QString upper(const LangText& text) { return text.text().toUpper(); }

// Of something that the user makes and sends.
template <class Data> std::shared_ptr<Data> composer(const QString& title, Answer<const Data&> onSend)
{
    // The plain callback stays empty, since the reply goes through onSend, which takes the whole
    // filled-in data instead of a button number.
    const auto data = dialog<Data>({}, title, {upper(Lang::textSend), upper(Lang::textCancel)});
    data->textCentred = true;
    data->onSend = std::move(onSend);
    return data;
}

QString activationText(const QString& masked)
{
    // The size is a share of the finger size, cut to a whole number: 60 * 0.22 = 13.2 gives 13.
    // The text is joined on after the arg() calls, so a "%1" within it is not taken for a
    // placeholder.
    const auto run = [](const char* colour, double size, const QString& text) {
        return QStringLiteral("<font color='%1' size='%2'>")
                   .arg(QLatin1String(colour))
                   .arg(int(Config::FINGER_SIZE() * size))
            + text + QStringLiteral("</font>");
    };
    // Expects sixteen characters without blanks. Those at 8 to 11 are replaced whatever they hold:
    // "12345678****3456" becomes "1234 5678 XXXX 3456", with the X group in bold.
    const QString number
        = masked.left(4) + QLatin1Char(' ') + masked.mid(4, 4) + QStringLiteral(" <b>XXXX</b> ") + masked.mid(12);
    return run("#3e4756", 0.22, Lang::ostrelActivationText) + QStringLiteral("<br>") + run("#93a2ae", 0.34, number);
}
}

// Replaces an open dialog without asking or closing it first; callers that must not do so check
// hasOpenedDialog or go through showWhenFree().
void DialogManager::showDialog(const ScreenClass& kind, const std::shared_ptr<ScreenData>& data, double opacity)
{
    if (Overlays::coverAll()) {
        // The closure holds the data but only refers to kind, so the ScreenClass must outlive the
        // wait. A dialog that is open under the overlay also has to close first, though without
        // the overlay this one would have replaced it at once.
        showWhenFree([&kind, data, opacity] { showDialog(kind, data, opacity); });
        return;
    }
    // Before the layers stand nobody shows it, and a mark left set would refuse every later alert.
    hasOpenedDialog = S_SHOW.callBacksCount() > 0;
    // Mark and record are both written before the signal, so a listener that closes the dialog or
    // opens another during invoke() has the last word.
    shown() = {&kind, data, opacity};
    S_SHOW.invoke(&kind, data, opacity);
}

void DialogManager::closeDialog()
{
    // Cleared before the signal: if a listener opens the next dialog at once, clearing afterwards
    // would wipe the mark of that new dialog.
    hasOpenedDialog = false;
    S_CLOSE_DIALOG.invoke();
}

void DialogManager::alert(Alert alert) { showAlert(Screens::ScreenAlertDialog, alert); }

void DialogManager::alertText(const Alert& alert) { showAlert(Screens::ScreenAlertTextDialog, alert); }

void DialogManager::alertQuestionInfo(const Alert& alert)
{
    showAlert(Screens::ScreenAlertQuestionActionsDialog, alert);
}

void DialogManager::showSelectItemDialog(const std::shared_ptr<ScreenData>& data)
{
    // Goes past showDialog(), so it neither waits for an overlay nor touches the mark or shown().
    // A composition open beneath it can still be found by openComposition().
    S_SHOW.invoke(&Screens::ScreenSelectItemPopup, data, 0.5);
}

// The choice comes back through onChoice; the plain callback of the data stays empty.
void DialogManager::showInfoDialog(Answer<InfoDialogChoice> callback, const QString& title)
{
    const auto data = dialog<InfoDialogData>({}, title);
    data->onChoice = std::move(callback);
    showDialog(Screens::InfoDialog, data);
}

void DialogManager::showQuestionInfoDialog(
    const std::shared_ptr<Object>& user, DialogAnswer callback, const QString& title)
{
    showDialog(Screens::ScreenQuestionInfoPopup, recordDialog(user, std::move(callback), title));
}

void DialogManager::showQuestionsDialog(const QString& title, const QString& questionUID, const QJsonArray& chats)
{
    const auto data = dialog<QuestionAnswersData>({}, title);
    data->questionUID = questionUID;
    data->chats = chats;
    showDialog(Screens::ScreenQuestionsDialog, data);
}

void DialogManager::showQuestionsReactionsDialog(
    const QString& title, const QString& questionUID, const QString& chatUID)
{
    const auto data = dialog<QuestionReactionsData>({}, title);
    data->questionUID = questionUID;
    data->chatUID = chatUID;
    showDialog(Screens::ScreenQuestionReactionsDialog, data);
}

// Carries the same data type as showInfoDialog(), with a text added, so the two differ for the
// caller only in the screen shown.
void DialogManager::showQuestionRulesDialog(
    Answer<InfoDialogChoice> callback, const QString& title, const QString& text)
{
    const auto data = dialog<InfoDialogData>({}, title);
    data->text = text;
    data->onChoice = std::move(callback);
    showDialog(Screens::QuestionRulesDialog, data);
}

void DialogManager::showRavloRules(const QString& title, const QString& firstWords)
{
    const auto data = dialog({}, title);
    data->text = firstWords;
    showDialog(Screens::ScreenQuestionRulesPopup, data);
}

void DialogManager::showSecretPopup(Answer<bool> onOk)
{
    const auto data = dialog<SecretDialogData>({}, Lang::secretTitle);
    data->onOk = std::move(onOk);
    showDialog(Screens::ScreenSecretPopup, data, 0.7);
}

void DialogManager::showLangPopup() { showDialog(Screens::ScreenLanguagesPopup, dialog({}, Lang::addLanguages), 0.7); }

void DialogManager::showExtraTipsPopup(const ExtraTips& tips)
{
    const auto data
        = dialog<ExtraTipsDialogData>({}, Lang::addExtraTips, {upper(Lang::textOk), upper(Lang::textCancel)});
    data->textCentred = true;
    data->amount = tips.amount;
    data->currency = tips.currency;
    data->type = tips.type;
    showDialog(Screens::ScreenExtraTipsPopup, data, 0.7);
}

void DialogManager::showPhone(DialogAnswer callback)
{
    showDialog(Screens::ScreenCreateChatByPhoneDialog, dialog(std::move(callback)));
}

void DialogManager::showPin(DialogAnswer callback)
{
    showDialog(Screens::ScreenSetPinDialog, dialog(std::move(callback)));
}

void DialogManager::showVideoSettings(DialogAnswer callback)
{
    showDialog(Screens::ScreenVideoSettingsDialog, dialog(std::move(callback)), 0.9);
}

void DialogManager::showInvitedNotification(const QString& name)
{
    showDialog(Screens::ScreenNotificationDialog, dialog({}, name));
}

void DialogManager::showAddInvoice(
    Answer<const InvoiceDialogData&> onSend, const std::shared_ptr<InvoiceDialogData>& data)
{
    // Given data wins: onSend is then ignored, and the record keeps the title, buttons and answer
    // it was first made with. A new one is composed only for null. showAddPuzzle() follows the
    // same rule.
    showDialog(Screens::ScreenAddInvoiceDialog, data ? data : composer(Lang::addInvoice, std::move(onSend)), 0.7);
}

void DialogManager::showAddPuzzle(Answer<const PuzzleDialogData&> onSend, const std::shared_ptr<PuzzleDialogData>& data)
{
    showDialog(Screens::ScreenAddPuzzleDialog, data ? data : composer(Lang::addPuzzle, std::move(onSend)), 0.7);
}

// The answer is meant to be kept while another dialog takes the place of this one, and called
// later to bring it back.
Answer<> DialogManager::openComposition()
{
    const auto isComposed
        = [](const std::shared_ptr<Object>& data) { return bool(std::dynamic_pointer_cast<PriceDialogData>(data)); };
    // The mark has to be asked first, because shown() still names the last dialog after it has
    // closed. lock() gives null when the data is already gone.
    const auto data = hasOpenedDialog ? shown().data.lock() : nullptr;
    // The list of currencies is not itself a PriceDialogData but carries the composition in
    // additionalData, so both places are tried.
    if (!data || !(isComposed(data) || isComposed(data->additionalData)))
        return {};
    // The closure owns the data, so what was typed survives the closing of the dialog. Kind and
    // opacity are copied now, since the next showDialog() overwrites shown().
    return [kind = shown().kind, data, opacity = shown().opacity] { showDialog(*kind, data, opacity); };
}

void DialogManager::showWebViewDialog(const std::shared_ptr<Object>& currentNews, DialogAnswer onClose)
{
    showDialog(Screens::ScreenWebViewDialog, recordDialog(currentNews, std::move(onClose)));
}

void DialogManager::showPayPass(DialogAnswer callback)
{
    const auto data = dialog(std::move(callback), Lang::paymentsPassword, {Lang::textOk});
    data->text = Lang::pleaseEnterPassword;
    // Opacity 1 makes the ground fully opaque, so the screen behind does not show through, unlike
    // the default of 0.5.
    showDialog(Screens::ScreenPayPassDialog, data, 1);
}

void DialogManager::showPayPassTouchID(DialogAnswer callback)
{
    const auto data = dialog(std::move(callback), Lang::password, {Lang::textOk});
    data->text = Lang::pleaseEnterPasswordTouchID;
    showDialog(Screens::ScreenPayPassTouchIDDialog, data, 1);
}

void DialogManager::showChangePayPass(DialogAnswer callback)
{
    showDialog(Screens::ScreenChangePayPassDialog, dialog(std::move(callback)), 1);
}

void DialogManager::showUseTouchID(DialogAnswer callback)
{
    const auto data = dialog(std::move(callback), Lang::paymentsPassword, {upper(Lang::textYes), upper(Lang::textNo)});
    data->textCentred = true;
    showDialog(Screens::ScreenUseTouchIDDialog, data);
}

void DialogManager::showSecureCode(DialogAnswer callback, bool isEnter, bool isStars, const QString& value)
{
    // One screen serves both steps: isEnter true asks for the code, false asks to repeat it. Only
    // the title depends on it.
    const auto data = dialog<SecureCodeDialogData>(std::move(callback),
        isEnter ? Lang::enterSecurityCode : Lang::repeatSecurityCode, {Lang::textOk, upper(Lang::textCancel)});
    data->isStars = isStars;
    data->value = value;
    showDialog(Screens::ScreenSecureCodeDialog, data, 0.7);
}

void DialogManager::showVerify(DialogAnswer callback, const std::shared_ptr<Object>& account)
{
    showDialog(Screens::ScreenVerifyDialog,
        recordDialog(account, std::move(callback), Lang::TEXT_VERIFY_YOUR_CARD, {Lang::textVerify, Lang::textBack}));
}

void DialogManager::showActivateCard(
    DialogAnswer callback, const std::shared_ptr<Object>& card, const QString& maskedNumber)
{
    const auto data
        = recordDialog(card, std::move(callback), Lang::activateCardText, {Lang::activateButtonText, Lang::textBack});
    // Needed because activationText() returns markup with font and bold tags.
    data->htmlText = true;
    data->text = activationText(maskedNumber);
    showDialog(Screens::ScreenActivateCardDialog, data);
}
