#pragma once

#include "vo/screen/ScreenData.h"

class ChatSettingsModel;

// With which the settings of a chat or channel open.
class ChatSettingsData : public ScreenData {
public:
    QString chatId {};
    std::shared_ptr<ChatSettingsModel> chatSettings {}; // the chat screen's own record: null until it has come

    QString identity() const override { return chatId; }
};
