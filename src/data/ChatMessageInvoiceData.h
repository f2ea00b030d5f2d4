#pragma once

#include "langs/Lang.h"
#include "platform/Object.h"

#include <QDateTime>
#include <QJsonObject>

// What an invoice says. The names are the keys of its payload.
struct InvoiceFields {
    double amount = 0;
    QString currency {};
    QString message {}; // what for, in the words of who asks
    QString fromUserName {}; // who asks
    QString fromUserUID {}; // gets the money
    QString toUserUID {};
    QString id {};
    QString purpose = "purpose";
    QString toUserName {};
    QString phone = ""; // of who asks, with a "+"
    QString type = "invoice";
    QString title = Lang::sendAInvoice;
    int status = 0; // an InvoiceStatus
    bool showCancel = true; // who asks may take it back
    QString forwardedFromUserID {}; // who handed it on; null = it came first hand
    QString forwardedFromUserName {};
    QString forwardedMessageDate {}; // milliseconds
};

// A request for money, and what became of it. It travels as the payload of a message; each change of its status
// replaces that message's text.
class ChatMessageInvoiceData : public Object, public InvoiceFields {
public:
    // In place of the name of who is hidden. Partners of every language read it.
    static constexpr QStringView HIDDEN_NAME = u"Secret";

    static std::shared_ptr<ChatMessageInvoiceData> create(const InvoiceFields& fields);
    static std::shared_ptr<ChatMessageInvoiceData> createFromObject(const QJsonObject& payload);
    static std::shared_ptr<ChatMessageInvoiceData> createFromString(const QString& json);

    QJsonObject getData() const;
    QString toJsonString() const; // the text of the message
    bool equal(const std::shared_ptr<ChatMessageInvoiceData>& other) const;
    QDateTime getForwardedMessageDate() const;
    // Anybody may write any sum into an invoice.
    bool isPayable() const { return amount > 0 && !currency.isEmpty(); }

    // The names to show. Anybody may write any name into an invoice, so they are those that its chat or this app knows;
    // but whom it hides stays hidden.
    QString payeeIn(const QString& chatUID) const;
    QString payerIn(const QString& chatUID) const;
    QString forwarderIn(const QString& chatUID) const;
};
