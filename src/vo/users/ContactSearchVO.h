#pragma once

#include "vo/users/UserView.h"

// A hit of a search over contacts and phone-book entries, with the text to highlight.
class ContactSearchVO : public Object {
public:
    ContactSearchVO(const QString& searchText, const std::shared_ptr<UserView>& entry)
        : searchText(searchText)
        , m_entry(entry)
    {
    }
    void dispose() { m_entry = nullptr; }

    QString searchText;
    const std::shared_ptr<UserView>& entry() const { return m_entry; } // its list owns it
    QString avatarURL() const { return m_entry ? m_entry->avatarURL() : QString(); }
    QString phone() const { return m_entry && m_entry->userVO() ? m_entry->userVO()->phone() : QString(); }

private:
    std::shared_ptr<UserView> m_entry;
};
