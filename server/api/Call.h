#pragma once

#include "Bank.h"
#include "HttpRequest.h"

#include <QJsonObject>

// The refusal of a request: a code of seven characters, a blank and words.
struct Refusal {
    QString text {};
    QJsonValue data {};
    bool isExpected = false; // no fault of the app
};

// One call of an API method.
struct Call {
    Bank& bank;
    QString method {};
    QString key {};
    User* caller = nullptr; // nobody in the methods that are open to guests
    QJsonObject fields {};
    QList<HttpRequest::Part> parts {};

    QString text(const char* name) const;
    qint64 number(const char* name) const;
    bool flag(const char* name) const;
    QStringList texts(const char* name) const;
    QString base64(const char* name) const; // text in Base64
    QByteArray picture(const char* name) const; // a data address in Base64

    User& me() const { return *caller; }
    User& user(const char* name) const;
    Chat& chat(const char* name) const; // one that the caller may read
    Chat& ownChat(const char* name) const; // one that the caller belongs to
    Chat& channel(const char* name) const;
    Chat& moderated(const char* name) const; // a channel in which the caller has a say

    QJsonValue show(const Chat& chat) const;
    void block(const QString& uid); // the caller wants to hear no more of him
};

using Method = QJsonValue (*)(Call&);
using Methods = QMap<QString, Method>;
