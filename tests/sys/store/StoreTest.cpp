/*
 * Checks the store through its callbacks and, where that is not enough, through the files in its
 * folder. Saving, loading and removing are queued and answered later, so the helpers start a call
 * and then run the application until the answer is there. The tests rely on one key being served
 * in order, and therefore often save without waiting before they load.
 */
#include "sys/store/Store.h"
#include "platform/Files.h"
#include "platform/KeyStore.h"
#include "support/StageTest.h"

#include <QDir>
#include <QJsonArray>
#include <QJsonObject>

class StoreTest : public StageTest {
protected:
    struct Loaded {
        QJsonValue value {};
        bool error = false;
        QString key {};
        bool operator==(const Loaded&) const = default;
    };

    Loaded load(const QString& key)
    {
        std::optional<Loaded> loaded;
        Store::load(key, [&](const QJsonValue& value, bool error, const QString& key) {
            loaded = {value, error, key};
        });
        EXPECT_FALSE(loaded) << "answered within the call";
        untilTrue([&] { return loaded.has_value(); });
        // Without an answer this returns a Loaded with an empty key, so a comparison with an
        // expected key fails instead of throwing.
        return loaded.value_or(Loaded());
    }

    void clear()
    {
        bool cleared = false;
        Store::clearAll([&] { cleared = true; });
        EXPECT_TRUE(untilTrue([&] { return cleared; }));
    }

    static QStringList entries()
    {
        return QDir(Store::storeDirectory()).entryList(QDir::AllEntries | QDir::NoDotAndDotDot);
    }
};

TEST_F(StoreTest, valuesComeBackUnchanged)
{
    const QJsonValue values[] {
        QJsonObject {{"created", qint64(1700000000123)}, {"users", QJsonArray {"u1", QJsonValue(), true, 0.1}}},
        "Grüße \U0001F600",
        1700000000123.0,
        false,
        QJsonValue(),
        QString(300000, 'x'),
    };
    for (const QJsonValue& value : values) {
        Store::save("value", value);
        EXPECT_EQ(load("value"), (Loaded {value, false, "value"}));
    }
}

TEST_F(StoreTest, whatIsMissingOrDamagedIsAnError)
{
    const QString path = Store::storeDirectory() + "/2063c1608d6e0baf80249c42e2be5804.dta"; // MD5 of "value"
    Store::remove("value");
    EXPECT_TRUE(load("value").error);
    Store::save("value", "text");
    EXPECT_FALSE(load("value").error);
    QByteArray bytes = *Files::read(path);
    // The saved text must not be readable in the file.
    EXPECT_FALSE(bytes.contains("text"));
    // One missing byte makes the value an error, while the empty file below loads as null without
    // an error.
    Files::write(path, bytes.chopped(1));
    EXPECT_EQ(load("value"), (Loaded {QJsonValue(), true, "value"}));
    Files::write(path, {});
    EXPECT_EQ(load("value"), (Loaded {QJsonValue(), false, "value"}));
}

TEST_F(StoreTest, oneKeyIsServedInTheOrderAsked)
{
    QStringList seen;
    const auto look = [&](const QJsonValue& value, bool error) { seen += error ? "none" : value.toString().left(2); };
    Store::remove("value");
    // Three million characters make the first write long, which gives the later steps a chance to
    // overtake it. The two characters that look() keeps are enough to tell the values apart: "a."
    // and "b".
    Store::save("value", "a" + QString(3000000, '.'));
    Store::load("value", look);
    Store::save("value", "b");
    Store::load("value", look);
    Store::remove("value");
    Store::load("value", look);
    untilTrue([&] { return seen.size() == 3; });
    EXPECT_EQ(seen, (QStringList {"a.", "b", "none"}));
}

TEST_F(StoreTest, wipeTakesEverythingAndNothingThatFollows)
{
    const QString elsewhere = Store::storeDirectory() + "/../kept";
    Files::write(elsewhere + "/file", "x");
    // The link leads out of the store, so a wipe that walked through it would delete the file in
    // the other folder.
    QFile::link(elsewhere, Store::storeDirectory() + "/link");
    Files::write(Store::storeDirectory() + "/folder/inside/file", "x");

    int answers = 0;
    Store::save("slow", QString(3000000, '.'), [&] { ++answers; });
    int cleared = 0;
    Store::clearAll([&] {
        ++cleared;
        EXPECT_EQ(entries(), QStringList());
        // A save made in the callback comes after the wipe and must survive as the single entry
        // counted below.
        Store::save("screen", "new");
    });
    // Asked for after the wipe but before it is done, this save is dropped together with its
    // callback. Adding 100 instead of 1 shows in the total which callback came.
    Store::save("late", "lost", [&] { answers += 100; });
    Store::clearAll([&] { cleared += 100; });
    untilTrue([&] { return cleared > 0; });
    // Callbacks that should not come get half a second to show up before the counters are read.
    seconds(0.5);
    EXPECT_EQ(load("screen").value, QJsonValue("new"));
    EXPECT_EQ(entries().size(), 1);
    EXPECT_EQ(cleared, 1);
    EXPECT_EQ(answers, 1);
    EXPECT_TRUE(QFile::exists(elsewhere + "/file")) << "followed a link";
}

TEST_F(StoreTest, valuesDieWithTheKeyStore)
{
    Store::save("value", "text");
    // Waits until the save is done, so that the reset meets a stored value.
    load("value");
    KeyStore::reset();
    EXPECT_TRUE(load("value").error);
}

TEST_F(StoreTest, filesAreWrittenAsTheyAre)
{
    const QString path = Store::storeDirectory() + "/pictures/a";
    QByteArray read;
    // The length is given because the bytes start with a zero, at which a plain C string would end
    // and leave the array empty.
    Store::saveFile(path, QByteArray("\0raw", 4));
    Store::loadFile(path, [&](const QByteArray& bytes, bool error) { read = error ? "error" : bytes; });
    untilTrue([&] { return !read.isEmpty(); });
    EXPECT_EQ(read, QByteArray("\0raw", 4));
}
