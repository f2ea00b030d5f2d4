#pragma once

#include "support/ServerTest.h"

// The whole app against the local server, as a person uses it.
class AppTest : public ServerTest {
protected:
    // Until the login screen, or the home screen when there is a stored session.
    void start();
    // From the login screen to the chats of the home screen. What the user has there follows from his number's end.
    void signIn(const QString& phone = QLatin1String(LocalServer::demoPhone));

private:
    std::shared_ptr<Object> m_main {};
};
