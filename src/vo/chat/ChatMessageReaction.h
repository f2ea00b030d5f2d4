#pragma once

#include <QJsonObject>
#include <QString>

#include <limits>

// One user's reaction to a message. Of counted ones nobody knows the user.
class ChatMessageReaction {
public:
    ChatMessageReaction() = default;
    explicit ChatMessageReaction(const QJsonObject& data);

    double id = std::numeric_limits<double>::quiet_NaN(); // of the message
    QString reaction {}; // a ChatMessageReactionType; "false" = taken back
    QString userUID {};
    QString username {};
    QString chatUID {};
};
