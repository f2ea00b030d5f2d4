#pragma once

#include "platform/Callback.h"

#include <QString>
#include <vector>

// The phone's address book: a name and a number as its owner wrote them, one entry for each number.
class AddressBook {
public:
    struct Entry {
        QString name {};
        QString phone {};
    };
    using Entries = std::vector<Entry>;

    static bool isSupported();
    static bool isAllowed(); // the owner lets the app read it
    static void read(const Answer<Entries>& answer);

    // For the phone, or who plays it.
    struct Source {
        std::function<bool()> isAllowed {};
        std::function<void(const Answer<Entries>&)> read {}; // null = there is no address book
    };
    static void provide(const Source& source);
};
