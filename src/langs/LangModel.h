#pragma once

#include "langs/Language.h"
#include "platform/Callback.h"
#include "sys/php/PHPRespond.h"

#include <QJsonObject>

#include <vector>

class SimpleDataLoader;

// Chooses the language, keeps the texts that the server publishes for it, and starts the session as soon as
// the stored texts are in force; newer ones come later, over the running interface.
class LangModel : public Object {
public:
    static constexpr const char* EN = "en";

    void init();

    // The one in force, or the one being switched to.
    const QString& getCurrentLanguageID() const { return m_currentLanguageID; }
    // The others that the server offers. The list stands until a switch, so that an index means what was
    // shown.
    const std::vector<std::shared_ptr<Language>>& getAvailableLanguages();
    // Answers when the new texts are in force, or cannot be had: then the old language stays.
    void selectLangByIndex(int index, const Answer<>& callback);

private:
    void loadHashesFromStore();
    void loadLanguageID();
    void loadHashesFromPHP();
    void onLangHashesLoadedFromPHP(const PHPRespond& respond);
    void setHashData(const QJsonObject& data);
    QString getHashByID(const QString& id) const;

    void getLanguageFromLocalStore();
    void onLanguageLoadedFromStore(const QJsonObject& record);
    void loadLangFromPHP();
    void onLanguageLoaded(const QJsonObject& pack);
    void stopLoader();
    void endSwitch();
    void failSwitch();

    void setKeysFromLoadedLanguage(const QJsonObject& pack);
    void startSession();

    QJsonObject m_defaultKeys {}; // the built-in texts
    QString m_currentLanguageID = EN;
    QString m_lastLanguageID {};
    QString m_currentLanguageHash {}; // of the stored texts in force
    std::vector<std::shared_ptr<Language>> m_languages {};
    std::vector<std::shared_ptr<Language>> m_availableLanguages {}; // as handed out last
    Answer<> m_onSwitched {};
    bool m_isSwitching = false;
    bool m_switchShowsTexts = false; // stored ones of the new language
    bool m_hashesLoaded = false; // from the server, in this run
    bool m_hashesFailed = false;
    bool m_needToUpdateLanguage = false; // the stored texts were looked up before the hashes came
    bool m_sessionStarted = false;
    std::shared_ptr<SimpleDataLoader> m_loader {};
};
