#pragma once

#include "platform/Picture.h"

// How far a message of the user's own has come: on its way, sent or read.
class MessageStatusClip : public Picture {
public:
    // One of ChatMessageVO::STATUS_...; anything else shows nothing.
    void setStatus(const QString& status);
    static int side();

private:
    QString m_status {};
};
