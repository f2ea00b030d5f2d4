/*
 * Signs people in with a code for their phone: requestCode() keeps a code under the number,
 * verificationCall() repeats it, and checkCode() trades it for a session. The codes lie in the
 * bank between the calls, so a request must come first. Other methods give an app its current
 * session, end it or hand out settings.
 */
#include "Languages.h"
#include "Log.h"
#include "api/Areas.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QRandomGenerator>

namespace {
QString phoneOf(const Call& call)
{
    const QString phone = call.text("phone");
    // Text that is no number converts to 0 and so fails here as well.
    if (phone.size() < 7 || phone.size() > 15 || phone.toLongLong() <= 0)
        throw Refusal {"auth.08 Wrong phone number"};
    return phone;
}

QJsonValue serverTime(Call&) { return World::now(); }

QJsonValue locate(Call&) { return QJsonArray {"Switzerland", "CH", "CHE", "41"}; }

QJsonValue requestCode(Call& call)
{
    const QString phone = phoneOf(call);
    const QString fixed = call.bank.options.code;
    // The upper bound is excluded, so a drawn code runs from 100000 to 999999 and has six digits.
    const int drawn = QRandomGenerator::system()->bounded(100'000, 1'000'000);
    // A new request overwrites the code of this phone, so only the latest one counts.
    const QString code = call.bank.codes[phone] = fixed.isEmpty() ? QString::number(drawn) : fixed;
    Log::answer("code " + phone + " " + code);
    return QJsonObject {{"isCallable", true}};
}

QJsonValue verificationCall(Call& call)
{
    const QString phone = phoneOf(call);
    if (!call.bank.codes.contains(phone))
        throw Refusal {"sms..08 Request a code by SMS first"};
    Log::answer("code " + phone + " " + call.bank.codes[phone]);
    return true;
}

QJsonValue checkCode(Call& call)
{
    Bank& bank = call.bank;
    const QString phone = phoneOf(call);
    // A phone without a code yields empty text from value(), which an empty input would match;
    // hence the first test.
    if (call.text("code").isEmpty() || call.text("code") != bank.codes.value(phone))
        throw Refusal {"auth.02 Wrong code"};
    // A code works once; a second login needs a new request.
    bank.codes.remove(phone);
    User* known = bank.world.userByPhone(phone.toLongLong());
    User& user = known ? *known : bank.world.settle(phone.toLongLong());
    QJsonObject session = bank.wire.session(user, bank.world.newSession(user.uid));
    // The pointer dates from before settle(), so null still tells that the user was created by
    // this very call.
    session["newUser"] = session["firstInstall"] = !known;
    return session;
}

QJsonValue getCurrentUser(Call& call) { return call.bank.wire.session(call.me(), call.key); }

QJsonValue logout(Call& call)
{
    call.bank.world.endSession(call.key);
    return true;
}

QJsonValue accept(Call&) { return true; }

QJsonValue getConfig(Call&)
{
    QStringList codes = Options::referralCodes();
    // Changes a copy: "ABCDEF" is shown as "ABC-DEF", while the shared list stays without hyphens.
    for (QString& code : codes)
        code.insert(3, '-');
    const QJsonObject config {
        {"msgsCount", 10}, {"chatsCount", 10}, {"MAIN_API", "api_europe"}, {"refCodes", codes.join(", ")}};
    // The settings go out as JSON text inside the answer, not as an object.
    return QString::fromUtf8(QJsonDocument(config).toJson(QJsonDocument::Compact));
}

QJsonValue getLanguageHashes(Call& call) { return Languages::list(call.bank.options); }
}

Methods Areas::auth()
{
    return {
        {"auth.serverTime", serverTime},
        {"geo.locate", locate},
        {"auth.requestCode", requestCode},
        {"sms.verificationCall", verificationCall},
        {"auth.checkCode", checkCode},
        {"auth.getCurrentUser", getCurrentUser},
        {"auth.logout", logout},
        {"auth.setToken", accept},
        {"config.get", getConfig},
        {"outTool.getLHashes", getLanguageHashes},
    };
}
