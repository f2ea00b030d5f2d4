/*
 * Answers the requests that apps send to one payments house. answer() splits off the clock and the
 * pages; run() takes the rest: it finds the method, counts the call, checks client, signature and
 * time, and hands a request with a new nonce to perform(), which admits the caller and does the
 * work. A PayRefusal thrown on this way becomes a reply with its code and words. Sessions, wrong
 * passwords and replies by nonce are kept in the server from one request to the next.
 */
#include "pay/PayServer.h"

#include "Bank.h"
#include "Log.h"
#include "pay/PayCall.h"
#include "pay/Signature.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <algorithm>

namespace {
constexpr int clockTolerance = 300;
constexpr int passwordsInARow = 5;
constexpr int passwordPause = 60;

const PayMethods& methods()
{
    static const PayMethods all = [] {
        PayMethods result;
        // Keys must differ between the areas, as insert() lets a later area replace the method of
        // an earlier one.
        for (const PayMethods& area : {PayAreas::session(), PayAreas::account(), PayAreas::transfers(),
                 PayAreas::deposits(), PayAreas::history(), PayAreas::cards(), PayAreas::ownCards()})
            result.insert(area);
        return result;
    }();
    return all;
}

// Replies may be bare values, which a JSON document cannot be.
HttpReply replyOf(const QJsonValue& value)
{
    // The value is wrapped in an array and the brackets are cut off again: ["ok"] becomes "ok".
    return {.body = QJsonDocument(QJsonArray {value}).toJson(QJsonDocument::Compact).sliced(1).chopped(1)};
}

// These tell an app how its user and his account stand. Others answer what no app should ask for.
const QSet<int> tidings {PayRefusal::NoSession, PayRefusal::NeedsPassword, PayRefusal::OldPassword,
    PayRefusal::TooManyPasswords, PayRefusal::Blocked, PayRefusal::NotApproved, PayRefusal::NotEnough,
    PayRefusal::Limited, PayRefusal::NoAccount, PayRefusal::WrongPassword, PayRefusal::WeakPassword,
    PayRefusal::WrongCode, PayRefusal::AbovePaymentLimit, PayRefusal::AboveDayLimit, PayRefusal::NoCards,
    PayRefusal::WrongDigits, PayRefusal::NotVerified};

HttpReply refuse(const QString& path, const PayRefusal& refusal)
{
    // Staged refusals and the tidings above belong to normal use and stay out of the log.
    if (!refusal.isExpected && !tidings.contains(refusal.code))
        Log::refused("PAY " + path, QString::number(refusal.code) + ' ' + refusal.words);
    return replyOf(QJsonObject {{"error", refusal.words}, {"code", refusal.code}});
}

// What is named in full stands before what only begins alike.
PayMethods::const_iterator locate(const QString& name)
{
    const auto exact = methods().find(name);
    if (exact != methods().end())
        return exact;
    // Keys are sorted, so of two that fit, the shorter is found first. base() leads from the key
    // iterator back to one of the map, and the end stays the end.
    return std::find_if(methods().keyBegin(), methods().keyEnd(), [&](const QString& known) {
        return known.endsWith('/') && name.startsWith(known);
    }).base();
}
}

PayServer::PayServer(Bank& bank, const PayHouse& house, const PayKeys& keys)
    : books(bank.world, bank.journal, house)
    , m_bank(bank)
    , m_keys(keys)
{
}

QString PayServer::open(const QString& user)
{
    // Symbols that must be encoded on their way show who forgets it.
    const QString id = World::random(20) + "+/" + World::random(8) + "==";
    m_sessions[id] = {.user = user};
    return id;
}

PaySession* PayServer::session(const QString& id)
{
    const auto found = m_sessions.find(id);
    return found == m_sessions.end() ? nullptr : &found->second;
}

// Counts by account, so a new session does not start afresh. Wrong tries 1 to 4 get WrongPassword;
// the 5th gets TooManyPasswords, sets the count back to 0 and starts a pause of 60 seconds, in
// which even the right password is refused.
void PayServer::checkPassword(Account& account, const QString& password)
{
    Attempts& made = m_attempts[account.uid];
    if (made.until > World::now())
        throw PayRefusal(PayRefusal::TooManyPasswords);
    if (World::digestOf(password) == account.password) {
        made = {};
        return;
    }
    if (++made.wrong < passwordsInARow)
        throw PayRefusal(PayRefusal::WrongPassword);
    made = {.until = World::now() + passwordPause};
    throw PayRefusal(PayRefusal::TooManyPasswords);
}

// Under all names by which the console may know the call.
QStringList PayServer::count(const QString& verb, const QSet<QString>& paths)
{
    // GET and time.php at the house swiss give time.php, GET:time.php, swiss/time.php and
    // GET:swiss/time.php. The paths are a set, so a path that equals its place is counted once.
    QStringList names;
    for (const QString& name : paths)
        for (const QString& house : {QString(), books.house.name + '/'})
            names << house + name << verb + ':' + house + name;
    m_bank.faults.takeLate(names);
    for (const QString& name : names)
        ++m_bank.calls[name];
    return names;
}

HttpReply PayServer::answer(const HttpRequest& request, const QString& path)
{
    // Stands before the check of signature and time, so an app whose clock is wrong can still ask
    // for the time. checkFrame() shifts its clock by the same payClock, so both agree.
    if (path == "api/time.php") {
        HttpReply time {.body = QByteArray::number(World::now() + m_bank.faults.payClock), .type = "text/plain"};
        time.way = m_bank.faults.takeWay(count("GET", {"time.php"}));
        return time;
    }
    if (path.startsWith("pages/"))
        return showPage(request, path.section('/', 1));
    return run(request, path.section('/', 1));
}

HttpReply PayServer::run(const HttpRequest& request, const QString& path)
{
    const QString verb = QString::fromLatin1(request.verb);
    const auto method = locate(verb + ' ' + path);
    // The method's key without the verb. With a key GET account/cards/ and the path
    // account/cards/31, place is account/cards/ and the id below is 31. For an exact or unknown
    // method the id is empty.
    const QString place = method == methods().end() ? path : method.key().section(' ', 1);
    const QStringList names = count(verb, {path, place});
    Log::note("PAY " + books.house.name + ' ' + verb + ' ' + path);

    PayCall call {.bank = m_bank, .server = *this, .fields = request.verb == "GET" ? request.query : request.form()};
    call.id = path.mid(place.size());
    HttpReply reply;
    try {
        // Comes before the look at the nonce, and its refusals are not kept, so a request that
        // fails here uses up no nonce.
        checkFrame(request, call.fields);
        const QString nonce = call.text("_api_nonce");
        if (const auto first = m_replies.find(nonce); first != m_replies.end()) {
            Log::refused("PAY " + path, "repeated");
            return first->second;
        }
        // A request that comes twice gets the first reply again and does its work once. perform()
        // catches refusals itself, so these are kept as well. The copy is made before way is set,
        // so a repeated reply goes out without a staged one.
        reply = m_replies[nonce] = perform(method == methods().end() ? nullptr : &*method, call, names);
    } catch (const PayRefusal& refusal) {
        reply = refuse(path, refusal);
    }
    reply.way = m_bank.faults.takeWay(names);
    return reply;
}

HttpReply PayServer::perform(const PayMethod* method, PayCall& call, const QStringList& names)
{
    try {
        // Staged faults go before admission and even before the test for a method, so they work
        // for paths that no area has. The text is split at its first space: 3003 No money gives
        // the code 3003 and the words No money.
        if (const auto error = Faults::take(m_bank.faults.errors, names)) {
            PayRefusal refusal(error->section(' ', 0, 0).toInt(), error->section(' ', 1));
            refusal.isExpected = true;
            throw refusal;
        }
        if (const auto data = Faults::take(m_bank.faults.answers, names))
            return replyOf(*data);
        if (!method)
            throw PayRefusal(PayRefusal::NoMethod);
        admit(call, method->needs);
        return replyOf(method->work(call));
    } catch (const PayRefusal& refusal) {
        return refuse(names.first(), refusal);
    }
}

void PayServer::checkFrame(const HttpRequest& request, const HttpRequest::Fields& fields) const
{
    if (fields["_api_client_id"] != m_keys.clientId)
        throw PayRefusal(PayRefusal::WrongClient);
    // The wire's address ends in a slash, on which address() relies, and that slash is dropped
    // before the request's own address follows.
    const QString address = m_bank.wire.address.chopped(1) + QString::fromLatin1(request.address);
    if (fields["_api_signature"] != Signature::of(request, address, fields, m_keys.clientSecret))
        throw PayRefusal(PayRefusal::WrongSignature);
    const qint64 now = World::now() + m_bank.faults.payClock;
    // A gap of 300 seconds passes in both directions, 301 does not. A missing timestamp counts as
    // 0 and is refused.
    if (std::abs(fields["_api_timestamp"].toLongLong() - now) > clockTolerance)
        throw PayRefusal(PayRefusal::WrongTime);
}

// The needs are bits: SP is 1 + 2 + 4 = 7 and asks for session, standing and password. The session
// comes first, as the other tests read it or its holder. A method without Session gets neither, so
// it must not call account() or user().
void PayServer::admit(PayCall& call, int needs)
{
    if (!(needs & PayMethod::Session))
        return;
    // Decoding leaves a plain + as it is, so an id is found whether its symbols arrive plain or
    // still encoded.
    call.session = session(QString::fromUtf8(QByteArray::fromPercentEncoding(call.text("session_id").toUtf8())));
    call.holder = call.session ? books.account(call.user()) : nullptr;
    // A user without an account at this house gets the same answer as one without a session.
    if (!call.holder)
        throw PayRefusal(PayRefusal::NoSession);
    // The cast picks the constructor that takes the words from the table. This test stands before
    // the password, so a blocked user is told so and not asked for one.
    if ((needs & PayMethod::Standing) && call.account().refusal != 0)
        throw PayRefusal(PayRefusal::Code(call.account().refusal));
    if ((needs & PayMethod::Password) && !call.session->password)
        throw PayRefusal(PayRefusal::NeedsPassword);
    if ((needs & PayMethod::Freedom) && call.account().limited)
        throw PayRefusal(PayRefusal::Limited);
}
