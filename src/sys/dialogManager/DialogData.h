#pragma once

#include "platform/Callback.h"
#include "vo/screen/ScreenData.h"

#include <QJsonArray>
#include <QString>
#include <QStringList>

class ImageBitmapData;

// How a dialog reports: 1 to 4 for its buttons from the first on, 0 for the close button, the back key and the
// timer; what the user typed comes after it, and then what kind of answer that is, where a dialog has several.
class DialogAnswer : public Answer<int, QString, QString> {
public:
    using Answer::Answer;
    void operator()(int code, const QString& value = {}, const QString& kind = {}) const
    {
        Answer::operator()(code, value, kind);
    }
};

// What every dialog may be given.
class DialogData : public ScreenData {
public:
    QString title {};
    QString text {};
    QStringList buttons {}; // the first one is the main one
    DialogAnswer callback {};
    bool textCentred = false;
    bool htmlText = false;
    bool showFullTitle = false;
    Callback<> onContentTap {};
    double closeTimer = 0; // seconds; 0 = stays
    int paddingRight = 0;
    QString inSight {};

    QString describe() const override { return {}; }
};

struct InfoDialogChoice {
    int id = 0; // 0 the messenger, 1 the payments, -1 closed
    bool doNotShowAgain = false;
};

class InfoDialogData : public DialogData {
public:
    Answer<InfoDialogChoice> onChoice {};
};

class SecureCodeDialogData : public DialogData {
public:
    bool isStars = true; // shown in clear, with the value entered before
    QString value {};
};

class SecretDialogData : public DialogData {
public:
    Answer<bool> onOk {}; // whether the question is asked in secret
};

// The chats that answer a question, as far as the device has them.
class QuestionAnswersData : public DialogData {
public:
    QString questionUID {};
    QJsonArray chats {}; // records of ChatVO
};

// A dialog about some record: a card, an account, a news item, a user.
class RecordDialogData : public DialogData {
public:
    std::shared_ptr<Object> record {};
};

class QuestionReactionsData : public DialogData {
public:
    QString questionUID {};
    QString chatUID {};
};

// Something that others are to pay for, as the user composes it: what is filled in already, and what he makes of it.
class PriceDialogData : public DialogData {
public:
    QString amount {}; // as typed
    QString currency {};
};

// Tips as they are being promised. The question gets them only when the user confirms.
class ExtraTipsDialogData : public PriceDialogData {
public:
    QString type {}; // of the question: "private" or "public"
};

class InvoiceDialogData : public PriceDialogData {
public:
    QString message {};
    Answer<const InvoiceDialogData&> onSend {};
};

class PuzzleDialogData : public PriceDialogData {
public:
    std::shared_ptr<ImageBitmapData> image {}; // sent, it is the receiver's to free
    QString chatUID {}; // where it goes
    Answer<const PuzzleDialogData&> onSend {};
};
