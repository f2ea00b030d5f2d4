#pragma once

#include "sys/chatManager/ChatManager.h"

class ChatUserlistModel;
class ScreenData;
class UserVO;

// Adds people to a chat for a picker. The server may make a new group of a private chat: then the picker's way back
// leads to the settings of the new one, and from there into it.
class AddToChat : public Object {
public:
    // `done` is called once for each add(), well or not.
    AddToChat(const std::shared_ptr<ScreenData>& ofPicker, const Callback<>& done)
        : m_data(ofPicker)
        , m_done(done)
    {
    }

    void add(const QString& chatUID, const QStringList& userUIDs);
    static QString newRequestId();

    // The row of somebody to add; null for who is in the chat already or is no other person.
    static std::shared_ptr<ChatUserlistModel> rowOf(const std::shared_ptr<UserVO>& user, const ChatVO* chat);

private:
    void onAdded(const ChatManager::UserAdded& answer);
    void leadToNewChat(const QString& chatUID, const std::shared_ptr<ChatSettingsModel>& settings);

    std::shared_ptr<ScreenData> m_data;
    Callback<> m_done;
    QString m_requestId {};
};
