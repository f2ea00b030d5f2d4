#include "sys/store/PublishedList.h"

#include "sys/auth/inThisSession.h"
#include "sys/store/Store.h"
#include "utils/Convert.h"

#include <QJsonArray>
#include <QJsonObject>

#include <algorithm>

namespace {
bool isList(const QJsonValue& value) { return value.isArray() || value.isObject(); }
}

void PublishedList::load()
{
    if (!m_request)
        m_request.emplace([this](const FreshRequest::Answered& answered) { start(answered); });
    m_request->renew();
}

void PublishedList::start(const FreshRequest::Answered& answered)
{
    if (m_isHeld)
        return askServer(answered);
    Store::load(m_listKey, inThisSession([=, this](const QJsonValue& list, bool error) {
        if (!error && isList(list))
            loadHash(list, answered);
        else
            askServer(answered);
    }));
}

void PublishedList::loadHash(const QJsonValue& list, const FreshRequest::Answered& answered)
{
    Store::load(m_hashKey, inThisSession([=, this](const QJsonValue& hash) {
        if (!m_isHeld) {
            m_isHeld = true;
            m_hash = Convert::toText(hash);
            build(list, true);
        }
        askServer(answered);
    }));
}

void PublishedList::askServer(const FreshRequest::Answered& answered)
{
    if (!answered)
        return;
    if (hasNews())
        m_hash = QString();
    ask([=, this](const PHPRespond& respond) { onReply(respond, answered); }, m_hash);
}

void PublishedList::onReply(const PHPRespond& respond, const FreshRequest::Answered& answered)
{
    if (!answered)
        return;
    answered(FreshRequest::endOf(respond));
    const QJsonValue list = respond.error ? QJsonValue() : listIn(respond.data);
    if (!isList(list))
        return onEnd(respond.error ? End::Failed : End::Unchanged);
    m_isHeld = true;
    m_hash = isSound(list) ? Convert::toText(respond.data["hash"]) : QString();
    Store::save(m_hashKey, m_hash);
    keep(list);
    build(list, false);
    onEnd(End::Changed);
}

void PublishedList::keep(const QJsonValue& list) const { Store::save(m_listKey, list); }

bool PublishedList::isSound(const QJsonValue& list)
{
    const auto hasSubject = [](const QJsonValue& record) { return !Convert::toText(record["uid"]).isEmpty(); };
    const QJsonArray records = list.toArray();
    // Some lists come in several parts.
    const QJsonObject parts = list.toObject();
    return std::all_of(records.begin(), records.end(), hasSubject)
        && std::all_of(
            parts.begin(), parts.end(), [](const QJsonValue& part) { return !part.isArray() || isSound(part); });
}
