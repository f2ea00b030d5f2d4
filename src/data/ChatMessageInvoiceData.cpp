/*
 * Moves invoices between their fields and the JSON that messages carry. One list of keys serves
 * both directions: reading fills plain InvoiceFields, which create() copies into a shared object,
 * and writing walks the finished object. Comparison goes through the same JSON. The names to show
 * are worked out apart from that, from user ids rather than from the names in the payload.
 */
#include "data/ChatMessageInvoiceData.h"

#include "sys/chatManager/nameInChat.h"
#include "utils/Convert.h"
#include "utils/DateUtils.h"
#include "utils/Json.h"
#include "vo/ChatSystemMsgVO.h"

#include <cmath>

namespace {
// Fields is deduced as const for writing and as non-const for reading. A field missing here is
// neither read, written nor compared, and one of a new type needs its own read() and written().
template <class Fields, class Visit> void forEachField(Fields& invoice, Visit visit)
{
    visit("amount", invoice.amount);
    visit("currency", invoice.currency);
    visit("message", invoice.message);
    visit("fromUserName", invoice.fromUserName);
    visit("fromUserUID", invoice.fromUserUID);
    visit("toUserUID", invoice.toUserUID);
    visit("id", invoice.id);
    visit("purpose", invoice.purpose);
    visit("toUserName", invoice.toUserName);
    visit("phone", invoice.phone);
    visit("type", invoice.type);
    visit("title", invoice.title);
    visit("status", invoice.status);
    visit("showCancel", invoice.showCancel);
    visit("forwardedFromUserID", invoice.forwardedFromUserID);
    visit("forwardedFromUserName", invoice.forwardedFromUserName);
    visit("forwardedMessageDate", invoice.forwardedMessageDate);
}

void read(double& field, const QJsonValue& value) { field = Convert::toNumber(value); }
void read(int& field, const QJsonValue& value) { field = Convert::toInt32(value); }
void read(bool& field, const QJsonValue& value) { field = Convert::truthy(value); }
void read(QString& field, const QJsonValue& value) { field = Convert::toText(value); }

// Readers take "" for a text that is there: an invoice would count as handed on.
QJsonValue written(const QString& field) { return Convert::orNull(field); }
// JSON has no NaN, so it goes out as null.
QJsonValue written(double field) { return std::isnan(field) ? QJsonValue() : field; }
QJsonValue written(int field) { return field; }
QJsonValue written(bool field) { return field; }

// The given name counts only when it is the hidden one; any other gives way to what nameInChat()
// finds for the uid.
QString nameOf(const QString& uid, const QString& given, const QString& chatUID)
{
    return given == ChatMessageInvoiceData::HIDDEN_NAME ? Lang::textIncognito.text() : nameInChat(chatUID, uid);
}
}

std::shared_ptr<ChatMessageInvoiceData> ChatMessageInvoiceData::create(const InvoiceFields& fields)
{
    const auto invoice = make<ChatMessageInvoiceData>();
    // Assigns the InvoiceFields part alone and leaves the Object part as make() built it.
    static_cast<InvoiceFields&>(*invoice) = fields;
    return invoice;
}

std::shared_ptr<ChatMessageInvoiceData> ChatMessageInvoiceData::createFromObject(const QJsonObject& payload)
{
    const InvoiceFields usual;
    InvoiceFields fields;
    // A key that the payload lacks is visited too: the field then takes what Convert makes of an
    // undefined value, not its default.
    forEachField(fields, [&](const char* name, auto& field) { read(field, payload[QLatin1String(name)]); });
    // These three never come from the payload: a "type" of "other" still ends as "invoice".
    fields.purpose = usual.purpose;
    fields.type = usual.type;
    fields.title = usual.title;
    return create(fields);
}

std::shared_ptr<ChatMessageInvoiceData> ChatMessageInvoiceData::createFromString(const QString& json)
{
    // Text without a JSON object gives an empty object, so the result is an invoice even then, not
    // null.
    return createFromObject(Json::parse(json).toObject());
}

QJsonObject ChatMessageInvoiceData::getData() const
{
    QJsonObject data;
    forEachField(*this, [&](const char* name, const auto& field) { data.insert(QLatin1String(name), written(field)); });
    return data;
}

QString ChatMessageInvoiceData::toJsonString() const { return ChatSystemMsgVO::write(getData()); }

bool ChatMessageInvoiceData::equal(const std::shared_ptr<ChatMessageInvoiceData>& other) const
{
    // Two amounts of NaN count as equal here, since both are written as null.
    return other && getData() == other->getData();
}

QDateTime ChatMessageInvoiceData::getForwardedMessageDate() const
{
    return DateUtils::fromString(forwardedMessageDate);
}

QString ChatMessageInvoiceData::payeeIn(const QString& chatUID) const
{
    return nameOf(fromUserUID, fromUserName, chatUID);
}

QString ChatMessageInvoiceData::payerIn(const QString& chatUID) const { return nameOf(toUserUID, toUserName, chatUID); }

QString ChatMessageInvoiceData::forwarderIn(const QString& chatUID) const
{
    return nameOf(forwardedFromUserID, forwardedFromUserName, chatUID);
}
