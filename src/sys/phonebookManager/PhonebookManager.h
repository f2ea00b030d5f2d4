#pragma once

#include <QString>

class PhonebookUserVO;

class PhonebookManager {
public:
    // The name of the first entry whose number lies in the text; "" without any.
    static QString getUsernameByPhone(const QString& phone);
    // Hands the entry its match on the server, once the matches are loaded.
    static void updatePUVO(PhonebookUserVO& entry);
    // The server has news of the number's user.
    static void updateUserByPhone(const QString& phone);
};
