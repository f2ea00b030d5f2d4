/*
 * Stores, removes and resets items through KeyStore, and looks at the files in the keys folder
 * from outside: who may read them, whether the words show, and what happens if they are damaged or
 * cannot be read.
 */
#include "platform/KeyStore.h"
#include "platform/Device.h"
#include "platform/Files.h"

#include <QDir>
#include <QFileInfo>

#include <gtest/gtest.h>

namespace {
QFileInfoList filesOfStore() { return QDir(Device::keysFolder()).entryInfoList(QDir::Files); }
}

TEST(KeyStoreTest, keepsItemsUntilTheReset)
{
    EXPECT_TRUE(KeyStore::set("session", "secret words"));
    // The length is given because the value begins with a zero byte, where a plain literal would
    // end. The store must keep bytes, not text.
    EXPECT_TRUE(KeyStore::set("device", QByteArray("\0\xff", 2)));
    EXPECT_TRUE(KeyStore::remove("session"));
    EXPECT_EQ(KeyStore::get("session"), QByteArray());
    EXPECT_EQ(KeyStore::get("device"), QByteArray("\0\xff", 2));
    EXPECT_TRUE(KeyStore::reset());
    EXPECT_EQ(KeyStore::get("device"), QByteArray());
    EXPECT_TRUE(filesOfStore().isEmpty());
}

TEST(KeyStoreTest, nobodyElseReadsIt)
{
    KeyStore::set("session", "secret words");
    ASSERT_EQ(filesOfStore().size(), 2);
    for (const QFileInfo& file : filesOfStore()) {
        EXPECT_FALSE(file.permissions() & (QFile::ReadGroup | QFile::ReadOther)) << file.fileName().toStdString();
        EXPECT_FALSE(Files::read(file.filePath())->contains("secret"));
    }
}

TEST(KeyStoreTest, whatCantBeReadNowIsNotEmpty)
{
    EXPECT_TRUE(KeyStore::isSupported());
    const QString items = Device::keysFolder() + "/items";
    // A folder in the file's place cannot be read as a file. The store must then refuse to write
    // instead of starting anew.
    ASSERT_TRUE(QDir().mkpath(items));
    EXPECT_FALSE(KeyStore::isSupported());
    EXPECT_FALSE(KeyStore::set("session", "new"));
    QDir(items).removeRecursively();
}

TEST(KeyStoreTest, damagedFileCountsAsEmpty)
{
    KeyStore::set("session", "secret words");
    for (const QFileInfo& file : filesOfStore()) {
        QByteArray bytes = *Files::read(file.filePath());
        // Inverting a byte changes it whatever it was.
        bytes[bytes.size() / 2] = char(~bytes[bytes.size() / 2]);
        Files::write(file.filePath(), bytes);
    }
    EXPECT_EQ(KeyStore::get("session"), QByteArray());
    EXPECT_TRUE(KeyStore::set("session", "new"));
    EXPECT_EQ(KeyStore::get("session"), QByteArray("new"));
}
