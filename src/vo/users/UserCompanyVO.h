#pragma once

#include "vo/users/StandartVO.h"

// Staff appear under the name that their company gives them.
class UserCompanyVO : public StandartVO {
public:
    // True when a field took a value.
    bool setDataFromChatUser(const QJsonObject& member);
    void dispose();

    const QString& name() const { return m_name; }
    const QString& companyInternalPhone() const { return m_companyInternalPhone; }

private:
    QString m_name {};
    QString m_companyInternalPhone {};
};
