#pragma once

#include "data/screenAction/ScreenAction.h"

#include <QString>

class ChatMessageVO;

// Asks whether the message of the picture that the image viewer shows is to go, and closes the viewer with it.
class RemoveImageAction : public ScreenAction {
public:
    explicit RemoveImageAction(const ChatMessageVO& message);
    void execute() override;

private:
    QString m_chatUID;
    double m_messageId;
};
