#include "Posture.h"

#include "MobileGui.h"
#include "sys/chatManager/ChatManager.h"
#include "type/Screens.h"
#include "vo/ChatVO.h"

namespace {
enum Tab { Chats, Channels, Contacts, Payments, Settings };

void openChatWithPartner(Phone& phone)
{
    const auto data = make<ChatScreenData>();
    data->type = ChatScreenType::User;
    data->usersUIDs = {"u2000"};
    MobileGui::showChatScreen(data);
    EXPECT_TRUE(phone.untilTrue([] {
        const auto chat = ChatManager::getCurrentChat();
        return chat && !chat->messages().empty();
    }));
}

const Posture rows[] = {
    {"homeChats", [](Phone&) {}},
    {"homeSettings", [](Phone& phone) { phone.openTab(Settings); }},
    {"chat", &openChatWithPartner},
    {"findUser", [](Phone&) { MobileGui::changeMainScreen(Screens::FindUserScreen); }},
};
}

INSTANTIATE_TEST_SUITE_P(people, PostureTest, testing::ValuesIn(rows), &PostureTest::nameOf);
