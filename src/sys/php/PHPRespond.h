#pragma once

#include "platform/Object.h"
#include "sys/php/PHPRequest.h"

#include <QJsonValue>

// What came of one API call.
struct PHPRespond {
    bool error = false;
    QString errorMsg {}; // PHP::NETWORK_ERROR, or the server's seven-character code, a blank and words
    QJsonValue data {}; // of a server error: the whole reply
    std::shared_ptr<Object> additionalData {}; // the caller's own, handed back untouched
    bool isPage = false; // of somebody on the way, in place of an answer

    // The bank has said nothing, so whoever needs the answer asks again.
    bool isNetworkError() const { return isPage || isUnreachable(); }
    // There was nobody at all, not even a page: only then is the user told that he has no connection.
    bool isUnreachable() const;

    // What the operation asked for; empty where the caller gave data of its own.
    const PHPRequest& request() const;

    // Lets go of everything before the record itself ends.
    void dispose() { *this = {}; }
};
