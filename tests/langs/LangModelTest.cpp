/*
 * Runs the language model against a local server that offers language files and a list of their
 * hashes, with network, store and device language set by each test. The fixture's constructor puts
 * the files and the answer in place; start() then sets the device language and initialises the
 * model. Loading, saving and switching end later, so helpers wait for a result before a test goes
 * on. Results are read from the global texts and from the model's current language.
 */
#include "langs/LangModel.h"

#include "langs/Lang.h"
#include "platform/Device.h"
#include "platform/Reachability.h"
#include "support/LocalServer.h"
#include "support/StageTest.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/store/Store.h"
#include "utils/Json.h"

#include <QDir>

namespace {
// French has a hash but no name, so it is offered with an empty one.
const QJsonObject hashes {{"projects", QJsonObject {{"qen", QJsonObject {{"en", "e1"}, {"fr", "f1"}, {"de", "d1"}}}}},
    {"languageNames", QJsonObject {{"de", "Deutsch"}, {"en", "English"}}}};

class LangModelTest : public StageTest {
protected:
    LangModelTest()
    {
        pose("android");
        publish("mobile", "de", R"({"textCancel": "Abbrechen", "textOk": "", "textSend": "Schicken", "nothing": "?"})");
        publish("payments", "de", R"({"textSend": "Senden"})");
        publish("refCodes", "de", R"({"REFERAL_abc": "Freunde"})");
        server.tell("answer outTool.getLHashes " + Json::write(hashes));
    }

    // Returns nothing, as ASSERT_TRUE can only be used in a function that returns void.
    void publish(const QString& part, const QString& language, const QByteArray& texts)
    {
        const QString folder = server.dataFolder() + "/lang/" + part;
        QDir().mkpath(folder);
        QFile file(folder + '/' + language + ".json");
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(texts);
    }

    void start(const QString& deviceLanguage)
    {
        // Set before init(), which picks the language from it.
        Device::facts().languages = {deviceLanguage};
        NetworkManager::init();
        model->init();
    }

    bool comesTo(const QString& cancel)
    {
        return untilTrue([&] { return Lang::textCancel.text() == cancel; }, 5);
    }

    // Waits for the save to be confirmed, so that a model started afterwards finds the value.
    void store(const QString& key, const QJsonValue& value)
    {
        bool saved = false;
        Store::save(key, value, [&] { saved = true; });
        ASSERT_TRUE(untilTrue([&] { return saved; }));
    }

    // Answers when the switch has ended.
    bool choose(const QString& id)
    {
        // A first start clears the store, which forgets what it is asked meanwhile.
        untilTrue([&] { return !model->getAvailableLanguages().empty() && !Store::isClearing(); });
        const auto offered = model->getAvailableLanguages();
        const auto found
            = std::find_if(offered.begin(), offered.end(), [&](const auto& language) { return language->id == id; });
        bool ended = false;
        model->selectLangByIndex(int(found - offered.begin()), [&] { ended = true; });
        return untilTrue([&] { return ended; }, 5);
    }

    // Declared before the model, so it exists first and is destroyed after the fixture has let go
    // of the model.
    LocalServer server {};
    std::shared_ptr<LangModel> model = make<LangModel>();
};
}

TEST_F(LangModelTest, theLanguageOfTheDevice)
{
    // The part before the hyphen decides: "uk-UA" is given Russian, and "pt-BR", which has no
    // match, gets English. A bare "ru" without a region also ends at English.
    for (const auto& [device, id] :
        {std::pair {"uk-UA", "ru"}, {"de-AT", "de"}, {"ja-JP", "ja"}, {"pt-BR", "en"}, {"ru", "en"}, {"", "en"}}) {
        Device::facts().languages = {device};
        const auto model = make<LangModel>();
        model->init();
        EXPECT_EQ(model->getCurrentLanguageID(), id) << device;
    }
}

TEST_F(LangModelTest, theFirstStartFetchesTheTextsOnceThereIsANetwork)
{
    Reachability::setNetwork(false);
    start("de-AT");
    seconds(1);
    EXPECT_EQ(Lang::textCancel.text(), "Cancel");

    Reachability::setNetwork(true);
    ASSERT_TRUE(comesTo("Abbrechen"));
    // Two parts carry this text, and "Senden" from payments wins over "Schicken" from mobile. The
    // empty wording for textOk is passed over, so "Ok" stays, and the referral key is found in
    // capitals.
    EXPECT_EQ(Lang::textSend.text(), "Senden");
    EXPECT_EQ(Lang::textOk.text(), "Ok");
    EXPECT_EQ(Lang::refCodesText().value("REFERAL_ABC"), "Freunde");
}

TEST_F(LangModelTest, storedTextsAreInForceWithoutANetwork)
{
    const QJsonObject pack {{"common", QJsonObject {{"textCancel", "Annuler"}}}};
    store("language_id", QJsonObject {{"languageID", "fr"}});
    // The stored hash "f0" differs from the "f1" on the server, but without a network the stored
    // texts still apply. The stored language also goes before the German of the device.
    store("language_fr", QJsonObject {{"id", "fr"}, {"hash", "f0"}, {"data", pack}});
    Reachability::setNetwork(false);
    start("de-DE");
    EXPECT_TRUE(comesTo("Annuler"));
    EXPECT_EQ(model->getCurrentLanguageID(), "fr");
}

TEST_F(LangModelTest, theUserSwitchesToAndFro)
{
    start("en-US");
    ASSERT_TRUE(choose("de"));
    EXPECT_EQ(Lang::textCancel.text(), "Abbrechen");
    QStringList ids;
    for (const auto& language : model->getAvailableLanguages())
        ids += language->id + ' ' + language->fullLink;
    // The current language, German, is not in the list.
    EXPECT_EQ(ids, QStringList({"en English", "fr "}));

    // French has no texts of its own: what German replaced is English again.
    ASSERT_TRUE(choose("fr"));
    EXPECT_EQ(Lang::textCancel.text(), "Cancel");
}

TEST_F(LangModelTest, aLogoutDoesNotSwallowTheUsersChoice)
{
    start("en-US");
    ASSERT_TRUE(untilTrue([&] { return !model->getAvailableLanguages().empty(); }));
    ASSERT_EQ(model->getAvailableLanguages().front()->id, "de");
    // The choice follows at once, without waiting for the store to be cleared, and must survive
    // that. No callback is passed here, so the test watches the texts instead.
    Store::clearAll();
    model->selectLangByIndex(0, {});
    EXPECT_TRUE(comesTo("Abbrechen"));
}

TEST_F(LangModelTest, aSwitchThatFailsLeavesTheOldLanguage)
{
    // This is not JSON, so the French pack cannot be read and the switch has to be given up as a
    // whole.
    publish("common", "fr", "<html>Sorry</html>");
    start("de-DE");
    ASSERT_TRUE(comesTo("Abbrechen"));
    ASSERT_TRUE(choose("fr"));
    EXPECT_EQ(model->getCurrentLanguageID(), "de");
    EXPECT_EQ(Lang::textCancel.text(), "Abbrechen");
}

TEST_F(LangModelTest, aSwitchEndsWhenTheServerOffersNothing)
{
    // The stored list lets languages be offered although the server refuses to send its own. The
    // switch must still call back, or choose() would run out of time.
    store("language_hashes", hashes);
    server.tell("fail outTool.getLHashes core.01 Closed");
    start("en-US");
    ASSERT_TRUE(choose("de"));
    EXPECT_EQ(model->getCurrentLanguageID(), "en");
}
