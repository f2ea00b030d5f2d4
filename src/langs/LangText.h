#pragma once

#include <QString>

// A text of the interface. It reads as the wording in force at the moment of use, so whoever keeps the
// LangText instead of the string follows a switch of language.
class LangText {
public:
    constexpr explicit LangText(int index)
        : _index(index)
    {
    }

    QString text() const;
    operator QString() const { return text(); }

private:
    int _index;
};
