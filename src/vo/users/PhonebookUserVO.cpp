/*
 * Ties an address-book entry to a user's record until its match arrives. The hash of phone and
 * name is the key that UsersManager gets for both steps; it is null once the entry is matched or
 * disposed of.
 */
#include "vo/users/PhonebookUserVO.h"

#include "sys/phonebookManager/PhonebookManager.h"
#include "sys/usersManager/UsersManager.h"
#include "utils/Convert.h"
#include "utils/Digest.h"

PhonebookUserVO::PhonebookUserVO(const QJsonObject& entry)
    : m_hash(Digest::md5(Convert::toText(entry["phone"]) + Convert::toText(entry["name"])))
{
    m_user = UserUse(UsersManager::getUserByPhonebookObject(entry, m_hash));
}

void PhonebookUserVO::collectInfo()
{
    // Tells that the match was asked for, not that it came.
    m_additionalInfo = true;
    PhonebookManager::updatePUVO(*this);
}

// An answer after dispose(), or a second one after a match, ends at the null hash. When no user is
// found the hash stays, so a later answer can still match.
void PhonebookUserVO::addInfo(const QJsonObject& contact)
{
    if (m_hash.isNull())
        return;
    const auto user = UsersManager::addContactObjectToUser(contact, m_hash);
    if (!user)
        return;
    m_hash = QString();
    // The use of the old record has been given back with the match.
    if (user != m_user.get())
        m_user = UserUse(user);
}

void PhonebookUserVO::dispose()
{
    UserView::dispose();
    m_hash = QString();
}
