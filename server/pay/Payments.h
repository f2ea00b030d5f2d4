#pragma once

#include "pay/PayServer.h"

// The two payments servers. They share nothing but the people.
class Payments {
public:
    explicit Payments(Bank& bank);

    PayServer swiss, europe;

    std::optional<HttpReply> answer(const HttpRequest& request); // nothing for what is not theirs
    // Somebody who lives here pays an invoice.
    bool give(const User& from, const User& to, const QJsonObject& invoice);
};
