/*
 * Decides which language is in force and brings its texts from the store and the server into Lang.
 * init() takes the device's language, reads the stored hashes, then the stored choice and its
 * texts, and starts the session; the request for the server's hashes runs beside this. The two can
 * end in either order: m_hashesLoaded, m_hashesFailed and m_needToUpdateLanguage let whichever
 * comes second decide whether a pack must be fetched. A user's switch takes the same way from the
 * store lookup on and ends in endSwitch(), directly or through failSwitch().
 */
#include "langs/LangModel.h"

#include "langs/Lang.h"
#include "langs/SimpleDataLoader.h"
#include "platform/Device.h"
#include "sys/auth/Auth.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/echo/echo.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/php/PHP.h"
#include "sys/store/Store.h"
#include "utils/Convert.h"

namespace {
struct DeviceLanguage {
    const char* start;
    const char* id;
};

constexpr DeviceLanguage deviceLanguages[] = {
    {"ru-", "ru"},
    {"ky-", "ru"},
    {"be-", "ru"},
    {"kk-", "ru"},
    {"uk-", "ru"},
    {"pl-", "pl"},
    {"cs-", "cs"},
    {"de-", "de"},
    {"fr-", "fr"},
    {"hu-", "hu"},
    {"sk-", "sk"},
    {"zh-", "zh"},
    {"ja-", "ja"},
};

QString languageOfDevice()
{
    // Only the first preference counts: "uk-UA" gives "ru", while "es-ES" or an empty list matches
    // no row and gives "en".
    const QString preferred = Device::facts().languages.value(0);
    for (const auto& [start, id] : deviceLanguages)
        if (preferred.startsWith(QLatin1String(start)))
            return id;
    return LangModel::EN;
}

// The key also tells a late answer of the store from one for the current language.
QString storeKey(const QString& language) { return "language_" + language; }
}

void LangModel::init()
{
    m_currentLanguageID = languageOfDevice();
    // Copied before a pack can replace the wording; setKeysFromLoadedLanguage() starts from this
    // copy each time.
    m_defaultKeys = Lang::allTexts();
    loadHashesFromStore();
}

// One after the other: a session that finds nobody signed in clears the store, and what is still asked for
// then has no answer.
void LangModel::loadHashesFromStore()
{
    Store::load(Store::VAR_LANGUAGE_HASHES, [this](const QJsonValue& stored) {
        if (const QJsonObject data = stored.toObject(); !data.isEmpty())
            setHashData(data);
        loadHashesFromPHP();
        loadLanguageID();
    });
}

void LangModel::loadLanguageID()
{
    Store::load(Store::VAR_LANGUAGE_ID, [this](const QJsonValue& stored) {
        // Without a stored choice the language of the device stays.
        if (const QString id = Convert::asText(stored["languageID"]); !id.isEmpty())
            m_currentLanguageID = id;
        getLanguageFromLocalStore();
    });
}

// What the server offers

void LangModel::loadHashesFromPHP()
{
    if (!NetworkManager::isConnected()) {
        NetworkManager::S_CONNECTION_CHANGED.add(bind<&LangModel::loadHashesFromPHP>(this));
        return;
    }
    // The call that finds a connection takes the listener off, so that later changes do not ask
    // for the hashes again.
    NetworkManager::S_CONNECTION_CHANGED.remove(bind<&LangModel::loadHashesFromPHP>(this));
    PHP::langhash_get(answerTo<&LangModel::onLangHashesLoadedFromPHP>(this), "");
}

void LangModel::onLangHashesLoadedFromPHP(const PHPRespond& respond)
{
    const QJsonObject data = respond.data.toObject();
    if (respond.error || data.isEmpty()) {
        echo("LangModel", "onLangHashesLoadedFromPHP",
            respond.error ? "PHP ERROR (" + respond.errorMsg + ")" : "DATA IS EMPTY", true);
        // Remembered for a store lookup that ends later: with no usable texts it then gives up
        // instead of waiting for hashes.
        m_hashesFailed = true;
        if (m_needToUpdateLanguage)
            failSwitch();
        return;
    }
    setHashData(data);
    Store::save(Store::VAR_LANGUAGE_HASHES, data);
    m_hashesLoaded = true;
    // The store lookup came first and left the decision to this place. A switch still open has
    // found no usable stored texts, so it loads the pack even when both hashes are empty and
    // therefore equal.
    if (m_needToUpdateLanguage && (m_isSwitching || m_currentLanguageHash != getHashByID(m_currentLanguageID)))
        loadLangFromPHP();
}

void LangModel::setHashData(const QJsonObject& data)
{
    const QJsonObject names = data["languageNames"].toObject();
    const QJsonObject hashes = data["projects"]["qen"].toObject();
    // The hashes decide what is offered, the names only when there are no hashes. A null takes a
    // language out: {"de": "a1", "fr": null} offers "de" alone.
    const QJsonObject& offered = hashes.isEmpty() ? names : hashes;
    m_languages.clear();
    for (auto it = offered.begin(); it != offered.end(); ++it) {
        if (it.value().isNull())
            continue;
        const auto language = make<Language>();
        language->id = it.key();
        language->fullLink = Convert::asText(names[it.key()]);
        language->hash = Convert::toText(hashes[it.key()]);
        language->icon = iconByName("LangFlag_" + it.key());
        m_languages.push_back(language);
    }
}

QString LangModel::getHashByID(const QString& id) const
{
    for (const auto& language : m_languages)
        if (language->id == id)
            return language->hash;
    return {};
}

// The user's choice

const std::vector<std::shared_ptr<Language>>& LangModel::getAvailableLanguages()
{
    // They come by id, as JSON objects keep their keys.
    if (m_availableLanguages.empty())
        for (const auto& language : m_languages)
            if (language->id != m_currentLanguageID)
                m_availableLanguages.push_back(language);
    // While the list is empty each call builds it again, so languages that arrive later still
    // appear.
    return m_availableLanguages;
}

void LangModel::selectLangByIndex(int index, const Answer<>& callback)
{
    // The copy keeps the chosen entry alive when the member is cleared below. An index outside the
    // list is answered at once and changes nothing.
    const auto offered = m_availableLanguages;
    if (index < 0 || index >= int(offered.size())) {
        callback();
        return;
    }
    m_availableLanguages.clear();
    const QString id = offered[index]->id;
    // The list may have been built before the stored choice replaced the device's language, so it
    // can contain the current one.
    if (id == m_currentLanguageID) {
        callback();
        return;
    }
    // A loader under way would otherwise deliver the texts of the earlier choice as those of the
    // new one.
    stopLoader();
    m_onSwitched = callback;
    // The way back leads to the language whose texts are in force.
    if (!m_isSwitching || m_switchShowsTexts)
        m_lastLanguageID = m_currentLanguageID;
    // With "de" in force, "fr" chosen and then "pl" before any French text is there,
    // m_lastLanguageID stays "de".
    m_currentLanguageID = id;
    m_isSwitching = true;
    m_switchShowsTexts = false;
    // Until the store has answered for the new language, arriving hashes must not start a load,
    // nor may the old language's hash be compared with the new one's.
    m_needToUpdateLanguage = false;
    m_currentLanguageHash = QString();
    getLanguageFromLocalStore();
    Store::save(Store::VAR_LANGUAGE_ID, QJsonObject {{"languageID", id}});
}

void LangModel::endSwitch()
{
    m_isSwitching = false;
    // The callback leaves the member before it is called, so it is answered once and may itself
    // begin another switch.
    std::exchange(m_onSwitched, {})();
}

void LangModel::failSwitch()
{
    // If stored texts of the new language are already in force, only the newer ones are missing
    // and the new language stays. Otherwise the ID goes back, and the list is built anew to match
    // it.
    if (m_isSwitching && !m_switchShowsTexts) {
        m_currentLanguageID = m_lastLanguageID;
        m_availableLanguages.clear();
    }
    endSwitch();
}

// The texts of the current language

void LangModel::getLanguageFromLocalStore()
{
    // A store that is being emptied never answers.
    if (Store::isClearing())
        return onLanguageLoadedFromStore({});
    Store::load(storeKey(m_currentLanguageID), [this](const QJsonValue& stored, bool, const QString& key) {
        // Another choice may have been made meanwhile.
        if (key == storeKey(m_currentLanguageID))
            onLanguageLoadedFromStore(stored.toObject());
    });
}

void LangModel::onLanguageLoadedFromStore(const QJsonObject& record)
{
    m_needToUpdateLanguage = !m_hashesLoaded;
    const QString hash = Convert::asText(record["hash"]);
    // A record counts only with a hash, a pack and the right ID; anything else is treated like no
    // record.
    const bool isUsable = !hash.isEmpty() && record["data"].isObject() && record["id"] == m_currentLanguageID;
    if (isUsable) {
        m_currentLanguageHash = hash;
        m_switchShowsTexts = true;
        setKeysFromLoadedLanguage(record["data"].toObject());
    }
    startSession();
    // A missing or outdated record, say "a1" against the server's "b2", is loaded. Usable texts
    // end the switch even before the hashes are known. If neither texts nor hashes are there and
    // the request has not failed, the switch stays open for onLangHashesLoadedFromPHP().
    if (m_hashesLoaded && (!isUsable || getHashByID(m_currentLanguageID) != hash))
        loadLangFromPHP();
    else if (isUsable)
        endSwitch();
    else if (m_hashesFailed)
        failSwitch();
}

void LangModel::loadLangFromPHP()
{
    stopLoader();
    if (NetworkManager::isConnected())
        m_loader = make<SimpleDataLoader>(
            m_currentLanguageID, answerTo<&LangModel::onLanguageLoaded>(this), answerTo<&LangModel::failSwitch>(this));
    else
        failSwitch();
}

void LangModel::stopLoader()
{
    if (const auto loader = std::exchange(m_loader, nullptr))
        loader->disable();
}

void LangModel::onLanguageLoaded(const QJsonObject& pack)
{
    m_loader = nullptr;
    // The hash is the one the server listed, so the next lookup finds the record up to date until
    // the server lists another.
    const QJsonObject record {{"id", m_currentLanguageID}, {"hash", getHashByID(m_currentLanguageID)}, {"data", pack}};
    Store::save(storeKey(m_currentLanguageID), record);
    setKeysFromLoadedLanguage(pack);
    endSwitch();
}

void LangModel::setKeysFromLoadedLanguage(const QJsonObject& pack)
{
    // What the pack lacks returns to the built-in wording, whatever language was in force.
    QJsonObject keys = m_defaultKeys;
    // Later parts win: a key in both "mobile" and "payments" takes the text from "payments". Empty
    // texts and keys without a built-in wording are passed over.
    for (const char* part : {"mobile", "common", "payments"}) {
        const QJsonObject texts = pack[QLatin1String(part)].toObject();
        for (auto it = texts.begin(); it != texts.end(); ++it)
            if (const QString text = Convert::toText(it.value()); !text.isEmpty() && keys.contains(it.key()))
                keys.insert(it.key(), text);
    }
    // Codes need not be among the built-in keys, so they go in unchecked.
    const QJsonObject refCodes = pack["refCodes"].toObject();
    for (auto it = refCodes.begin(); it != refCodes.end(); ++it)
        keys.insert(it.key(), it.value());
    Lang::installLanguage(keys);

    NativeExtensionController::updateLanguageData();
}

void LangModel::startSession()
{
    // Each store lookup comes here, also during a switch; the flag is set before the call, so the
    // session starts once.
    if (!std::exchange(m_sessionStarted, true))
        Auth::init();
}
