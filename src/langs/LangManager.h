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

    // Puts the values into the text's places, in their order: replace(Lang::regExtValue, Lang::sendTo, {name}). A
    // value that itself looks like a place, as a name may, stays as it is.
    static QString replace(QStringView place, QString text, std::initializer_list<QString> values);

    // "+2 answers"
    static QString moreAnswers(int count);

    // "CREDIT CARD" gives "Credit Card".
    static QString eachFirstCharToUpperCase(const QString& text);
};
