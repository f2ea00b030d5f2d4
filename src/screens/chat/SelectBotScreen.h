#pragma once

#include "screens/chat/ListScreen.h"
#include "sys/channelsManager/BotManager.h"

class AddToChat;
class ChatVO;

// Adds the bot that the user taps to a chat or channel. Shown with a ChatPickerData.
class SelectBotScreen : public ListScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void dispose() override;

protected:
    void fill() override;
    void onItemTap(const std::shared_ptr<Object>& record, int index) override;

private:
    void onBots(const std::shared_ptr<BotManager::Bots>& bots);
    void addToChannel(const QString& botUID);
    void onAddedToChannel(const BotManager::Added& answer);

    std::shared_ptr<ChatVO> m_chat {};
    std::shared_ptr<BotManager::Bots> m_bots {};
    std::shared_ptr<AddToChat> m_addition {};
    QString m_requestId {}; // to a channel
};
