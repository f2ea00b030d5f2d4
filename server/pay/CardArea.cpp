#include "Bank.h"
#include "pay/Money.h"
#include "pay/PayCall.h"

#include <QDateTime>
#include <QJsonArray>
#include <QJsonObject>
#include <QRandomGenerator>
#include <algorithm>

// Cards that the bank itself issues.
namespace {
constexpr int transactionCount = 40;
constexpr int hour = 3600;
constexpr int makingTime = 60; // from the order to the card, in seconds

const QStringList shops {"Bäckerei Kunz, Zürich", "SBB CFF FFS", "Coffee & more", "Книжный магазин", "Migros 0417",
    "www.example.org/shop", "茶馆 Luzern"};

QString dayOf(qint64 time) { return QDateTime::fromSecsSinceEpoch(time).date().toString(Qt::ISODate); }

QString nameOf(const QString& status)
{
    static const QMap<QString, QString> names {{PrepaidCard::fresh, "New"}, {PrepaidCard::active, "Active"},
        {PrepaidCard::blocked, "Blocked"}, {PrepaidCard::barred, "Barred"}, {PrepaidCard::closed, "Closed"}};
    return names.value(status);
}

QJsonObject show(const PrepaidCard& card)
{
    return {{"id", card.id}, {"masked", card.masked()}, {"programme", card.programme}, {"status", card.status},
        {"status_name", nameOf(card.status)}, {"created", dayOf(card.created)}, {"valid", card.valid},
        {"available", Money::text(std::max<qint64>(0, card.balance - 500))}, {"balance", Money::text(card.balance)},
        {"currency", card.currency}};
}

QJsonObject show(const CardOrder& order)
{
    return {{"id", order.id}, {"programme", order.programme}, {"created", dayOf(order.created)},
        {"currency", order.currency}};
}

// Orders whose time has come are cards from now on.
void makeCards(PayCall& call)
{
    Account& account = call.account();
    const auto isReady = [](const CardOrder& order) { return order.ready != 0 && order.ready <= World::now(); };
    for (const CardOrder& order : account.orders)
        if (isReady(order))
            account.cards.push_back({.id = order.id,
                .number = "52990012" + QString::number(QRandomGenerator::system()->bounded(10'000'000, 100'000'000)),
                .programme = order.programme,
                .status = PrepaidCard::fresh,
                .currency = order.currency,
                .valid = QDate::currentDate().addYears(3).toString("MM/yy"),
                .code = "737",
                .created = order.created});
    if (std::erase_if(account.orders, isReady) > 0)
        call.books().save(account);
}

QJsonValue list(PayCall& call)
{
    makeCards(call);
    const Account& account = call.account();
    if (account.cards.empty() && account.orders.empty())
        throw PayRefusal(PayRefusal::NoCards);
    QJsonArray cards;
    QJsonArray orders;
    for (const PrepaidCard& card : account.cards)
        cards.append(show(card));
    for (const CardOrder& order : account.orders)
        orders.append(show(order));
    if (call.text("with_extra") != "true")
        return cards;
    const bool hasNew
        = std::ranges::any_of(account.cards, [](const PrepaidCard& card) { return card.status == PrepaidCard::fresh; });
    return QJsonObject {{"cards", cards}, {"card_orders", orders}, {"show_activate", hasNew}};
}

qint64 priceOf(const QString& programme) { return programme.toLower() == "plastic" ? 1500 : 500; }

QJsonValue price(PayCall& call)
{
    const qint64 euros = priceOf(call.text("type"));
    const QString currency = call.currency();
    return QJsonArray {QJsonArray {Money::text(euros), "EUR"},
        QJsonArray {Money::text(Money::convertFee(euros, "EUR", currency)), currency}};
}

QJsonValue order(PayCall& call)
{
    Account& account = call.account();
    Wallet& wallet = call.wallet("from");
    const QString programme = call.text("type").toLower();
    const QString type = "ORDER OF PREPAID CARD";
    const qint64 fee = Money::convertFee(priceOf(programme), "EUR", wallet.currency);
    if (fee > wallet.balance)
        throw PayRefusal(PayRefusal::NotEnough);
    const CardOrder order {.id = ++account.lastCard,
        .programme = programme == "plastic" ? programme : "virtual",
        .currency = call.currency(),
        .created = World::now(),
        .ready = World::now() + makingTime};
    account.orders.push_back(order);
    const Posting posting = call.books().post(wallet, type, -fee, wallet.currency);
    call.books().enter(account,
        {.type = type,
            .amount = -fee,
            .currency = wallet.currency,
            .from = wallet.number,
            .to = "morvane",
            .description = programme == "plastic" ? "Plastic" : "Virtual",
            .postings = {posting}});
    return show(order);
}

PrepaidCard& named(PayCall& call)
{
    PrepaidCard* card = call.account().card(call.id);
    if (!card)
        throw PayRefusal(PayRefusal::NoCards, "No such card");
    return *card;
}

// What somebody bought in this month and the last; the newest credit tells the operation that it came from.
QJsonArray transactions(PayCall& call, const PrepaidCard& card)
{
    const auto limit = [&](const char* name, int days) {
        return QDate::fromString(call.text(name), Qt::ISODate).addDays(days).startOfDay().toSecsSinceEpoch();
    };
    const QString wanted = call.text("type").toUpper();
    const auto operations = call.books().history(call.account());
    const auto source = std::ranges::find_if(
        operations, [&](const Operation* operation) { return operation->description.contains("prepaid card"); });
    QJsonArray result;
    for (int i = 0; i < transactionCount; ++i) {
        const qint64 time = World::now() - hour - qint64(i) * 28 * hour;
        const bool isCredit = i % 8 == 1;
        const QString type = isCredit ? "CREDIT" : "DEBIT";
        if ((wanted == "DEBIT" || wanted == "CREDIT") && wanted != type)
            continue;
        if (call.fields.contains("from") && (time < limit("from", 0) || time >= limit("to", 1)))
            continue;
        QString comment = shops[(i + card.id) % shops.size()];
        if (isCredit)
            comment = i == 1 && source != operations.end() ? call.bank.options.cardCreditMark + ' ' + (*source)->uid
                                                           : "Refund";
        const qint64 amount = (350 + i * 211 % 4000) * (isCredit ? 1 : -1);
        result.append(QJsonObject {{"type", type}, {"amount", Money::text(amount)}, {"currency", card.currency},
            {"comment", comment}, {"timestamp", time}});
    }
    return result;
}

QJsonArray holds(const PrepaidCard& card)
{
    QJsonArray result;
    for (const qint64 amount : {1000, 4550})
        result.append(QJsonObject {{"original_amount", Money::text(amount)}, {"original_currency", "USD"},
            {"transaction_amount", Money::text(Money::convert(amount, "USD", card.currency))},
            {"transaction_currency", card.currency}, {"comment", "Hotel Krone, Bern"},
            {"timestamp", World::now() - amount * 10}});
    return result;
}

QJsonValue look(PayCall& call)
{
    const PrepaidCard& card = named(call);
    if (call.text("load") == "history")
        return transactions(call, card);
    if (call.text("load") == "holds")
        return holds(card);
    QJsonObject result = show(card);
    result["number"] = card.number;
    if (card.programme == "virtual")
        result["code"] = card.code;
    return result;
}

QJsonValue act(PayCall& call)
{
    PrepaidCard& card = named(call);
    const QString action = call.text("action");
    if (action == "activate" && call.text("verification_value") != card.number.mid(8, 4))
        throw PayRefusal(PayRefusal::WrongDigits);
    const std::map<QString, std::pair<QString, QString>> steps {
        {"activate", {PrepaidCard::fresh, PrepaidCard::active}},
        {"block", {PrepaidCard::active, PrepaidCard::blocked}},
        {"unblock", {PrepaidCard::blocked, PrepaidCard::active}},
    };
    const auto step = steps.find(action);
    if (step == steps.end() || step->second.first != card.status)
        throw PayRefusal(PayRefusal::NoCards, "This card does not allow it");
    card.status = step->second.second;
    call.books().save(call.account());
    return show(card);
}

QJsonValue activationPage(PayCall& call)
{
    Books& books = call.books();
    const User& user = call.user();
    const QString programme = call.text("type").toLower();
    return QJsonObject {{"url",
        call.server.address({.kind = "activate",
            .heading = "Activate your card",
            .text = "Have you received your new card?",
            .work = [&books, &user, programme] {
                Account& account = *books.account(user);
                for (PrepaidCard& card : account.cards)
                    if (card.status == PrepaidCard::fresh && card.programme == programme)
                        card.status = PrepaidCard::active;
                books.save(account);
            }})}};
}
}

PayMethods PayAreas::cards()
{
    return {
        {"GET account/cards", {list, PayMethod::SP}},
        {"PUT account/cards", {order, PayMethod::SPL}},
        {"GET account/cards/commission", {price, PayMethod::S}},
        {"GET account/cards/activate", {activationPage, PayMethod::SP}},
        {"GET account/cards/", {look, PayMethod::SP}},
        {"POST account/cards/", {act, PayMethod::SP}},
    };
}
