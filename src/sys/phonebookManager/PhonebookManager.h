#pragma once

#include "sys/signals/Signal.h"

#include <QStringList>
#include <vector>

class PhonebookUserVO;

// The phone's address book, and who of it uses the app. From it and the contacts come the lists of people.
//
//     PhonebookManager::S_PHONES.add(bind<&PeopleScreen::fill>(this)); // takes getAllPhones()
//     PhonebookManager::getPhones();
class PhonebookManager {
public:
    using Entry = std::shared_ptr<PhonebookUserVO>;
    // Of a SectionTitle, EntryPointVO, ContactVO, PhonebookUserVO or ContactSearchVO each.
    using Rows = std::vector<std::shared_ptr<Object>>;

    static void init();

    // Loads what is missing and ends in S_PHONES, at once when all is there.
    static void getPhones();
    static bool isReady();
    static inline constinit Signal<> S_PHONES {"PhonebookManager.S_PHONES"};

    // The lists are made in PhonebookLists.cpp. Everybody, in sections: the support, contacts, other users of the app,
    // and who does not use it.
    static Rows getAllPhones();
    // The same without the last section, or contacts and users alone.
    static Rows getTandemContacts(bool onlyContacts = false);
    static Rows getEntrypointsContacts();
    // The entries of the address book; none before it was read.
    static Rows getMyPhones();

    // The people whose name holds the text, each as a ContactSearchVO, below a section title.
    static Rows filterByName(const Rows& rows, const QString& text, const QString& label);
    // The contacts and entries of which one of the fields ("name", "phone") holds the text, each as a
    // ContactSearchVO; for an empty text all as they are.
    static Rows filterBy(const Rows& rows, const QString& text, const QStringList& fields);

    // The name of the entry whose number ends the text; "" without any.
    static QString getUsernameByPhone(const QString& phone);
    // Who has given no name is called "user" and his phone: gives the name of his entry. Other names stay.
    static QString nameInsteadOfPhone(const QString& name);
    static QString getUsernameByUserUID(const QString& uid); // null without an entry
    static Entry getUserModelByUserUID(const QString& uid);

    // Hands the entry its match on the server, once the matches are loaded.
    static void updatePUVO(PhonebookUserVO& entry);
    // The server has news of the number's user.
    static void updateUserByPhone(const QString& phone);

    // An invitation by a text message from the user's phone, to an entry or any number: see Invitations.cpp.
    static void invite(const Entry& entry, const QString& phone = {}, bool ask = true);
    struct Invitation {
        Entry data {};
        bool success = false;
    };
    static inline constinit Signal<Invitation> S_USER_INVITED {"PhonebookManager.S_USER_INVITED"};

    // True also where there is no address book.
    static bool isHasPermissionToContacts();
    static void openRequestContactsAcsessDialog(); // on an iPhone
};
