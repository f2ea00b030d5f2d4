#pragma once

#include "api/Call.h"

// Takes requests apart, finds their methods and wraps the answers.
class Api {
public:
    explicit Api(Bank& bank);

    HttpReply answer(const HttpRequest& request);

    int count(const QString& method) const { return calls.value(method); }

private:
    Bank& bank;
    Methods methods;
    QMap<QString, int> calls {};

    QJsonValue run(const HttpRequest& request);
    QJsonObject open(const HttpRequest& request, QList<HttpRequest::Part>& parts) const;
};
