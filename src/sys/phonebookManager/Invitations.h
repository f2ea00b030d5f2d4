#pragma once

#include <QString>

// Remembers whom the user has invited, until they join.
class Invitations {
public:
    static void init();
    static bool wasInvited(const QString& phone);
    // The address that opens the phone's messages with the invitation. An empty link: the words do without.
    static QString messageTo(const QString& phone, const QString& link);
};
