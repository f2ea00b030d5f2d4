/*
 * Keeps all items in one map, serialized and sealed with a key that lies in a file beside it. Each
 * get, set or remove reads and opens the whole file anew, so nothing stays in memory, and a change
 * rewrites everything. A store that is missing or ruined counts as empty; one that can't be read
 * now makes set() and remove() fail and leave it as it is.
 */
#include "platform/KeyStore.h"

#include "platform/Device.h"
#include "platform/Files.h"
#include "utils/Aes.h"
#include "utils/Digest.h"

#include <QDataStream>
#include <QFileInfo>
#include <QMap>

namespace {
using Items = QMap<QString, QByteArray>;

QString itemsPath() { return Device::keysFolder() + "/items"; }

QString keyPath() { return Device::keysFolder() + "/key"; }

// Nothing = the file is there but can't be read now: it must not be replaced by an empty one.
std::optional<Items> readItems()
{
    if (!QFileInfo::exists(itemsPath()))
        return Items();
    const auto sealed = Files::read(itemsPath());
    const auto key = Files::read(keyPath());
    // A key file that exists but can't be read may be readable later, so nothing is given up yet.
    if (!sealed || (!key && QFileInfo::exists(keyPath())))
        return {};
    const auto plain = Aes::open(*sealed, key.value_or(QByteArray()));
    if (!plain)
        return Items(); // damaged, or without its key: lost for good
    QDataStream stream(*plain);
    // Reader and writer must name the same version, or a file might not be understood after a
    // change of Qt.
    stream.setVersion(QDataStream::Qt_6_0);
    Items items;
    stream >> items;
    return stream.status() == QDataStream::Ok ? items : Items();
}

bool writeItems(const Items& items)
{
    auto key = Files::read(keyPath());
    // The new key is on disk before anything is sealed with it: items whose key was never saved
    // could not be opened again.
    if (!key || key->size() != Aes::keySize) {
        key = Digest::randomBytes(Aes::keySize);
        if (!Files::write(keyPath(), *key))
            return false;
    }
    QByteArray plain;
    QDataStream stream(&plain, QIODevice::WriteOnly);
    stream.setVersion(QDataStream::Qt_6_0);
    stream << items;
    return Files::write(itemsPath(), Aes::seal(plain, *key));
}
}

// An empty store passes: the test is for the optional, not for the map in it.
bool KeyStore::isSupported() { return QFileInfo(Device::keysFolder()).isWritable() && readItems(); }

QByteArray KeyStore::get(const QString& key) { return readItems().value_or(Items()).value(key); }

bool KeyStore::set(const QString& key, const QByteArray& value)
{
    auto items = readItems();
    if (!items)
        return false;
    items->insert(key, value);
    return writeItems(*items);
}

bool KeyStore::remove(const QString& key)
{
    auto items = readItems();
    if (!items)
        return false;
    // Removing what isn't there succeeds without writing.
    return items->remove(key) == 0 || writeItems(*items);
}

bool KeyStore::reset()
{
    const bool itemsGone = Files::remove(itemsPath());
    // Without its key a file that could not go is unreadable, too.
    return Files::remove(keyPath()) && itemsGone;
}
