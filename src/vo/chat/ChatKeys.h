#pragma once

#include <QString>

#include <vector>

// What deciphers the messages, titles and pictures of a chat, as ChatVO offers it.
class ChatKeys {
public:
    static constexpr const char* NO_PIN = "----";
    static constexpr int TEXT_KEY_LENGTH = 32; // the start of a security key, for texts and titles

    const QString& securityKey() const { return m_securityKey; } // as the server has it
    const QString& chatSecurityKey() const { return m_chatSecurityKey; } // for texts and titles
    const std::vector<int>& imageKey() const; // of old pictures
    const QString& getImageString() const { return m_chatSecurityKey; }
    void updateSecurityKey(const QString& key);
    const QString& pin() const { return m_pin; } // null until it is known whether the device keeps one
    bool locked() const { return !m_pin.isNull() && m_pin != NO_PIN; }

protected:
    QString m_pin {};

private:
    QString m_securityKey {};
    QString m_chatSecurityKey {};
    mutable std::vector<int> m_imageKey {};
    mutable QString m_unreadImageKey {}; // most chats never need theirs
};
