/*
 * Keeps the purchases of bans, buyouts and protection, and plays the residents who ban each other.
 * A purchase is made by order(), matched to a payment by payable(), marked by pay() and put into
 * force by start(). Whether it still holds is worked out from status and end time at each
 * question, so nothing has to run when it expires. While somebody is looking, a timer adds new
 * bans between residents.
 */
#include "bans/PaidBans.h"

#include "Bank.h"
#include "pay/Money.h"
#include "pay/PayRefusal.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QRandomGenerator>
#include <algorithm>

namespace {
constexpr qint64 day = 24 * 3600;
constexpr int firstFeud = 20'000;
constexpr int feudTime = 120'000;
constexpr auto currency = "EUR";

struct Price {
    const char* name;
    double amount; // for a day
};
constexpr Price protectionPrice {"protect", 0.5};
constexpr Price buyoutPrice {"remove", 1};
constexpr Price banPrice {"set", 2};
constexpr Price secretPrice {"setAsAnon", 3};

// The kind decides first, and incognito matters only for a ban. Three days cost 6 as an open ban
// and 9 as a secret one; 14 days of protection cost 7.
double priceOf(const PaidBan& purchase)
{
    const Price& price = purchase.kind == PaidBan::protection ? protectionPrice
        : purchase.kind == PaidBan::buyout                    ? buyoutPrice
        : purchase.incognito                                  ? secretPrice
                                                              : banPrice;
    return price.amount * purchase.days;
}

// The reason is kept as JSON text, such as {"id":9,"text":"Boring"}, and is passed on in that
// form.
QString reasonOf(int id, const QString& text)
{
    return QString::fromUtf8(QJsonDocument({{"id", id}, {"text", text}}).toJson(QJsonDocument::Compact));
}

QString person(int index) { return "u" + QString::number(2000 + index); }
}

PaidBans::PaidBans(Bank& bank, Journal& journal)
    : m_bank(bank)
    , m_purchases(journal, "paidBan")
{
    m_feuds.callOnTimeout([this] { quarrel(); });
}

void PaidBans::found()
{
    // Any stored purchase means that the world has begun already; without this check each call
    // would add the same five again.
    if (!m_purchases.empty())
        return;
    const qint64 now = World::now();
    const auto add = [&](PaidBan purchase, int daysAgo) {
        purchase.status = PaidBan::paid;
        PaidBan& made = order(std::move(purchase));
        // order() has stamped the present time, so both times are moved back and saved again. A
        // ban of 3 days made 1 day ago has 2 left, while the one of 1 day made 4 days ago is over
        // from the start.
        made.created = now - daysAgo * day;
        made.canceled = made.created + made.days * day;
        m_purchases.save(made);
    };
    add({.user = person(6), .payer = person(3), .days = 3, .reason = reasonOf(9, "Boring")}, 1);
    add({.user = person(9), .payer = "u1000", .days = 7, .reason = reasonOf(5, "Unreasonable")}, 2);
    add({.user = person(14), .payer = person(1), .days = 5, .reason = reasonOf(13, ""), .incognito = true}, 0);
    add({.user = person(12), .payer = person(8), .days = 1, .reason = reasonOf(16, "Just for fun")}, 4);
    add({.kind = PaidBan::protection, .user = person(4), .payer = person(4), .days = 14}, 0);
}

PaidBan& PaidBans::order(PaidBan purchase)
{
    purchase.uid = m_bank.world.newUid("");
    purchase.hash = World::random(24);
    purchase.created = World::now();
    // A provisional end, counted from the order. start() counts again from the moment it is
    // called, so no paid time is lost by paying late.
    purchase.canceled = purchase.created + purchase.days * day;
    return m_purchases.keep(std::move(purchase));
}

const PaidBan* PaidBans::inForce(const QString& user, const char* kind) const
{
    const qint64 now = World::now();
    // An expired purchase keeps the status "paid", which is why the end time has to be compared
    // too.
    for (const auto& [uid, purchase] : m_purchases)
        if (purchase.user == user && purchase.kind == kind && purchase.status == PaidBan::paid
            && purchase.canceled > now)
            return &purchase;
    return nullptr;
}

std::vector<const PaidBan*> PaidBans::all() const
{
    std::vector<const PaidBan*> result;
    for (const auto& [uid, purchase] : m_purchases)
        result.push_back(&purchase);
    return result;
}

std::vector<const PaidBan*> PaidBans::bans() const
{
    std::vector<const PaidBan*> result;
    // Bought-off and expired bans stay in this list; only unpaid orders are left out.
    for (const auto& [uid, purchase] : m_purchases)
        if (purchase.kind == PaidBan::ban && purchase.status != PaidBan::ordered)
            result.push_back(&purchase);
    std::ranges::sort(result, std::greater(), &PaidBan::created);
    return result;
}

// Three outcomes: null if the details are no JSON object, so that another kind of purchase may
// claim them; the purchase if hash, currency and amount fit; a PayRefusal for everything else. An
// object with an unknown hash is refused, not passed on.
PaidBan* PaidBans::payable(const QString& details, qint64 cents, const QString& paidIn)
{
    const QJsonDocument order = QJsonDocument::fromJson(details.toUtf8());
    if (!order.isObject())
        return nullptr; // not every purchase is of this kind
    for (auto& [uid, purchase] : m_purchases) {
        if (purchase.hash != order["payHash"].toString())
            continue;
        // The operation is set by pay(), so a second payment for the same purchase ends here.
        if (!purchase.operation.isEmpty())
            throw PayRefusal(PayRefusal::NoOrder, "This is paid already");
        // Both sides are whole cents, which avoids comparing fractions: a ban of 3 days must come
        // as exactly 600 in EUR.
        if (paidIn != currency || cents != std::llround(priceOf(purchase) * 100))
            throw PayRefusal(PayRefusal::WrongAmount);
        return &purchase;
    }
    throw PayRefusal(PayRefusal::NoOrder);
}

// Records the payment only. The purchase has no effect until start() sets its status.
void PaidBans::pay(PaidBan& purchase, const QString& operation)
{
    purchase.operation = operation;
    m_purchases.save(purchase);
}

void PaidBans::start(PaidBan& purchase)
{
    purchase.status = PaidBan::paid;
    purchase.canceled = World::now() + purchase.days * day;
    m_purchases.save(purchase);
    // Buyouts and protection start silently. The event gives the end in milliseconds, while the
    // record holds seconds.
    if (purchase.kind == PaidBan::ban)
        m_bank.sockets.toEverybody("paidBan",
            QJsonObject {{"id", purchase.uid.toInt()}, {"user", purchase.user}, {"payer", purchase.payer},
                {"reason", purchase.reason}, {"incognito", purchase.incognito},
                {"canceled", purchase.canceled * 1000}});
}

void PaidBans::end(PaidBan& ban)
{
    // The new status is enough to lift the ban, because inForce() accepts only "paid".
    ban.status = PaidBan::bought;
    m_purchases.save(ban);
    m_bank.sockets.toEverybody("paidUnban", QJsonObject {{"user", ban.user}, {"id", ban.uid.toInt()}});
}

void PaidBans::watch()
{
    // May be called at any time: a running timer is left alone, so repeated calls don't put off
    // the next feud.
    if (!m_feuds.isActive())
        m_feuds.start(firstFeud);
}

void PaidBans::quarrel()
{
    // Once no link has joined the group "que" the timer stops, and only watch() starts it again,
    // with the short first delay.
    const auto looks = [](const Link& link) { return link.groups.contains("que"); };
    if (std::ranges::none_of(m_bank.sockets.all(), looks))
        return m_feuds.stop();
    m_feuds.setInterval(feudTime);
    auto* chance = QRandomGenerator::global();
    // Picks from u2001 to u2019. The payer is u2000, who is therefore never his own victim.
    const QString victim = person(chance->bounded(1, 20));
    // A banned or protected victim means no feud this time; the next try comes with the next tick.
    if (inForce(victim, PaidBan::ban) || inForce(victim, PaidBan::protection))
        return;
    start(order({.user = victim,
        .payer = person(0),
        .days = 1 + chance->bounded(3),
        .reason = reasonOf(1 + chance->bounded(16), "")}));
}

QJsonObject PaidBans::show(const PaidBan& ban) const
{
    return {{"id", ban.uid.toInt()}, {"user_uid", ban.user}, {"payer_uid", ban.payer}, {"incognito", ban.incognito},
        {"days", ban.days}, {"reason", ban.reason}, {"amount", priceOf(ban)}, {"created", ban.created},
        {"updated", ban.created}, {"canceled", ban.canceled}, {"status", ban.status}};
}

QJsonObject PaidBans::prices()
{
    QJsonObject result;
    for (const Price& price : {protectionPrice, buyoutPrice, banPrice, secretPrice})
        result[price.name] = QJsonArray {price.amount, currency};
    return result;
}
