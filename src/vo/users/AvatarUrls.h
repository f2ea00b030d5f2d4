#pragma once

#include "Config.h"

// Addresses of people's pictures. Some servers offer them in any size.
class AvatarUrls {
public:
    // Other addresses stay as they are, the names of built-in pictures too.
    static QString sized(const QString& address, int size, int imageType = 3);
    // The same picture of a social network without a size; null for another address.
    static QString ofNetwork(const QString& address);
    // Old records name the bank's own servers without encryption, which phones refuse.
    static QString secured(QString address, const QString& server = Config::WEB_HOST());

    // Other people's servers must not hear who looks at their pictures, and when: the bank fetches these.
    static QString viaBank(const QString& address);
    static bool isBanks(const QString& address);

    static bool isNone(const QString& address);
};
