#pragma once

#include <QString>

// The session that the user has left. Until the server knows, it lives on there and sends its notifications to this
// phone, so the server is told with each connection until it has heard.
class EndedSession {
public:
    static void init();
    static void tellServer(const QString& sessionKey);

    static constexpr const char* KEPT = "ended_session"; // in the key store
};
