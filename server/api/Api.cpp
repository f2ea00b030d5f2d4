/*
 * Answers a request in a fixed order: payments look first, then GET fetches files, statistics are
 * merely acknowledged, and the rest goes to a method from the table. run() fills the Call, applies
 * arranged faults, checks the session and calls the handler. A Refusal thrown at any of these
 * steps travels up to answer(), which wraps it in the same form as a result.
 */
#include "api/Api.h"

#include "Log.h"
#include "api/Areas.h"

#include <QElapsedTimer>
#include <QJsonDocument>
#include <QSet>

namespace {
// These run without a session; run() makes one more exception for "report.add".
const QSet<QString> forGuests {"auth.serverTime", "geo.locate", "auth.requestCode", "auth.checkCode",
    "sms.verificationCall", "outTool.getLHashes"};
const QSet<QString> readable {
    "chat.setAvatar", "profile.saveAvatar", "profile.getOrbifynGallery", "files.savePublicImage"};
const QSet<QString> statistics {"/save", "/vidid"};

// Errors are told in the body, and the HTTP status is left at its default. An empty error text
// means success; 1500 milliseconds become a respondTime of 1.5.
HttpReply wrap(const QString& error, const QJsonValue& data, qint64 milliseconds)
{
    const QJsonObject status {
        {"error", !error.isEmpty()}, {"errorMsg", error}, {"respondTime", double(milliseconds) / 1000}};
    return {.body = QJsonDocument({{"status", status}, {"data", data}}).toJson(QJsonDocument::Compact)};
}

QJsonObject fieldsOf(const HttpRequest::Fields& form)
{
    QJsonObject result;
    for (auto field = form.begin(); field != form.end(); ++field)
        result[field.key()] = field.value();
    return result;
}
}

Api::Api(Bank& bank)
    : m_bank(bank)
{
    // All areas share one table, so a method name must be unique across them.
    for (const Methods& area : {Areas::auth(), Areas::profiles(), Areas::contacts(), Areas::chats(), Areas::channels(),
             Areas::files(), Areas::referral(), Areas::administration(), Areas::questions(), Areas::paidBans(),
             Areas::calls(), Areas::others()})
        m_methods.insert(area);
}

HttpReply Api::answer(const HttpRequest& request)
{
    if (auto reply = m_bank.payments.answer(request))
        return *std::move(reply);
    if (request.verb == "GET")
        return m_bank.faults.hasFiles ? Areas::download(m_bank, request) : HttpReply {.status = 503};
    if (statistics.contains(request.path))
        return wrap({}, true, 0);

    QElapsedTimer timer;
    timer.start();
    // Declared before the try block, because takeWay() needs the method name after a refusal too.
    // It is still empty when the request could not be opened.
    Call call {.bank = m_bank};
    HttpReply reply;
    try {
        const QJsonValue data = run(call, request);
        reply = wrap({}, data, timer.elapsed());
    } catch (const Refusal& refusal) {
        reply = wrap(refusal.text, refusal.data, timer.elapsed());
    }
    reply.way = m_bank.faults.takeWay({call.method});
    return reply;
}

QJsonObject Api::open(const HttpRequest& request, QList<HttpRequest::Part>& parts) const
{
    // Fields of the address come first, so a part of the same name replaces them. Parts with a
    // file name go to the handler as bytes, not as fields.
    if (request.isMultipart()) {
        QJsonObject fields = fieldsOf(request.query);
        for (const HttpRequest::Part& part : request.parts()) {
            if (part.fileName.isEmpty())
                fields[part.name] = QString::fromUtf8(part.bytes);
            else
                parts.append(part);
        }
        return fields;
    }
    const HttpRequest::Fields form = request.form();
    if (!form.contains("cdata")) {
        if (!readable.contains(form["method"]))
            throw Refusal {"core.05 Only enciphered requests"};
        return fieldsOf(form);
    }
    const auto text = m_bank.cipher.openRequest(form["cdata"]);
    // Text that could not be deciphered becomes empty, which is no JSON object, so it ends in the
    // same refusal as broken JSON.
    const QJsonDocument json = QJsonDocument::fromJson(text.value_or(QString()).toUtf8());
    if (!json.isObject())
        throw Refusal {"core.05 Request damaged"};
    // Only noted: the request is still served.
    if (readable.contains(json["method"].toString()))
        Log::refused(json["method"].toString(), "expected as plain fields");
    return json.object();
}

QJsonValue Api::run(Call& call, const HttpRequest& request)
{
    try {
        call.fields = open(request, call.parts);
        call.method = call.text("method");
        call.key = call.text("key");
        m_bank.faults.takeLate({call.method});
        ++m_bank.calls[call.method];
        Log::note("HTTP " + call.method);
        // Arranged errors and answers come before the look into the table and the session check,
        // so they also work for unknown methods and without a login.
        if (const auto error = Faults::take(m_bank.faults.errors, {call.method}))
            throw Refusal {.text = *error, .isExpected = true};
        if (const auto data = Faults::take(m_bank.faults.answers, {call.method}))
            return *data;
        if (!m_methods.contains(call.method))
            throw Refusal {"core.06 No method"};
        // The crash report names its sender itself and comes without a key.
        call.caller = m_bank.world.userBySession(call.key);
        // A key of more than 20 characters passes for that of an ended session; a missing or
        // shorter one is logged as an unexpected refusal.
        if (!call.caller && !forGuests.contains(call.method) && call.method != "report.add")
            // A session may end while one of its requests is on its way.
            throw Refusal {.text = "core.02 Session expired", .isExpected = call.key.size() > 20};
        return m_methods[call.method](call);
    } catch (const Refusal& refusal) {
        if (!refusal.isExpected)
            Log::refused("HTTP " + call.method, refusal.text);
        // Logged here, where the method is known, and thrown on so that answer() can wrap it.
        throw;
    }
}
