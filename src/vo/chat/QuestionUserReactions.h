#pragma once

#include "platform/Object.h"

#include <QJsonObject>
#include <QString>

// The likes that one user's messages got in a question's chat.
class QuestionUserReactions : public Object {
public:
    explicit QuestionUserReactions(const QJsonObject& data);

    qint32 all = 0;
    qint32 mine = 0; // from the signed-in user
    QString uid {};
    QString avatar {};
    qint32 totalMessages = 0;
    QString username {};
    bool secretMode = false;
};
