/*
 * Holds the one LangModel of the app and offers text helpers that work with or without it. init()
 * creates the model; before that the language calls give an empty list or answer the callback at
 * once.
 */
#include "langs/LangManager.h"

#include "langs/Lang.h"

#include <QStringList>

namespace {
std::shared_ptr<LangModel>& theModel()
{
    // The holder is never deleted, so the model outlives static objects that are destroyed at
    // exit.
    static auto& model = *new std::shared_ptr<LangModel>;
    return model;
}
}

void LangManager::init()
{
    if (theModel())
        return;
    // Set before its init() runs, so that code reached from there already finds the model.
    theModel() = make<LangModel>();
    theModel()->init();
}

bool LangManager::initialized() { return theModel() != nullptr; }

const std::shared_ptr<LangModel>& LangManager::model() { return theModel(); }

std::vector<std::shared_ptr<Language>> LangManager::getAvailableLanguages()
{
    if (!initialized())
        return {};
    return theModel()->getAvailableLanguages();
}

void LangManager::selectLangByIndex(int index, const Answer<>& callback)
{
    if (initialized())
        theModel()->selectLangByIndex(index, callback);
    else
        callback();
}

QString LangManager::replace(QStringView place, QString text, std::initializer_list<QString> values)
{
    // The search goes on behind each inserted value: "%@ and %@" with "%@" and "B" gives "%@ and
    // B". Surplus values are dropped, surplus places stay.
    qsizetype start = 0;
    for (const QString& value : values) {
        start = text.indexOf(place, start);
        if (start < 0)
            break;
        text.replace(start, place.size(), value);
        start += value.size();
    }
    return text;
}

QString LangManager::moreAnswers(int count)
{
    const QString word = count == 1 ? Lang::textAnswer : Lang::textAnswers;
    // German nouns begin with a capital wherever they stand.
    const bool isGerman = initialized() && theModel()->getCurrentLanguageID() == QLatin1String("de");
    return '+' + QString::number(count) + ' ' + (isGerman ? word : word.toLower());
}

QString LangManager::eachFirstCharToUpperCase(const QString& text)
{
    // Double spaces give empty words, which join() turns back into the same spacing.
    QStringList words = text.split(' ');
    for (QString& word : words)
        word = word.left(1).toUpper() + word.mid(1).toLower();
    return words.join(' ');
}
