#pragma once

#include "data/screenAction/ScreenAction.h"

class ChatMessageVO;

// Removes the message of the picture that the image viewer shows, and closes the viewer.
class RemoveImageAction : public ScreenAction {
public:
    explicit RemoveImageAction(const std::shared_ptr<ChatMessageVO>& message);
    void execute() override;
    void dispose() override;

private:
    std::shared_ptr<ChatMessageVO> m_message;
};
