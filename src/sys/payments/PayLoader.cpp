/*
 * Carries a request from load() to its callback. What SentPayments is concerned with is stored
 * before it is sent; the rest is sent at once. The reply is judged, reported to SentPayments where
 * that applies, and then either given to PayAPIManager after a clock error or answered to the
 * handler. The table of open transfers ties these steps together, so that dispose() can stop a
 * request at either stage.
 */
#include "sys/payments/PayLoader.h"

#include "langs/Lang.h"
#include "platform/Clock.h"
#include "sys/auth/inThisSession.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/echo/echo.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PaySignature.h"
#include "sys/payments/SentPayments.h"
#include "utils/Convert.h"
#include "utils/Json.h"
#include "utils/formFields.h"

#include <QHash>
#include <QRandomGenerator>

namespace {
constexpr quint32 nonces = 4294967295;

// What is open, by the loader's number: the client's own number, or 0 until it leaves.
QHash<quint64, quint64>& transfers()
{
    static auto* open = new QHash<quint64, quint64>;
    return *open;
}

PayRespond failure(const QString& message, int code = -1)
{
    PayRespond respond;
    respond.error = true;
    respond.errorMsg = message;
    respond.errorCode = code;
    return respond;
}

// The server names its failures, and the grave ones by a code. What else bears an error's status, as what is no JSON,
// comes from somebody on the way, perhaps after the server has done it.
bool isAnswer(int status, const QJsonValue& data)
{
    // With status 404 an "error" field makes it an answer; with 502 it takes a "code", and "error"
    // alone is not enough. Below 400 whatever parses as JSON will do.
    constexpr int errors = 400;
    constexpr int serverErrors = 500;
    return !data.isUndefined()
        && (status < errors || Convert::isPresent(data[QLatin1String(status < serverErrors ? "error" : "code")]));
}

PayRespond read(const HttpClient::Reply& reply)
{
    const QJsonValue data = Json::parse(QString::fromUtf8(reply.body));
    if (!isAnswer(reply.status, data)) {
        echo("PayLoader", "read", "Json error", true);
        return failure(Lang::TEXT_SERVER_CANNT_RESPOND); // the user can do nothing with such a page
    }
    PayRespond respond;
    if (Convert::isPresent(data["error"])) {
        const QJsonValue code = data["code"];
        respond = failure(Convert::toText(data["error"]), Convert::isPresent(code) ? Convert::toInt32(code) : -1);
    }
    // Set after the branch above, which replaces the whole respond and would wipe the data.
    respond.data = data;
    return respond;
}

void answer(quint64 id, const PayRequest& request, PayRespond respond)
{
    respond.loader = id;
    respond.savedRequestData = request;
    if (request.callBack)
        request.callBack(respond);
}

void onPayReply(quint64 id, const PayRequest& request, const HttpClient::Reply& reply)
{
    PayRespond respond
        = reply.failed ? failure(Lang::TEXT_SERVER_CANNT_RESPOND, PayRespond::ERROR_CODE_NETWORK) : read(reply);
    // A refusal by the server brings data and so does not count as unanswered, nor does a request
    // that never left. What remains is a change whose outcome is unknown.
    respond.hasNoAnswer = request.changesSomething() && respond.error && respond.data.isNull() && !reply.neverLeft;
    respond.savedRequestData = request;
    // Comes before the clock branch, which returns early: SentPayments has to hear of that refusal
    // too.
    if (SentPayments::concerns(request))
        SentPayments::onAnswer(respond);
    // On this path the handler is not called here. A request without mayFollowClock gets the clock
    // error as its answer.
    if (respond.errorCode == PayRespond::ERROR_EXPIRED_TIMESTAMP && request.mayFollowClock)
        return PayAPIManager::correctClock(request);
    answer(id, request, respond);
}

HttpClient::Fields sign(const PayRequest& request, const PayServerConfig& server, double timeDifference)
{
    const qint64 time = Clock::unixMilliseconds() + qint64(timeDifference);
    // Two decimal texts joined without padding: time 1700000000000 and random 42 give
    // "170000000000042". The bound is exclusive.
    const QString nonce = QString::number(time) + QString::number(QRandomGenerator::system()->bounded(nonces));
    return PaySignature::sign(request.method, request.url, formFields(request.data), server, time, nonce);
}

void send(quint64 id, const PayRequest& request, const PayServerConfig& server, double timeDifference)
{
    const Answer<HttpClient::Reply> onReply
        = inThisSession([=](const HttpClient::Reply& reply) { onPayReply(id, request, reply); });
    // The lambdas copy the request and the server, since the caller's references may be gone by
    // the time they run. The fields are signed when HttpClient asks for them, so the time in the
    // signature is taken then.
    transfers()[id] = HttpClient::send(
        {
            .url = request.url,
            .method = request.method,
            .makeFields = [=] { return sign(request, server, timeDifference); },
            .leavesOnce = request.changesSomething(),
        },
        [=](const HttpClient::Reply& reply) {
            // Done outside the inThisSession() wrapper, so that the entry goes even if the wrapped
            // handler does not run.
            transfers().remove(id);
            onReply(reply);
        });
}
}

quint64 PayLoader::load(const PayRequest& request, const PayServerConfig& server, double timeDifference)
{
    static quint64 last = 0;
    const quint64 id = ++last;
    if (!NetworkManager::isConnected()) {
        // The handler runs before load() returns, so the caller does not know the number yet.
        answer(id, request, failure(Lang::noInternetConnection, PayRespond::ERROR_CODE_NETWORK));
        return id;
    }
    echo("PayLoader", "load", request.url + " -> " + QString::fromLatin1(request.method));
    if (SentPayments::concerns(request)) {
        // Marks the request as open while it is being stored, so that a dispose() in the meantime
        // is noticed below.
        transfers()[id] = 0;
        SentPayments::store(request, inThisSession([=](bool error) {
            if (!error && transfers().contains(id))
                return send(id, request, server, timeDifference);
            SentPayments::forget(request.callID); // it never left
            // remove() tells whether it was still open: after a storage error the handler gets its
            // answer, after a dispose() it hears nothing.
            if (transfers().remove(id))
                answer(id, request, failure(Lang::storageError));
        }));
    } else {
        send(id, request, server, timeDifference);
    }
    return id;
}

void PayLoader::dispose(quint64 id)
{
    // take() gives 0 both for an unknown number and for a request still being stored; neither has
    // a transfer to cancel.
    if (const quint64 transfer = transfers().take(id))
        HttpClient::cancel(transfer);
}
