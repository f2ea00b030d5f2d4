#pragma once

#include "platform/Callback.h"
#include "platform/HttpClient.h"
#include "sys/php/PHPRespond.h"

// Reads what the API answers, whichever way the request went.
class BaseServerLoader {
public:
    struct Reply {
        QString refusal {}; // of a request that never left
        HttpClient::Reply http {};
        bool raw = false; // hand the text over as it is
        int id = 0; // of the loader, for the log
        QString session {}; // the key that the request ran under
        std::shared_ptr<Object> additionalData {};
    };

    // The answer comes a frame later. Some errors end the session, but only when somebody waits for the
    // answer.
    static void createRespond(const Reply& reply, const Answer<PHPRespond>& callBack);

    // For how many seconds the bank has said nothing, though it was asked.
    static double silence();
};
