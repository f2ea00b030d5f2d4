/*
 * Checks the built-in texts and how a language pack replaces them, along with the helpers that
 * fill values into texts and write captions. Texts live in static members, so an installed pack is
 * seen through copies and lookups by name alike.
 */
#include "langs/Lang.h"

#include "langs/LangManager.h"
#include "sys/echo/EchoParser.h"

#include <QRegularExpression>
#include <gtest/gtest.h>

class LangTest : public testing::Test {
protected:
    static void install(const QJsonObject& texts) { Lang::installLanguage(texts); }
};

namespace {
// Counts signals, not texts: a pack with several keys must raise it by just one.
int changes = 0;
void onChange() { ++changes; }

QString digits(QString text) { return text.remove(QRegularExpression("[^0-9]")); }
}

TEST_F(LangTest, aPackReplacesTheWordingEverywhereAtOnce)
{
    // Copied before the pack is installed, yet it must show the new wording afterwards: a LangText
    // follows its text and does not keep the old words.
    const LangText button = Lang::textCancel;
    const int keys = Lang::allTexts().size();
    Lang::S_LANG_CHANGED.add(onChange);
    // A null value leaves the English wording. The referral key goes into a table of its own, with
    // its name in capitals, so the number of texts does not change.
    install({{"textCancel", "Abbrechen"}, {"textSend", QJsonValue::Null}, {"REFERAL_abc", "For friends"}});

    EXPECT_EQ(button + "...", "Abbrechen...");
    EXPECT_EQ(Lang::textByName("textCancel"), "Abbrechen");
    EXPECT_EQ(Lang::textSend.text(), "Send");
    EXPECT_EQ(Lang::refCodesText().value("REFERAL_ABC"), "For friends");
    EXPECT_EQ(Lang::allTexts().size(), keys);
    EXPECT_EQ(changes, 1);
}

TEST_F(LangTest, anUnknownNameIsLoggedAndChangesNothing)
{
    const QJsonObject before = Lang::allTexts();
    // Neither name is a replaceable text, so all texts must stay equal to the copy taken before.
    install({{"noSuchKey", "?"}, {"refCodesText", "?"}});

    EXPECT_EQ(Lang::allTexts(), before);
    EXPECT_TRUE(Lang::textByName("noSuchKey").isNull());
    EXPECT_TRUE(EchoParser::stock().contains(
        "| Lang | installLanguage | Can`t add  text to Lang file, the key: noSuchKey are missed |"));
}

TEST_F(LangTest, monthsOutsideTheYearHaveNoTitle)
{
    // Months count from 0, so 12 is already outside.
    EXPECT_EQ(Lang::getMonthTitleByIndex(0), "January");
    EXPECT_EQ(Lang::getMonthTitleByIndex(11), "December");
    EXPECT_EQ(Lang::getMonthTitleByIndex(12), "");
    EXPECT_EQ(Lang::getMonthTitleByIndex(-1), "");
}

TEST_F(LangTest, nothingIsLeftWithoutWording)
{
    const QJsonObject texts = Lang::allTexts();
    // Has to be changed whenever a text is added or removed.
    EXPECT_EQ(texts.size(), 1082);
    for (auto text = texts.begin(); text != texts.end(); ++text)
        EXPECT_EQ(text.value().toString().isEmpty(), text.key() == "errorRemoveChannel") << text.key().toStdString();
}

TEST_F(LangTest, theShownSupportNumberIsTheOneDialled)
{
    // A number shown with a leading plus is dialled with 00. All digits of the text are joined, so
    // it may contain none besides the number.
    EXPECT_EQ("00" + digits(Lang::ALERT_FORGOT_PASSWORD_SWISS), Lang::BANK_PHONE_SWISS);
    EXPECT_EQ("00" + digits(Lang::ALERT_FORGOT_PASSWORD_EUROPE), Lang::BANK_PHONE_EUROPE);
}

TEST(LangManagerTest, valuesFillThePlacesOneByOneAndAsTheyAre)
{
    // The first value itself contains a back reference and a place mark. Both must come out as
    // written, and "Anna" must go to the second place of the text, not into the first value.
    EXPECT_EQ(LangManager::replace(Lang::regExtValue, Lang::rewardForAnswers, {"\\1 %@ 5 EUR", "Anna"}),
        "Reward for answers \\1 %@ 5 EUR to Anna");
    // A text without places ignores the value.
    EXPECT_EQ(LangManager::replace(Lang::regExtValue, Lang::textOk, {"Anna"}), "Ok");
}

TEST(LangManagerTest, captions)
{
    // Letters after the first are made small, and the double space is kept.
    EXPECT_EQ(LangManager::eachFirstCharToUpperCase("CREDIT  CARD"), "Credit  Card");
    EXPECT_EQ(LangManager::eachFirstCharToUpperCase(QString::fromUtf8("МОИ карты")), QString::fromUtf8("Мои Карты"));
    EXPECT_EQ(LangManager::eachFirstCharToUpperCase(""), "");
}
