#pragma once

#include "vo/users/UserUse.h"

// One call in the user's history, with another user or with the support.
class CallsHistoryItemVO : public Object {
public:
    explicit CallsHistoryItemVO(const QJsonObject& call = {});
    void dispose();

    const QString& id() const { return m_id; }
    bool type() const { return m_type; } // true = outgoing
    // "placed", "start", "accepted", "rejected", "canceled", "busy", "missed"
    const QString& state() const { return m_state; }
    void setState(const QString& state) { m_state = state; }
    bool view() const { return m_view; } // the user has seen it
    void setViewed() { m_view = true; }
    void unsetViewed() { m_view = false; }
    double sTime() const { return m_sTime; } // its start, Unix seconds; NaN = unknown
    double uTime() const { return m_uTime; }

    // {pid, pidTitle} of a call to the support
    const QJsonObject& data() const { return m_data; }
    void setData(const QJsonObject& data) { m_data = data; }
    int pid() const; // 0 = a user

    const std::shared_ptr<UserVO>& user() const { return m_user.get(); }
    void setUser(const std::shared_ptr<UserVO>& user);
    QString userUID() const;
    QString avatarURL() const;
    const QString& title(); // stays as first read

private:
    void fillData(const QString& cipherText);

    QString m_id {};
    bool m_type = false;
    QString m_state {};
    bool m_view = false;
    double m_sTime = std::numeric_limits<double>::quiet_NaN();
    double m_uTime = std::numeric_limits<double>::quiet_NaN();
    QJsonObject m_data {};
    QString m_title {};
    UserUse m_user {};
};
