#pragma once

#include "platform/Callback.h"

struct StatusEvent;

// Takes the login code out of the message that brings it. Android alone shows the app its messages.
class LoginSms : public Object {
public:
    Callback<QString> onCode {};
    void listen();
    void stop();

    // Null for any other message.
    static QString codeIn(const QString& message);

private:
    void onStatus(const StatusEvent& event);
};
