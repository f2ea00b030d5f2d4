#pragma once

#include "vo/users/StandartVO.h"

// What the trading community knows of a user.
class UserOrbifynVO : public StandartVO {
public:
    explicit UserOrbifynVO(qint32 id = 0)
        : m_id(id)
    {
    }

    // True when a field took a value.
    bool setData(const QJsonObject& data, bool replace = false);
    void dispose();

    qint32 id() const { return m_id; }
    QString name() const; // both names; null when there are none
    const QString& firstname() const { return m_firstname; }
    const QString& lastname() const { return m_lastname; }
    const QString& role() const { return m_role; }
    qint32 friendsOnly() const { return m_friendsOnly; } // the smallest integer while unset
    const std::optional<QJsonArray>& languages() const { return m_languages; }
    bool hideName() const { return m_hideName.value; }
    bool ignoreGuest() const { return m_ignoreGuest.value; }

private:
    qint32 m_id;
    QString m_firstname {};
    QString m_lastname {};
    QString m_role {};
    qint32 m_friendsOnly = unsetInteger;
    List m_languages {};
    Flag m_hideName {};
    Flag m_ignoreGuest {};
};
