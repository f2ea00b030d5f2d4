#pragma once

#include "sys/dialogManager/DialogData.h"
#include "sys/signals/Signal.h"

// Opens dialogs for anybody. One is open at a time: a new one replaces it, only an alert is refused meanwhile.
class DialogManager {
public:
    struct Alert {
        QString title {};
        QString text {};
        QStringList buttons {}; // "Ok" when none is given
        DialogAnswer callback {};
        bool textCentred = false;
        bool htmlText = false;
        double opacity = 0.5; // of the dark ground
        bool showFullTitle = false;
        Callback<> onContentTap {};
        double closeTimer = 0;
        int paddingRight = 0;
        QString inSight {}; // the part of the text whose end is shown first, where there is no room for all
    };
    static void alert(Alert alert);
    static void alertText(const Alert& alert);

    static void showDialog(
        const ScreenClass& dialog, const std::shared_ptr<ScreenData>& data = nullptr, double opacity = 0.5);
    static void closeDialog();
    static bool hasOpenedDialog;

    // With pickerData(). Does not count as an open dialog: an alert may replace it.
    static void showSelectItemDialog(const std::shared_ptr<ScreenData>& data);
    // The way to the messenger or to the payments.
    static void showInfoDialog(Answer<InfoDialogChoice> callback, const QString& title = {});
    static void alertQuestionInfo(const Alert& alert);

    // Questions and answers
    // About the other party of its chat, a UserVO. Answers with a QuestionChatActionType, or not at all.
    static void showQuestionInfoDialog(
        const std::shared_ptr<Object>& user, DialogAnswer callback = {}, const QString& title = {});
    static void showQuestionsDialog(const QString& title, const QString& questionUID, const QJsonArray& chats);
    // Who got likes in the chat of a public question; its owner chooses the winner there.
    static void showQuestionsReactionsDialog(const QString& title, const QString& questionUID, const QString& chatUID);
    // The rules in one sentence: 0 = he wants to read them all, -1 = closed.
    static void showQuestionRulesDialog(
        Answer<InfoDialogChoice> callback, const QString& title, const QString& text = {});
    static void showRavloRules(const QString& title, const QString& firstWords = {});
    static void showSecretPopup(Answer<bool> onOk);
    static void showLangPopup();
    struct ExtraTips {
        QString amount {}; // null = as the question has them
        QString currency {};
        QString type {}; // of the question
    };
    static void showExtraTipsPopup(const ExtraTips& tips);

    // Chats and calls
    static void showPhone(DialogAnswer callback); // 1 and the number; no answer without one
    static void showPin(DialogAnswer callback);
    static void showVideoSettings(DialogAnswer callback = {});
    static void showInvitedNotification(const QString& name);
    // A record from an earlier dialog opens it again as it was, with its own answer.
    static void showAddInvoice(
        Answer<const InvoiceDialogData&> onSend, const std::shared_ptr<InvoiceDialogData>& data = nullptr);
    static void showAddPuzzle(
        Answer<const PuzzleDialogData&> onSend, const std::shared_ptr<PuzzleDialogData>& data = nullptr);

    // Opens what is composed for others to pay again, as it is now, or the list of its currencies; null while neither
    // is open.
    static Answer<> openComposition();

    // Payments
    static void showWebViewDialog(const std::shared_ptr<Object>& currentNews, DialogAnswer onClose);
    static void showPayPass(DialogAnswer callback);
    static void showPayPassTouchID(DialogAnswer callback);
    static void showChangePayPass(DialogAnswer callback);
    static void showUseTouchID(DialogAnswer callback);
    static void showSecureCode(DialogAnswer callback, bool isEnter, bool isStars = true, const QString& value = {});
    static void showVerify(DialogAnswer callback, const std::shared_ptr<Object>& account);
    static void showActivateCard(
        DialogAnswer callback, const std::shared_ptr<Object>& card, const QString& maskedNumber);

    // Class, data, opacity of the dark ground
    static Signal<const ScreenClass*, std::shared_ptr<ScreenData>, double> S_SHOW;
    static Signal<> S_CLOSE_DIALOG;
};
