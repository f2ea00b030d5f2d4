#pragma once

#include "data/screenAction/ScreenAction.h"

// Opens the private chat with the user whose uid is its additional data. Its data is its caption.
class StartChatWithUidAction : public ScreenAction {
public:
    StartChatWithUidAction() { setIconClass(IconId::EmptyAvatar); }
    void execute() override;
};
