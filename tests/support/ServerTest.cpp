/*
 * Signs a user in by phone number and lets held-back replies through, each time waiting until the
 * app has caught up.
 */
#include "support/ServerTest.h"

#include "platform/HttpClient.h"
#include "sys/auth/Auth.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/dialogManager/DialogManager.h"

#include <cmath>

void ServerTest::sendCode(const QString& phone)
{
    // Static, because the listener is a plain function and can't capture a local.
    static bool asked;
    asked = false;
    Auth::S_GET_SMS_CODE_RESPOND.add(+[](bool error) { asked = !error; });
    // The difference is NaN until the server's time is known.
    ASSERT_TRUE(untilTrue([] { return !std::isnan(NetworkManager::timeDifference()); }));
    Auth::authorize_requestCode(phone);
    ASSERT_TRUE(untilTrue([] { return asked; }));
    DialogManager::closeDialog(); // that a code is on its way
    Auth::authorize_sendCode(phone, LocalServer::code);
}

void ServerTest::releaseReplies()
{
    server.tell("release");
    EXPECT_TRUE(untilTrue([] { return !HttpClient::isBusy(); }));
    seconds(1);
}
