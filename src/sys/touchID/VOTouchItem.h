#pragma once

#include <QJsonObject>
#include <QString>

// A password behind the finger, and whose it is. Not for logs.
class VOTouchItem {
public:
    QString account = "";
    QString secret = "";

    void update(const QJsonObject& data); // what is not empty
    void clear();
    QJsonObject data() const;
};
