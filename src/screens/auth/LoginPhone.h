#pragma once

#include <QString>
#include <optional>

// A phone number as people type it, made into what the login sends.
struct LoginPhone {
    QString shown {}; // what the field shows from now on
    QString national {}; // null = too short to send

    static LoginPhone read(const QString& typed, const QString& callingCode);
};
