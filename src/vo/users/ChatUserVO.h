#pragma once

#include "vo/users/UserUse.h"

class UserBanData;

// A member of a chat or channel.
class ChatUserVO : public Object {
public:
    static constexpr const char* ROLE_OWNER = "owner";
    static constexpr const char* ROLE_MODERATOR = "moderator";
    static constexpr const char* ROLE_USER = "user";

    explicit ChatUserVO(const QJsonObject& member);
    void update(const QJsonObject& member);
    void dispose();

    QString uid() const;
    QString name() const;
    QString orbifynName() const;
    quint32 orbifynId() const;
    QString avatarURL() const; // a picture of its own for who writes in secret
    const std::shared_ptr<UserVO>& userVO() const { return m_user.get(); }

    bool secretMode() const { return m_secretMode; }
    void setSecret(bool secret) { m_secretMode = secret; }
    const QString& role() const { return m_role; } // null when unknown
    void setRole(const QString& role) { m_role = role; }
    bool isChatOwner() const { return m_role == QLatin1String(ROLE_OWNER); }
    bool isChatModerator() const { return m_role == QLatin1String(ROLE_MODERATOR); }

    // In a channel's list of banned users
    bool banned = false;
    std::shared_ptr<UserBanData> banData {};

private:
    UserUse m_user;
    QString m_role {};
    bool m_secretMode;
};
