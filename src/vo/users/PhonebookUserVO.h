#pragma once

#include "vo/users/UserUse.h"

// An entry of the phone's address book; an ordinary user from the moment the server knows whose phone it is.
class PhonebookUserVO : public Object {
public:
    explicit PhonebookUserVO(const QJsonObject& entry); // {name, phone}: digits with the calling code
    void dispose();

    // Asks for the match; it may come later, through addInfo().
    void collectInfo();
    void addInfo(const QJsonObject& contact);
    bool additionalInfo() const { return m_additionalInfo; }

    QString uid() const;
    QString type() const;
    QString name() const;
    QString phonebookName() const;
    QString phone() const;
    int payRating() const;
    QString avatarURL() const;
    quint32 orbifynID() const;
    QString orbifynName() const;
    const std::shared_ptr<UserVO>& userVO() const { return m_user.get(); }

    const QString& hash() const { return m_hash; } // null once matched
    bool invited() const { return m_invited; }
    void setInvited() { m_invited = true; }

private:
    QString m_hash;
    UserUse m_user;
    bool m_additionalInfo = false;
    bool m_invited = false;
};
