#include "sys/payments/vo/SentPayment.h"

// Phones hold such records, so their names stay.

SentPayment SentPayment::read(const QJsonObject& stored)
{
    const QJsonValue trace = stored["trace"];
    const QJsonValue sequel = stored["sequel"];
    SentPayment payment {
        .trace = {
            .server = trace["server"].toString(),
            .type = trace["type"].toString(),
            .from = trace["from"].toString(),
            .to = trace["to"].toString(),
            .amount = trace["amount"].toDouble(),
            .currency = trace["currency"].toString(),
            .description = trace["description"].toString(),
            .balance = trace["balance"].toString(),
            .time = trace["time"].toDouble(),
        },
        .subject = stored["subject"].toString(),
        .sequel = {
            .question = sequel["question"].toString(),
            .gift = sequel["gift"].toObject(),
            .ban = sequel["ban"].toObject(),
            .isKept = sequel["isKept"].toBool(),
        },
        .transaction = stored["transaction"].toString(),
    };
    if (const QJsonValue message = sequel["message"]; message.isObject())
        payment.sequel.message = {message["chatUID"].toString(), message["id"].toDouble(), message["text"].toString()};
    return payment;
}

QJsonObject SentPayment::write() const
{
    QJsonObject after {{"isKept", sequel.isKept}, {"question", sequel.question}};
    if (const auto& message = sequel.message)
        after["message"] = QJsonObject {{"chatUID", message->chatUID}, {"id", message->id}, {"text", message->text}};
    if (!sequel.gift.isEmpty())
        after["gift"] = sequel.gift;
    if (!sequel.ban.isEmpty())
        after["ban"] = sequel.ban;
    return {
        {"trace",
            QJsonObject {{"server", trace.server}, {"type", trace.type}, {"from", trace.from}, {"to", trace.to},
                {"amount", trace.amount}, {"currency", trace.currency}, {"description", trace.description},
                {"balance", trace.balance}, {"time", trace.time}}},
        {"subject", subject},
        {"sequel", after},
        {"transaction", transaction},
    };
}
