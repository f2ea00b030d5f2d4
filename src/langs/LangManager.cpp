#include "langs/LangManager.h"

#include <QStringList>

namespace {
std::shared_ptr<LangModel>& theModel()
{
    static auto& model = *new std::shared_ptr<LangModel>;
    return model;
}
}

void LangManager::init()
{
    if (theModel())
        return;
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

QString LangManager::replace(QStringView place, QString text, const QString& value)
{
    int start = text.indexOf(place);
    return start < 0 ? text : text.replace(start, place.size(), value);
}

QString LangManager::eachFirstCharToUpperCase(const QString& text)
{
    QStringList words = text.split(' ');
    for (QString& word : words)
        word = word.left(1).toUpper() + word.mid(1).toLower();
    return words.join(' ');
}
