#pragma once

#include "langs/LangModel.h"

// The language of the interface, and help with its texts.
class LangManager {
public:
    // Chooses the language, then starts the session. Once a run.
    static void init();
    static bool initialized();
    static const std::shared_ptr<LangModel>& model(); // null before init()

    // See LangModel. Before init() there are none.
    static std::vector<std::shared_ptr<Language>> getAvailableLanguages();
    static void selectLangByIndex(int index, const Answer<>& callback);

    // Puts the value into the first place in the text, for texts with several places call by call:
    // replace(Lang::regExtValue, Lang::sendTo, name).
    static QString replace(QStringView place, QString text, const QString& value);

    // "CREDIT CARD" gives "Credit Card".
    static QString eachFirstCharToUpperCase(const QString& text);
};
