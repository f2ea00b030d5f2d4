#pragma once

#include <QString>

// The words of the phone's own views, in the app's language: the app hands them over in a file.
class PhoneWords {
public:
    static void read(const QString& path);
    static QString of(const char* key); // the key itself until there is a word for it
};
