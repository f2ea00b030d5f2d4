/*
 * Compares the published language files with the built-in texts, so that a translation can take
 * the place of the original wherever code fills in values or joins sentences.
 */
#include "langs/Lang.h"
#include "programs.h"

#include <QDir>
#include <QJsonDocument>
#include <gtest/gtest.h>

// The texts that the bank publishes.
TEST(PacksTest, eachTextHasThePlacesThatTheAppFills)
{
    const QDir folder(SOURCE_DIR "/server/languages");
    for (const QString& name : folder.entryList({"*.json"})) {
        QFile file(folder.filePath(name));
        ASSERT_TRUE(file.open(QIODevice::ReadOnly));
        const QJsonObject texts = QJsonDocument::fromJson(file.readAll()).object();
        // A file that cannot be parsed gives an empty object and fails here.
        EXPECT_GT(texts.size(), 20) << name.toStdString();
        for (const QString& key : texts.keys()) {
            // Referral texts are not among the named ones, so there is nothing to compare them
            // with.
            if (key.startsWith("REFERAL_"))
                continue;
            const std::string where = (name + ' ' + key).toStdString();
            const QString own = Lang::textByName(key);
            const QString text = texts[key].toString();
            EXPECT_FALSE(own.isNull()) << where << " is no text of the app";
            // A missing or extra mark would leave a value out or a mark unfilled.
            EXPECT_EQ(text.count("%@"), own.count("%@")) << where;
            EXPECT_EQ(text.endsWith(' '), own.endsWith(' ')) << where << "joins another text";
        }
    }
}
