#pragma once

#include "api/Call.h"

// Takes requests apart, finds their methods and wraps the answers.
class Api {
public:
    explicit Api(Bank& bank);

    HttpReply answer(const HttpRequest& request);

private:
    Bank& m_bank;
    Methods m_methods;

    QJsonValue run(Call& call, const HttpRequest& request);
    QJsonObject open(const HttpRequest& request, QList<HttpRequest::Part>& parts) const;
};
