/*
 * Sends a request to add people, waits for the answer that carries its id, and then calls m_done.
 * If the answer names a new chat and the picker was opened from the settings, the data of the
 * screens behind the picker is rewritten in place first, so that going back leads to the new chat.
 */
#include "screens/chat/AddToChat.h"

#include "platform/Clock.h"
#include "type/Screens.h"
#include "utils/Digest.h"
#include "vo/ChatVO.h"
#include "vo/screen/ChatScreenData.h"
#include "vo/screen/ChatSettingsData.h"
#include "vo/users/ChatUserlistModel.h"

QString AddToChat::newRequestId() { return Digest::md5(QString::number(Clock::now())); }

std::shared_ptr<ChatUserlistModel> AddToChat::rowOf(const std::shared_ptr<UserVO>& user, const ChatVO* chat)
{
    // Without a chat there is no membership to check, and only the person counts.
    if (!user || user->uid().isEmpty() || user->isNotebook() || (chat && chat->getUser(user->uid())))
        return nullptr;
    const auto row = make<ChatUserlistModel>();
    row->contact = user;
    row->status = UserStatusType::UNSELECTED;
    return row;
}

void AddToChat::add(const QString& chatUID, const QStringList& userUIDs)
{
    m_requestId = newRequestId();
    // Listens before asking, so that even an immediate answer is heard.
    ChatManager::S_USER_ADDED_TO_CHAT.add(bind<&AddToChat::onAdded>(this));
    ChatManager::addUsersToChat(chatUID, userUIDs, m_requestId);
}

void AddToChat::onAdded(const ChatManager::UserAdded& answer)
{
    // The signal is shared, so answers to other requests pass here too.
    if (answer.requestId != m_requestId)
        return;
    ChatManager::S_USER_ADDED_TO_CHAT.remove(bind<&AddToChat::onAdded>(this));
    if (!answer.newChat || m_data->backScreen != &Screens::ChatSettingsScreen)
        return m_done();
    // `self` keeps this object alive until the settings have come; m_done waits for them.
    ChatManager::getChatSettingsModel(answer.chatUID,
        [self = shared(this), uid = answer.chatUID](const std::shared_ptr<ChatSettingsModel>& settings) {
            self->leadToNewChat(uid, settings);
            self->m_done();
        });
}

void AddToChat::leadToNewChat(const QString& chatUID, const std::shared_ptr<ChatSettingsModel>& settings)
{
    const auto ofSettings = std::dynamic_pointer_cast<ChatSettingsData>(m_data->backScreenData);
    if (!ofSettings)
        return;
    ofSettings->chatId = chatUID;
    ofSettings->chatSettings = settings;
    // One step further back, the chat screen is redirected only if the settings were opened from
    // it.
    const auto ofChat = std::dynamic_pointer_cast<ChatScreenData>(ofSettings->backScreenData);
    if (!ofChat || ofSettings->backScreen != &Screens::ChatScreen)
        return;
    ofChat->type = ChatScreenType::Chat;
    ofChat->chatUID = chatUID;
    ofChat->chatVO = ChatManager::getChatByUID(chatUID);
    ofChat->settings = settings;
}
