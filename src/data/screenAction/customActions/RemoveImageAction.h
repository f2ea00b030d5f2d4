#pragma once

#include "data/screenAction/ScreenAction.h"

#include <QString>

class ChatMessageVO;

// Removes the message of the picture that the image viewer shows, and closes the viewer.
class RemoveImageAction : public ScreenAction {
public:
    explicit RemoveImageAction(const ChatMessageVO& message);
    void execute() override;

private:
    QString m_chatUID;
    double m_messageId;
};
