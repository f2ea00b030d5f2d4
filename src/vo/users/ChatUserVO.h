#pragma once

#include "data/UserBanData.h"
#include "vo/users/UserView.h"

// A member of a chat or channel.
class ChatUserVO : public UserView {
public:
    static constexpr const char* ROLE_OWNER = "owner";
    static constexpr const char* ROLE_MODERATOR = "moderator";
    static constexpr const char* ROLE_USER = "user";

    explicit ChatUserVO(const QJsonObject& member);
    void update(const QJsonObject& member);
    void dispose() override;

    quint32 orbifynId() const { return orbifynID(); }
    QString avatarURL() const override; // the incognito picture for who writes in secret

    bool secretMode() const { return m_secretMode; }
    void setSecret(bool secret) { m_secretMode = secret; }
    const QString& role() const { return m_role; } // null when unknown
    void setRole(const QString& role) { m_role = role; }
    bool isChatOwner() const { return m_role == ROLE_OWNER; }
    bool isChatModerator() const { return m_role == ROLE_MODERATOR; }

    // In a channel's list of banned users
    bool banned = false;
    std::shared_ptr<UserBanData> banData {};

private:
    QString m_role;
    bool m_secretMode;
};
