#pragma once

#include "vo/users/UserUse.h"

#include <QStringList>

#include <cmath>
#include <optional>
#include <vector>

// A question of the question service.
class QuestionVO : public Object {
public:
    // The question as it was asked, or an addition to it.
    struct Part {
        double createdTime = 0; // Unix seconds
        QString text {};
    };
    // Where the row has put the stamp of paid tips.
    struct PaidStamp {
        double x = 0;
        double y = 0;
        double height = 0;
        double rotation = 0;
    };

    explicit QuestionVO(const QJsonObject& data = {});
    void update(const QJsonObject& data);
    void dispose();
    bool isDisposed() const { return m_isDisposed; }

    const QString& uid() const { return m_uid; }
    // "created", "edited", "process", "resolved", "closed", "archived" or "removed"
    const QString& status() const { return m_status; }
    void setStatus(const QString& status) { m_status = status; }
    bool isOpen() const; // it takes answers
    // Open, and nobody answers it: its author may still change it, or take it back whatever he has promised.
    bool isUnanswered() const;
    const QString& type() const { return m_type; } // "private" or "public"
    void setType(const QString& type) { m_type = type; }
    quint32 createdTime() const { return m_createdTime; } // Unix seconds
    const std::vector<int>& categories() const { return m_categories; }

    // Text
    QString text() const; // as it was asked
    const std::vector<Part>& messages() const { return m_messages; }

    // Who asks
    const std::shared_ptr<UserVO>& user() const { return m_user.get(); }
    QString userUID() const;
    QString title() const; // his name
    QString avatarURL() const;
    bool isMine() const;
    bool newbie() const { return m_newbie; }
    bool incognito() const { return m_incognito; }
    const QJsonObject& anonymData() const { return m_anonymData; } // {gender, country} of who asks in secret

    // Answers
    qint32 answersCount() const { return m_answersCount; }
    qint32 answersMaxCount() const { return m_answersMaxCount; }
    void setUpdatedAnswersCount(qint32 count);
    // The signed-in user holds a place. The one who knows: the server has said so, or has just confirmed his answer.
    bool isAnsweredByMe() const { return m_isAnsweredByMe; }
    void setAnsweredByMe(bool value = true) { m_isAnsweredByMe = value; }
    bool isFullForMe() const; // he neither asks nor answers it, and no place is left
    int unread() const { return int(m_unread.size()); } // answer chats with something new
    void updateUnread(const QString& chatUID, bool add);
    bool removeFromUnread(const QString& chatUID) { return m_unread.removeOne(chatUID); }

    // Promised tips
    bool hasTips() const { return !std::isnan(m_tipsAmount); }
    double tipsAmount() const { return m_tipsAmount; } // NaN = none
    const QString& tipsCurrency() const { return m_tipsCurrency; }
    bool isPaid() const { return m_isPaid; } // also true without tips
    void setIsPaid(bool value = true) { m_isPaid = value; }

    // Rows and screens
    int wasSmile = 0; // 1 = the text has no smiles, 2 = it has, 0 = not looked yet
    std::optional<PaidStamp> paidStampSettings {};
    bool busy = false; // something is being done to it
    bool isRemoving = false;
    bool rulesShown = false;

private:
    void fillUser(const QJsonObject& data);
    void fillTips(const QJsonObject& data);
    void fillMessages(const QString& text);

    QString m_uid {};
    QString m_status {};
    QString m_type {};
    quint32 m_createdTime = 0;
    std::vector<int> m_categories {};
    std::vector<Part> m_messages {};

    UserUse m_user {};
    bool m_newbie = false;
    bool m_incognito = false;
    QJsonObject m_anonymData {};

    qint32 m_answersCount = 0;
    qint32 m_answersMaxCount = 5;
    bool m_isAnsweredByMe = false;
    QStringList m_unread {};

    double m_tipsAmount = std::numeric_limits<double>::quiet_NaN();
    QString m_tipsCurrency {};
    bool m_isPaid = false;

    bool m_isDisposed = false;
};
