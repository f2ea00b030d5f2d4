#pragma once

#include "platform/Object.h"

#include <QJsonObject>
#include <QString>

class UserVO;

// A gift, tips or money on its way to another user, or in a message.
class GiftData : public Object {
public:
    GiftData() = default;
    // Of a message in that chat.
    GiftData(const QJsonObject& data, const QString& chatUID);

    int type = 0; // a GiftType
    double customValue = 1; // the amount, where the type leaves it open
    QString currency {};
    QString comment = "";
    bool recieverSecret = false; // who gets it does not show his name
    std::shared_ptr<UserVO> user {}; // who gets it; of a message, the partner
    QString chatUID {};
    bool commentAvaliable = true; // false: sent at once, without asking for a comment

    double getValue() const;
};
