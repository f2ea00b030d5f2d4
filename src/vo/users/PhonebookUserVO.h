#pragma once

#include "vo/users/UserView.h"

// An entry of the phone's address book; an ordinary user from the moment the server knows whose phone it is.
class PhonebookUserVO : public UserView {
public:
    explicit PhonebookUserVO(const QJsonObject& entry); // {name, phone}: digits with the calling code
    void dispose() override;

    // Asks for the match; it may come later, through addInfo().
    void collectInfo();
    void addInfo(const QJsonObject& contact);
    bool additionalInfo() const { return m_additionalInfo; }

    const QString& phone() const { return record().phone(); }
    const QString& phonebookName() const { return record().phoneName(); }

    const QString& hash() const { return m_hash; } // null once matched
    bool invited() const { return m_invited; }
    void setInvited() { m_invited = true; }

private:
    QString m_hash;
    bool m_additionalInfo = false;
    bool m_invited = false;
};
