#pragma once

#include <QString>

class PhonebookUserVO;

class PhonebookManager {
public:
    // Hands the entry its match on the server, once the matches are loaded.
    static void updatePUVO(PhonebookUserVO& entry);
    // The server has news of the number's user.
    static void updateUserByPhone(const QString& phone);
};
