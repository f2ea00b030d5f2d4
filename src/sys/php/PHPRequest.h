#pragma once

#include <QJsonArray>
#include <QJsonObject>
#include <QString>

// What an API call was about. Replies come in any order; callers tell them apart by this.
// Each operation fills the fields that its name suggests.
struct PHPRequest {
    QString chatUID {};
    QString userUID {};
    QJsonArray userUIDs {};
    QJsonArray users {};
    QString phone {};
    QString quid {};
    QString botUID {};
    QString requestID {}; // the caller's own
    QJsonObject messageData {};
    int banId = 0;
    int limit = 0;
    bool firstTime = false;
    bool createChatOnly = false;
};
