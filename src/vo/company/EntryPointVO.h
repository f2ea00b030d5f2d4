#pragma once

#include "platform/Object.h"

#include <QJsonObject>
#include <QString>

// A door into a company's support chat.
class EntryPointVO : public Object {
public:
    EntryPointVO() = default; // the empty first choice of pickers
    explicit EntryPointVO(const QJsonObject& data);
    void dispose() {}

    qint32 id = -1; // the `pid` of its chat
    QString title {};
    QString shortName {};
    QString message {}; // the greeting
    QString avatar {}; // a file uid
    QString description {};
    bool visibility = false;
    qint32 status = 0; // 2 = identified
    qint32 vi = 0; // 1 = leads to the video identification
    qint32 membersCount = -1; // not counted

    const QString& name() const { return title; }
    QString avatarURL() const; // null without a picture; carries the session key
};
