/*
 * Runs a round for a list: the stored copy is shown first if none is held yet, then the server is
 * asked with the hash of what is held. Its reply either leaves the list as it is or replaces list
 * and hash, in memory and in the store. FreshRequest decides when a round starts and which answers
 * still count.
 */
#include "sys/store/PublishedList.h"

#include "sys/auth/inThisSession.h"
#include "sys/store/Store.h"
#include "utils/Convert.h"

#include <algorithm>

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
        // Another round may have brought the server's list meanwhile, and the stored one must not
        // replace it.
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
    // Told before build() and onEnd(), so that they find the request no longer under way.
    answered(FreshRequest::endOf(respond));
    const QJsonValue list = respond.error ? QJsonValue() : listIn(respond.data);
    if (!isList(list)) {
        // Something came that is no list: the hash is dropped, so the next round asks without one.
        // Null keeps the hash.
        if (Convert::isPresent(list))
            keepHash({});
        return onEnd(respond.error ? End::Failed : End::Unchanged);
    }
    m_isHeld = true;
    const auto isSoundPart = [](const QJsonValue& part) { return !Convert::isPresent(part) || isSound(part); };
    // A list with a record lacking its uid is still shown and stored, but with an empty hash, so
    // the next round does not ask with the hash of a damaged list.
    keepHash(std::ranges::all_of(partsOf(list), isSoundPart) ? Convert::toText(respond.data["hash"]) : QString());
    keep(list);
    build(list, false);
    onEnd(End::Changed);
}

bool PublishedList::isList(const QJsonValue& value) const
{
    return std::ranges::any_of(partsOf(value), &Convert::isList);
}

void PublishedList::keep(const QJsonValue& list) const { Store::save(m_listKey, list); }

void PublishedList::keepHash(const QString& hash)
{
    m_hash = hash;
    Store::save(m_hashKey, hash);
}

bool PublishedList::isSound(const QJsonValue& list)
{
    const auto hasSubject = [](const QJsonValue& record) { return !Convert::toText(record["uid"]).isEmpty(); };
    // An empty list is sound.
    return Convert::isList(list) && std::ranges::all_of(Convert::toList(list), hasSubject);
}
