#include "Bank.h"
#include "pay/PayCall.h"

#include <QJsonArray>
#include <QJsonObject>
#include <QRandomGenerator>

// Cards of other banks that the customer has named.
namespace {
constexpr auto code = "12345";
constexpr auto amount = "1.23"; // of the payment that proves a card

QJsonObject show(const OwnCard& card)
{
    const QString words = card.status.toLower();
    return {{"uid", card.uid}, {"number", card.number}, {"ccy", card.currency}, {"status", card.status},
        {"status_name", words.left(1).toUpper() + words.mid(1)}, {"type", card.type}, {"valid", card.valid}};
}

OwnCard& named(PayCall& call)
{
    OwnCard* card = call.account().ownCard(call.text("card_uid"));
    if (!card)
        throw PayRefusal(PayRefusal::NoOwnCard);
    return *card;
}

QJsonValue list(PayCall& call)
{
    if (call.account().ownCards.empty())
        throw PayRefusal(PayRefusal::NoCards);
    QJsonArray cards;
    for (const OwnCard& card : call.account().ownCards)
        cards.append(show(card));
    return cards;
}

QJsonValue add(PayCall& call)
{
    Books& books = call.books();
    const User& user = call.user();
    return QJsonObject {{"url",
        call.server.address({.kind = "add_card",
            .heading = "Add a card",
            .text = "Your card 411111******0042 will be added.",
            .user = user.uid,
            .mark = "&success=true",
            .lasting = true,
            .work = [&books, &user] {
                Account& account = *books.account(user);
                account.ownCards.push_back(
                    {"k" + World::random(8), "411111******0042", "EUR", OwnCard::unverified, "Debit", "09/31"});
                books.save(account);
            }})}};
}

QJsonValue verify(PayCall& call)
{
    OwnCard& card = named(call);
    if (call.text("code") != code && call.text("amount") != amount)
        throw PayRefusal(PayRefusal::NotVerified);
    card.status = OwnCard::verified;
    call.books().save(call.account());
    return true;
}

QJsonValue remove(PayCall& call)
{
    const QString uid = named(call).uid;
    std::erase_if(call.account().ownCards, [&](const OwnCard& card) { return card.uid == uid; });
    call.books().save(call.account());
    return true;
}
}

PayMethods PayAreas::ownCards()
{
    return {
        {"GET money/cards", {list, PayMethod::SP}},
        {"PUT money/cards", {add, PayMethod::SP}},
        {"POST money/cards", {verify, PayMethod::SP}},
        {"DELETE money/cards", {remove, PayMethod::SP}},
    };
}
