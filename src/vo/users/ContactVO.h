#pragma once

#include "vo/users/UserView.h"

class ChatUserVO;
class IScreenAction;

// An entry of the contact list, or somebody found by a search. The entry of the user's own notes opens their
// chat.
class ContactVO : public UserView {
public:
    ContactVO() = default;
    explicit ContactVO(const QJsonObject& contact);
    explicit ContactVO(const ChatUserVO& member);
    void dispose() override;

    static QString ownNotesTitle(); // "(Me) Anna Keller", also of their chat

    QString name() const override;
    double getPhone() const; // 0 = not in the phone book, NaN = nobody
    QString orbifynFN() const { return record().orbifynFN(); }
    QString orbifynLN() const { return record().orbifynLN(); }
    QString orbifynName() const override; // "" for the own notes
    const std::shared_ptr<IScreenAction>& action() const { return m_action; }

private:
    std::shared_ptr<IScreenAction> m_action {};
};
