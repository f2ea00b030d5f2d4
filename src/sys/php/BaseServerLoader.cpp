#include "sys/php/BaseServerLoader.h"

#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/echo/echo.h"
#include "sys/overlays/Overlays.h"
#include "sys/php/PHP.h"
#include "sys/ws/WS.h"
#include "utils/Convert.h"
#include "utils/Json.h"

#include <QJsonObject>
#include <QRegularExpression>

#include <optional>

namespace {
constexpr qsizetype shownOfNonsense = 200;

// A reply that was cut off may begin with the keys of the session or of a chat, and goes to alerts and logs.
QString startOf(const QString& nonsense)
{
    static const QRegularExpression keys(R"(((?:auth|security)Key"\s*:\s*")[^"]*)");
    return QString(nonsense).replace(keys, "\\1").left(shownOfNonsense);
}

PHPRespond failure(const QString& message, const QJsonValue& data = {})
{
    return {.error = true, .errorMsg = message, .data = data};
}

// The server itself speaks JSON. Any other page comes from somebody on the way, such as a hotel's login, or from a
// server that is starting. Who finds a request too large will do so again.
bool isAnswer(const HttpClient::Reply& reply, const QJsonValue& content)
{
    constexpr int tooLarge = 413;
    constexpr int serverErrors = 500;
    return reply.status == tooLarge || (!reply.failed && reply.status < serverErrors && !content.isUndefined());
}

// "core.02 words" -> "02"; null for any other error.
QString endOfSession(const QString& error)
{
    static const QStringList codes = {"01", "02", "03", "04", "08", "09"};
    const QString code = error.mid(5, 2);
    return error.startsWith("core", Qt::CaseInsensitive) && codes.contains(code) ? code : QString();
}

void endSession(const QString& code, const QString& words)
{
    // An alert that finds a dialog open is dropped. Only the one that tells this already may stay.
    Overlays::uncoverAll();
    if (!Auth::isExpired() && DialogManager::hasOpenedDialog)
        DialogManager::closeDialog();
    Auth::setExpired(true);
    DialogManager::alert({
        .title = "Error!",
        .text = words,
        .callback = [code] { Auth::clearAuthorization(code); },
    });
}

std::optional<qint64>& silentSince()
{
    static auto* since = [] {
        WS::S_CONNECTED.add(+[] { silentSince().reset(); }); // nobody was asked without a network
        return new std::optional<qint64>;
    }();
    return *since;
}

void noteSilence(bool isSilent)
{
    if (!isSilent)
        silentSince().reset();
    else if (!silentSince())
        silentSince() = Clock::now();
}

PHPRespond parse(const BaseServerLoader::Reply& reply, const QString& log)
{
    const HttpClient::Reply& http = reply.http;
    const QString text = QString::fromUtf8(http.body);
    const QJsonValue whole = reply.raw ? QJsonValue(text) : Json::parse(text);
    const bool isLost = !isAnswer(http, whole);
    if (!reply.refusal.isEmpty() || (isLost && http.failed)) {
        echo(log, "createRespond", "Network error", true);
        return failure(http.failed ? PHP::NETWORK_ERROR : reply.refusal);
    }
    if (isLost || whole.isUndefined()) {
        echo(log, "createRespond", "Json error", true);
        return {.error = true, .errorMsg = "Json error:  " + startOf(text), .isPage = isLost};
    }
    if (reply.raw) {
        echo(log, "createRespond", "Raw respond");
        return {.data = whole};
    }
    const QJsonValue status = whole["status"];
    if (status.isUndefined()) {
        echo(log, "createRespond", "No status object", true);
        return failure("No status object", whole);
    }
    if (status["error"].isUndefined()) {
        echo(log, "createRespond", "No proper status object", true);
        return failure("No proper status object, no error", whole);
    }
    if (Convert::truthy(status["error"])) {
        const QString message = status["errorMsg"].toString("");
        echo(log, "createRespond", message, true);
        return failure(message, whole);
    }
    if (whole["data"].isUndefined()) {
        echo(log, "createRespond", "No data object", true);
        return failure("No data object");
    }
    const double respondTime = status["respondTime"].toDouble();
    if (respondTime > 1)
        echo(log, "createRespond", "respondTime: " + Convert::numberText(respondTime));
    return {.data = whole["data"]};
}
}

void BaseServerLoader::createRespond(const Reply& reply, const Answer<PHPRespond>& callBack)
{
    const QString log = QStringLiteral("PHPLoader (%1)").arg(reply.id);
    PHPRespond respond = parse(reply, log);
    if (reply.refusal.isEmpty())
        noteSilence(respond.isNetworkError());
    if (!callBack)
        return;
    respond.additionalData = reply.additionalData;
    // A late answer to a session that has ended must not end the next one.
    const bool isCurrent = reply.session == Auth::key();
    if (const QString code = endOfSession(respond.errorMsg); isCurrent && !code.isNull())
        endSession(code, respond.errorMsg.mid(8));
    Delayed::answer(1, [callBack, respond] { callBack(respond); });
}

double BaseServerLoader::silence() { return silentSince() ? double(Clock::now() - *silentSince()) / 1000 : 0; }
