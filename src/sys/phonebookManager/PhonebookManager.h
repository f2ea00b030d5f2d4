#pragma once

#include "platform/Object.h"

#include <QStringList>
#include <vector>

class PhonebookUserVO;

class PhonebookManager {
public:
    using Rows = std::vector<std::shared_ptr<Object>>;

    // The entries; none before the address book was read.
    static Rows getMyPhones();
    // The contacts and entries of which one of the fields ("name", "phone") holds the text, each as a
    // ContactSearchVO; for an empty text all as they are.
    static Rows filterBy(const Rows& rows, const QString& text, const QStringList& fields);
    // The name of the first entry whose number lies in the text; "" without any.
    static QString getUsernameByPhone(const QString& phone);
    // Hands the entry its match on the server, once the matches are loaded.
    static void updatePUVO(PhonebookUserVO& entry);
    // The server has news of the number's user.
    static void updateUserByPhone(const QString& phone);
};
