/*
 * Compares sent payments with the history and with each other, and converts them to and from JSON.
 * Both comparisons rest on kindOf(), since one receiver may appear under names of different kinds.
 * read() and write() have to use the same keys.
 */
#include "sys/payments/vo/SentPayment.h"

#include "utils/Convert.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double halfCent = 0.005;

enum class Name { Phone, Wallet, Other };

// "+4100" is a phone, "4100" a wallet, and "ab41" or an empty text is Other.
Name kindOf(const QString& receiver)
{
    if (receiver.startsWith('+'))
        return Name::Phone;
    // all_of is true for an empty range, hence the check for emptiness before it.
    const bool isNumber
        = !receiver.isEmpty() && std::ranges::all_of(receiver, [](QChar symbol) { return symbol.isDigit(); });
    return isNumber ? Name::Wallet : Name::Other;
}

// Whoever was paid by his uid bears another name in the history.
bool isOtherReceiver(const QString& asked, const QString& shown)
{
    // Only two differing names of the same kind, phone or wallet, prove another receiver. "+4100"
    // against "+4200" does; "+4100" against "4200" may be one person and passes.
    return asked != shown && kindOf(asked) == kindOf(shown) && kindOf(asked) != Name::Other;
}
}

// An empty type, from or description in the trace matches anything, and without a sum neither
// amount nor currency is compared.
bool SentPayment::Trace::fits(const QJsonValue& operation) const
{
    const auto text = [&](const char* name) { return Convert::toText(operation[QLatin1String(name)]); };
    // The sign is dropped, so an operation of -10 fits a payment of 10.
    const double moved = std::abs(Convert::toNumber(operation["AMOUNT"]));
    const bool isSameSum = text("CURRENCY") == currency && std::abs(moved - amount) < halfCent;
    return (type.isEmpty() || text("TYPE") == type) && (from.isEmpty() || text("FROM") == from)
        && !isOtherReceiver(to, text("TO")) && (isSameSum || !hasSum())
        && (description.isEmpty() || text("DESCRIPTION") == description);
}

// Stricter than fits(): empty fields are no wildcards here, and two different names of kind Other
// count as two receivers. Names of different kinds may still mean one. The server, the sender's
// wallet and the time play no part.
bool SentPayment::Trace::isLike(const Trace& other) const
{
    const bool mayBeOne = to == other.to || kindOf(to) != kindOf(other.to); // in a chat people are paid by their uid
    return mayBeOne && type == other.type && currency == other.currency && description == other.description
        && std::abs(amount - other.amount) < halfCent;
}

// Phones hold such records, so their names stay.

SentPayment SentPayment::read(const QJsonObject& stored)
{
    // A missing key reads as an empty text, 0, false or an empty object, so a record that lacks
    // some of them can still be read.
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
    // The message is optional: without an object here it stays unset, and write() then leaves out
    // the key.
    if (const QJsonValue message = sequel["message"]; message.isObject())
        payment.sequel.message = {message["chatUID"].toString(), message["id"].toDouble(), message["text"].toString()};
    return payment;
}

QJsonObject SentPayment::write() const
{
    QJsonObject after {{"isKept", sequel.isKept}, {"question", sequel.question}};
    if (const auto& message = sequel.message)
        after["message"] = QJsonObject {{"chatUID", message->chatUID}, {"id", message->id}, {"text", message->text}};
    // An empty gift or ban is not written; read() makes an empty object of the missing key, so
    // nothing is lost on the way.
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
