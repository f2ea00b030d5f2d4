#pragma once

#include "vo/screen/TitledScreenData.h"

class ChatVO;

// For screens about the people of one chat: who is in it, and who may be added.
class ChatPickerData : public TitledScreenData {
public:
    explicit ChatPickerData(const std::shared_ptr<ChatVO>& chat, QString title = {})
        : TitledScreenData(std::move(title))
        , chat(chat)
    {
    }
    std::shared_ptr<ChatVO> chat;
};
