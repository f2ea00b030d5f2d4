/*
 * Collects community data piece by piece; a field that is set changes only with replace, and only
 * if the data has its key. The id comes from the constructor and setData() leaves it alone.
 */
#include "vo/users/UserOrbifynVO.h"

bool UserOrbifynVO::setData(const QJsonObject& data, bool replace)
{
    changed = false;
    fillFieldObject(m_firstname, data, "firstname", replace);
    fillFieldObject(m_lastname, data, "lastname", replace);
    fillFieldObject(m_role, data, "role", replace);
    fillFieldINT(m_friendsOnly, data, "friends_only", replace);
    fillFieldObject(m_languages, data, "spoken_languages", replace);
    fillFieldBoolean(m_hideName, data, "hide_profile_name", replace);
    fillFieldBoolean(m_ignoreGuest, data, "ignore_guests", replace);
    return changed;
}

// "Anna" and "Keller" give "Anna Keller", and a null first name gives "Keller". A last name that
// is empty but not null leaves "Anna " with its blank.
QString UserOrbifynVO::name() const
{
    QString name = m_firstname;
    if (!m_lastname.isNull())
        name += (name.isEmpty() ? "" : " ") + m_lastname;
    return name.isEmpty() ? QString() : name;
}

void UserOrbifynVO::dispose()
{
    m_id = 0;
    m_firstname = m_lastname = m_role = QString();
    m_friendsOnly = 0;
    m_languages.reset();
    m_hideName = m_ignoreGuest = {};
}
