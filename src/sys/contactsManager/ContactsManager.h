#pragma once

#include "platform/Callback.h"
#include "sys/signals/Signal.h"
#include "vo/company/CompanyMemberVO.h"

class ChatUserVO;
class ContactVO;

// The user's contacts as the server keeps them, his own notes first, then by name.
class ContactsManager {
public:
    using Contacts = std::vector<std::shared_ptr<ContactVO>>;

    // While active, the list is loaded again after each connection.
    static void activate();
    static void deactivate();
    static inline constinit Signal<> S_CONTACTS_UPDATE {"ContactsManager.S_CONTACTS_UPDATE"};

    // Asks the server unless it has answered since the last connection; answers also when it failed.
    static void load(const Answer<>& loaded);
    static const Contacts* getContacts(); // null until there is a list

    // The phone in digits; null for no contact.
    static std::shared_ptr<ContactVO> getUserByPhone(const QString& phone);
    // For contacts that the server has just taken: they show at once.
    static void addMemoUser(const std::shared_ptr<ContactVO>& contact);
    static void addContactByChatUserVO(const ChatUserVO& member);

    static std::shared_ptr<CompanyMemberVO> companyMembers(); // null = no directory
};
