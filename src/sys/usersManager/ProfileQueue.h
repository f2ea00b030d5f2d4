#pragma once

#include <QString>

// Asks for the full profiles of users, many at once and each user once a session.
class ProfileQueue {
public:
    static void add(const QString& uid);
};
