/*
 * Gathers the parts of a language pack into one object, each request starting after the part
 * before has come. One failed part ends the load with onError, and what was gathered is not
 * delivered.
 */
#include "langs/SimpleDataLoader.h"

#include "Config.h"
#include "platform/HttpClient.h"
#include "utils/Convert.h"
#include "utils/Json.h"
#include "utils/Urls.h"

#include <QRandomGenerator>

SimpleDataLoader::SimpleDataLoader(const QString& language, Answer<QJsonObject> onLoaded, Answer<> onError)
    : m_language(language)
    , m_onLoaded(std::move(onLoaded))
    , m_onError(std::move(onError))
{
}

void SimpleDataLoader::loadNext()
{
    // Taken from the end: "refCodes" comes first, "mobile" last.
    const QString part = m_parts.takeLast();
    const QString address
        = Config::URL_PHP_CORE_SERVER_FILE() + "out/mvx_lang/" + part + '/' + Urls::encode(m_language) + ".json";
    // The number keeps old texts in caches away.
    const HttpClient::Request request {
        .url = Urls::build(address, {{"v", Convert::numberText(QRandomGenerator::global()->generateDouble())}})};
    // The captured reference keeps the loader alive until the reply, even if its owner lets go.
    m_request = HttpClient::send(request, [this, keep = Object::shared(this), part](const HttpClient::Reply& reply) {
        onPart(part, reply.isGood() ? Json::parse(QString::fromUtf8(reply.body)) : QJsonValue::Undefined);
    });
}

void SimpleDataLoader::onPart(const QString& part, const QJsonValue& texts)
{
    if (texts.isUndefined()) {
        m_onError();
        return;
    }
    m_pack.insert(part, texts);
    if (m_parts.isEmpty())
        m_onLoaded(m_pack);
    else
        loadNext();
}

void SimpleDataLoader::disable()
{
    // Emptying both answers also drops whatever objects they hold.
    HttpClient::cancel(m_request);
    m_onLoaded = {};
    m_onError = {};
}
