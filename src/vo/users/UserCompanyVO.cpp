/*
 * Keeps the first name and internal phone that a chat member's data brings. dispose() makes both
 * null, which counts as unset.
 */
#include "vo/users/UserCompanyVO.h"

bool UserCompanyVO::setDataFromChatUser(const QJsonObject& member)
{
    changed = false;
    fillFieldObject(m_name, member, "username");
    fillFieldObject(m_companyInternalPhone, member, "company_phone");
    return changed;
}

void UserCompanyVO::dispose() { m_name = m_companyInternalPhone = QString(); }
