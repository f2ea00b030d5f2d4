#pragma once

#include "vo/users/ContactVO.h"
#include "vo/users/PhonebookUserVO.h"

// A hit of a search over contacts and phone-book entries, with the text to highlight.
class ContactSearchVO : public Object {
public:
    ContactSearchVO(const QString& searchText, const std::shared_ptr<Object>& entry)
        : searchText(searchText)
        , m_entry(entry)
    {
    }
    void dispose() { m_entry = nullptr; }

    QString searchText;
    const std::shared_ptr<Object>& entry() const { return m_entry; } // ContactVO or PhonebookUserVO
    QString avatarURL() const;
    QString phone() const;

private:
    std::shared_ptr<Object> m_entry;
};
