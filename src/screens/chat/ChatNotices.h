#pragma once

#include "platform/Object.h"

#include <QString>

class ChatMessageList;
class IChatHost;
class UserBanData;

// What the app itself says among the messages: that the user is banned here, that a stranger writes to
// him, or that somebody only chats with friends.
class ChatNotices : public Object {
public:
    ChatNotices(IChatHost& host, const std::shared_ptr<ChatMessageList>& messages)
        : m_host(host)
        , m_messages(messages)
    {
    }

    // Around the filling of the list: takes back what no longer holds, and adds what does.
    void beforeMessages();
    void afterMessages();
    void addFriendsOnly();

    void dispose();

protected:
    void construct() override;

private:
    void followNews(bool on);
    void onBanned(const QString& chatUID, const std::shared_ptr<UserBanData>& ban);
    void onUnbanned(const QString& chatUID);
    void addBan(const std::shared_ptr<UserBanData>& ban);
    void lookForEnd();
    void addStranger();
    void onContacts();
    void onBlocked();

    IChatHost& m_host;
    std::shared_ptr<ChatMessageList> m_messages;
    bool m_isBanned = false;
    bool m_hasStranger = false; // who is no contact yet
};
