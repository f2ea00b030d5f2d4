#pragma once

class PhonebookUserVO;

class PhonebookManager {
public:
    // Hands the entry its match on the server, once the matches are loaded.
    static void updatePUVO(PhonebookUserVO& entry);
};
