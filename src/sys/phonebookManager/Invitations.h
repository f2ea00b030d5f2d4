#pragma once

#include <QString>

// Remembers whom the user has invited, until they join.
class Invitations {
public:
    static void init();
    static bool wasInvited(const QString& phone);
};
