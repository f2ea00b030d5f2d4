#pragma once

#include "data/Country.h"

// A phone number as people type it, made into what the login sends.
struct LoginPhone {
    QString shown {}; // what the field shows from now on
    QString national {}; // null = too short to send
    std::shared_ptr<Country> country {}; // that the number itself names; null = the one chosen

    static LoginPhone read(const QString& typed, const QString& callingCode);
};
