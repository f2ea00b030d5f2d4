#include "Bank.h"
#include "pay/Money.h"
#include "pay/PayCall.h"

#include <QDateTime>
#include <QJsonArray>
#include <QJsonObject>
#include <QRegularExpression>
#include <QUrl>
#include <algorithm>

namespace {
constexpr qsizetype statementPage = 10;
constexpr qsizetype largestPage = 100;

// The page that the request names, and the number of all.
template <class List, class Show>
QJsonObject pageOf(const PayCall& call, const List& list, qsizetype size, const Show& show)
{
    const auto count = qsizetype(list.size());
    const qsizetype first = (std::max<qsizetype>(1, call.text("page").toLongLong()) - 1) * size;
    QJsonArray page;
    for (qsizetype i = first; i < std::min(first + size, count); ++i)
        page.append(show(list[size_t(i)]));
    return {{"page_count", (count + size - 1) / size}, {"data", page}};
}

QJsonObject show(const Operation& operation)
{
    QJsonObject result {{"UID", operation.uid}, {"TYPE", operation.type}, {"STATUS", operation.status},
        {"AMOUNT", Money::text(operation.amount)}, {"CURRENCY", operation.currency},
        {"FEE_AMOUNT", Money::text(operation.fee)}, {"FEE_CURRENCY", operation.currency}, {"FROM", operation.from},
        {"TO", operation.to}, {"CREATED_TS", operation.created}, {"UPDATED_TS", operation.updated}};
    if (!operation.description.isEmpty())
        result["DESCRIPTION"] = operation.description;
    if (!operation.message.isEmpty())
        result["MESSAGE"] = QString::fromLatin1(QUrl::toPercentEncoding(operation.message));
    if (!operation.code.isEmpty())
        result["CODE_SECURED"] = true;
    return result;
}

QJsonObject show(const Operation& operation, const Posting& posting)
{
    const QString& original = posting.originalCurrency;
    return {{"TYPE", posting.type}, {"AMOUNT", Money::text(posting.amount)}, {"CURRENCY", posting.currency},
        {"TS", operation.updated}, {"ORIG_AMOUNT", original.isEmpty() ? "" : Money::text(posting.originalAmount)},
        {"ORIG_CURRENCY", original},
        {"RATE_DETAILS",
            original.isEmpty() ? ""
                               : original + '/' + posting.currency + ' ' + Money::rate(original, posting.currency)}};
}

QJsonValue statement(PayCall& call)
{
    const Wallet& wallet = call.wallet("account");
    std::vector<std::pair<const Operation*, const Posting*>> entries;
    for (const Operation* operation : call.books().history(call.account()))
        for (const Posting& posting : operation->postings)
            if (posting.wallet == wallet.number)
                entries.emplace_back(operation, &posting);
    QJsonObject result = pageOf(call, entries, statementPage, [](const auto& entry) {
        QJsonObject shown = show(*entry.first, *entry.second);
        shown["PARENT_REF"] = entry.first->uid;
        return shown;
    });
    result["balance"] = Money::text(wallet.balance);
    result["currency"] = wallet.currency;
    result["description"] = wallet.description;
    return result;
}

QJsonValue history(PayCall& call)
{
    static const QRegularExpression notDigits("[^0-9]");
    for (const char* filter : {"status", "type", "destination"}) // may be empty
        if (!call.fields.contains(QLatin1String(filter)))
            throw PayRefusal(PayRefusal::NoFilter);
    const auto limit = [&](const char* name, int days, qint64 none) {
        const QDate date = QDate::fromString(call.text(name), Qt::ISODate);
        return date.isValid() ? date.addDays(days).startOfDay().toSecsSinceEpoch() : none;
    };
    const qint64 from = limit("date_from", 0, 0);
    const qint64 to = limit("date_to", 1, std::numeric_limits<qint64>::max());
    const QString destination = call.text("destination").remove(notDigits);
    const auto is = [](const QString& wanted, const QString& value) { return wanted.isEmpty() || wanted == value; };
    std::vector<const Operation*> found = call.books().history(call.account());
    std::erase_if(found, [&](const Operation* operation) {
        return !is(call.text("status"), operation->status) || !is(call.text("type"), operation->type)
            || operation->created < from || operation->created >= to
            || !(operation->from.contains(destination) || operation->to.contains(destination));
    });
    const qsizetype asked = call.text("page_size").toLongLong();
    const qsizetype size = asked > 0 ? std::min(asked, largestPage) : statementPage;
    return pageOf(call, found, size, [](const Operation* operation) { return show(*operation); });
}

Operation& named(PayCall& call)
{
    Operation* operation = call.books().operation(call.id);
    if (!operation || operation->account != call.account().uid)
        throw PayRefusal(PayRefusal::NoOperation);
    return *operation;
}

QJsonValue details(PayCall& call)
{
    const Operation& operation = named(call);
    QJsonArray transactions;
    for (const Posting& posting : operation.postings)
        transactions.append(show(operation, posting));
    return QJsonObject {{"data", show(operation)}, {"transactions", transactions}};
}

QJsonValue enterCode(PayCall& call)
{
    Operation& operation = named(call);
    if (operation.status != "PENDING" || operation.type != "INCOMING TRANSFER"
        || operation.code != World::digestOf(call.text("code")))
        throw PayRefusal(PayRefusal::WrongCode);
    call.books().complete(operation);
    return true;
}
}

PayMethods PayAreas::history()
{
    return {
        {"GET account/statement", {statement, PayMethod::SP}},
        {"GET money/history", {::history, PayMethod::SP}},
        {"GET money/history/", {details, PayMethod::SP}},
        {"POST money/history/", {enterCode, PayMethod::SP}},
    };
}
