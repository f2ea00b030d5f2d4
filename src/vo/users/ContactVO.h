#pragma once

#include "vo/users/UserUse.h"

class ChatUserVO;
class IScreenAction;

// An entry of the contact list, or somebody found by a search. The entry of the user's own notes opens their chat.
class ContactVO : public Object {
public:
    ContactVO() = default;
    explicit ContactVO(const QJsonObject& contact);
    explicit ContactVO(const ChatUserVO& member);
    void dispose();

    QString uid() const;
    QString type() const;
    QString name() const;
    int payRating() const;
    double getPhone() const; // 0 = none in the phone book
    QString avatarURL() const;
    QString getRawAvatar() const { return avatarURL(); }
    quint32 orbifynID() const;
    QString orbifynFN() const;
    QString orbifynLN() const;
    QString orbifynName() const; // "" for the own notes
    const std::shared_ptr<UserVO>& userVO() const { return m_user.get(); }
    const std::shared_ptr<IScreenAction>& action() const { return m_action; }

private:
    UserUse m_user {};
    std::shared_ptr<IScreenAction> m_action {};
};
