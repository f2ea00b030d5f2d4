#include "sys/php/PHPLoader.h"

#include "Config.h"
#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "platform/Device.h"
#include "sys/auth/Auth.h"
#include "sys/crypter/Crypter.h"
#include "sys/echo/echo.h"
#include "sys/php/BaseServerLoader.h"
#include "sys/php/PHP.h"
#include "utils/Digest.h"
#include "utils/Json.h"
#include "utils/Urls.h"
#include "utils/formFields.h"

#include <QSet>

namespace {
constexpr qsizetype requestKeyLength = 32;

// Only what reads may reach the server twice.
bool changesSomething(const QJsonObject& data)
{
    static const QSet<QString> readers {
        "all", "botList", "channels", "hLatest", "isPaid", "latestToads", "locate", "serverTime"};
    const QString action = data["method"].toString().section('.', -1);
    return !readers.contains(action) && !action.contains(QLatin1String("get"), Qt::CaseInsensitive);
}

QString userAgent()
{
    const QString name = Auth::username();
    return Device::facts().userAgent + " | version=" + Config::VERSION + " | user=" + (name.isNull() ? "null" : name);
}
}

void PHPLoader::construct()
{
    static int count = 0;
    m_id = ++count;
}

bool PHPLoader::refuse(const Call& call) const
{
    const auto fail = [this, &call](const char* log, const char* message) {
        echo("PHPLoader", "load", log, true);
        BaseServerLoader::createRespond(
            {.refusal = message, .id = m_id, .additionalData = m_additionalData}, call.callBack);
        return true;
    };
    if (call.url.isEmpty())
        return fail("URL IS EMPTY", "local.01 NO METHOD PROVIDED");
    if (!call.data)
        return fail("DATA IS EMPTY", "local.02 NO DATA PROVIDED");
    if (!call.rawRespond && !call.data->contains("method"))
        return fail("NO METHOD IN DATA", "local.03 NO METHOD IN DATA PROVIDED");
    return false;
}

void PHPLoader::load(const Call& call)
{
    if (refuse(call) || m_busy)
        return;
    m_busy = true;
    m_call = call;
    m_session = Auth::key();
    m_userAgent = userAgent();
    echo("PHPLoader", "load",
        Urls::forLog(call.url) + "?method=" + (*call.data)["method"].toString()
            + " CRYPTED: " + (call.crypt ? "true" : "false"));

    if (call.crypt) {
        encipher();
        return;
    }
    Delayed::answer(1, [self = shared(this), run = m_run] {
        if (self->isWanted(run))
            self->send(formFields(*self->m_call.data));
    });
}

void PHPLoader::encipher()
{
    const auto self = shared(this);
    const QString seed = Digest::md5(Auth::key() + ' ' + QString::number(Clock::unixMilliseconds()));
    Crypter::cryptAsync(seed, Auth::key(), [self, run = m_run](const QString& cipher) {
        const QString key = cipher.left(requestKeyLength);
        Delayed::answer(1, [self, run, key] {
            if (!self->isWanted(run))
                return;
            // The server reads two symbols a character, so everything beyond ASCII is escaped.
            Crypter::cryptAsync(Json::writeAscii(*self->m_call.data), key, [self, run, key](const QString& body) {
                if (self->isWanted(run))
                    self->send({{"cdata", key + body}});
            });
        });
    });
}

void PHPLoader::send(const HttpClient::Fields& fields)
{
    const HttpClient::Request request {
        .url = m_call.url,
        .method = m_call.method,
        .fields = fields,
        .headers = m_call.headers + QList<QPair<QByteArray, QByteArray>> {{"User-Agent", m_userAgent.toUtf8()}},
        .leavesOnce = m_call.method != "GET" && changesSomething(*m_call.data),
    };
    m_transfer
        = HttpClient::send(request, [self = shared(this)](const HttpClient::Reply& reply) { self->onReply(reply); });
    m_call.data.reset();
}

void PHPLoader::onReply(const HttpClient::Reply& reply)
{
    m_transfer = 0;
    Delayed::answer(1, [self = shared(this), run = m_run, reply] {
        if (!self->isWanted(run))
            return;
        self->m_busy = false;
        const Call call = std::exchange(self->m_call, {});
        BaseServerLoader::createRespond(
            {
                .http = reply,
                .raw = call.rawRespond,
                .id = self->m_id,
                .session = self->m_session,
                .additionalData = self->m_additionalData,
            },
            call.callBack);
    });
    (reply.failed ? PHP::S_ERROR : PHP::S_COMPLETE).invoke();
}

void PHPLoader::dispose()
{
    ++m_run;
    m_busy = false;
    m_call = {};
    m_additionalData.reset();
    if (m_transfer)
        HttpClient::cancel(std::exchange(m_transfer, 0));
}
