#pragma once

#include <QString>

class LangManager {
public:
    // Picks the language, installs the stored pack and starts the session.
    static void init();
    static bool initialized();

    // Puts the value into the first place in the text, for texts with several places call by call:
    // replace(Lang::regExtValue, Lang::sendTo, name).
    static QString replace(QStringView place, QString text, const QString& value);

    // "CREDIT CARD" gives "Credit Card".
    static QString eachFirstCharToUpperCase(const QString& text);
};
