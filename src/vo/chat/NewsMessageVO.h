#pragma once

#include "platform/Object.h"

#include <QJsonObject>
#include <QString>

// A piece of news in a message.
class NewsMessageVO : public Object {
public:
    static constexpr int TYPE_DEFAULT = 0;
    static constexpr int TYPE_INSTAGRAM = 1; // with a square picture

    explicit NewsMessageVO(const QJsonObject& payload);

    QString text {};
    QString title {};
    QString image {}; // addresses
    QString link {}; // a web page, or null
    QString original {}; // the picture in its full size
    int type = TYPE_DEFAULT;
};
