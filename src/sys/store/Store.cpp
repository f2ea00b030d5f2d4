/*
 * Runs file work in the background and answers a frame after it ends. Each value lies in a file of
 * its own, as CBOR enciphered with a random key from the key store; whole files are written as
 * given. Work under way is counted: clearAll() shuts out new requests, waits until the count is
 * zero, then wipes the folders and calls back.
 */
#include "sys/store/Store.h"

#include "platform/Background.h"
#include "platform/Delayed.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/KeyStore.h"
#include "sys/echo/echo.h"
#include "utils/Aes.h"
#include "utils/Digest.h"

#include <QCborValue>
#include <QDir>

namespace {
// The chats' own keys are among the values, so they lie enciphered; the key goes with the key store at
// logout.
constexpr const char* KEY_OF_VALUES = "store_key";

// `clearing` holds from clearAll() until the wipe has ended, `wiping` only while it runs. The
// background work itself does not touch this state.
struct State {
    int running = 0;
    bool clearing = false;
    bool wiping = false;
    Answer<> cleared {};
};

State& state()
{
    static auto* state = new State;
    return *state;
}

template <class Value> struct Outcome {
    Value value {};
    // True from the start, so an outcome returned as {} is a failure.
    bool error = true;
};

// The digest gives a file name of fixed length, whatever characters the key has.
QString fileOf(const QString& key) { return Store::storeDirectory() + '/' + Digest::md5(key) + ".dta"; }

QByteArray keyOfValues()
{
    QByteArray key = KeyStore::get(KEY_OF_VALUES);
    if (key.size() == Aes::keySize)
        return key;
    key = Digest::randomBytes(Aes::keySize);
    // A key that could not be stored is not used: after a restart nothing could open what it had
    // sealed.
    return KeyStore::set(KEY_OF_VALUES, key) ? key : QByteArray();
}

bool writeValue(const QString& path, const QJsonValue& value, const QByteArray& key)
{
    return !key.isEmpty() && Files::write(path, Aes::seal(QCborValue::fromJsonValue(value).toCbor(), key));
}

Outcome<QJsonValue> readValue(const QString& path, const QByteArray& key)
{
    const auto sealed = Files::read(path);
    // A file without bytes is read as null and not as an error; a missing one fails below.
    if (sealed && sealed->isEmpty())
        return {QJsonValue(), false};
    const auto plain = sealed ? Aes::open(*sealed, key) : std::nullopt;
    if (!plain)
        return {};
    QCborParserError error;
    const QCborValue value = QCborValue::fromCbor(*plain, &error);
    if (error.error != QCborError::NoError)
        return {};
    return {value.toJsonValue(), false};
}

bool wipe(const QString& folder)
{
    const auto entries
        = QDir(folder).entryInfoList(QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot);
    // An unreadable folder lists no entries and would otherwise pass for an emptied one.
    bool gone = QDir(folder).isReadable();
    // The removal stands before the &&, so one failure does not keep the remaining entries from
    // being removed.
    for (const QFileInfo& entry : entries)
        gone = Files::remove(entry.filePath()) && gone;
    return gone;
}

void onWiped(bool gone)
{
    if (!gone)
        echo("Store", "clearAll", "Error: IO - Storage not cleared!", true);
    // The flags fall before the callback, which may thus save again at once. It is called after a
    // failed wipe, too.
    state().clearing = false;
    state().wiping = false;
    std::exchange(state().cleared, {})();
}

void wipeWhenIdle()
{
    // Tried a frame after clearAll() and again as each request ends; only the first try that finds
    // nothing running starts the wipe.
    if (!state().clearing || state().wiping || state().running > 0)
        return;
    state().wiping = true;
    const QString folder = Store::storeDirectory();
    // Recordings and copies of pictures lie there.
    const QString cache = Device::cacheFolder();
    Background::run(
        folder,
        [folder, cache] {
            const bool isCacheGone = wipe(cache);
            // The folder is wiped even when the cache could not be.
            return wipe(folder) && isCacheGone;
        },
        &onWiped);
}

// Answers a frame after the work has ended.
template <class Value, class Reply>
void request(const QString& path, const QString& name, std::function<Outcome<Value>()> work, Reply reply)
{
    if (state().clearing)
        return;
    // Counted until the answer is due, not just until the work ends, so a wipe can't start in
    // between.
    ++state().running;
    Background::run(path, std::move(work), [name, reply](const Outcome<Value>& outcome) {
        Delayed::answer(1, [name, reply, outcome] {
            // What was read for the ending session is heard before the session is over: it may be about money.
            --state().running;
            wipeWhenIdle();
            reply(outcome.value, outcome.error, name);
        });
    });
}
}

void Store::save(const QString& key, const QJsonValue& value, Reply reply)
{
    const QString path = fileOf(key);
    // The key is fetched within the call, and made if there is none yet. If that fails it is
    // empty, nothing is written and the reply gets an error.
    request<QJsonValue>(
        path, key,
        [path, value, secret = keyOfValues()] {
            return Outcome<QJsonValue> {{}, !writeValue(path, value, secret)};
        },
        reply);
}

void Store::load(const QString& key, Reply reply)
{
    const QString path = fileOf(key);
    // Reading takes the key as it is and never makes one.
    request<QJsonValue>(
        path, key, [path, secret = KeyStore::get(KEY_OF_VALUES)] { return readValue(path, secret); }, reply);
}

void Store::remove(const QString& key, Reply reply)
{
    const QString path = fileOf(key);
    request<QJsonValue>(
        path, key,
        [path] {
            // Removing a key that was never saved is reported as an error.
            return Outcome<QJsonValue> {{}, !QFile::remove(path)};
        },
        reply);
}

void Store::saveFile(const QString& path, const QByteArray& bytes, FileReply reply)
{
    request<QByteArray>(
        path, path,
        [path, bytes] {
            return Outcome<QByteArray> {{}, !Files::write(path, bytes)};
        },
        reply);
}

void Store::loadFile(const QString& path, FileReply reply)
{
    request<QByteArray>(
        path, path,
        [path] {
            const auto bytes = Files::read(path);
            // A missing file and an empty one both give no bytes; only the error tells them apart.
            return Outcome<QByteArray> {bytes.value_or(QByteArray()), !bytes};
        },
        reply);
}

void Store::removeFile(const QString& path)
{
    request<QByteArray>(
        path, path,
        [path] {
            return Outcome<QByteArray> {{}, !QFile::remove(path)};
        },
        FileReply());
}

QString Store::seal(const QString& text)
{
    const QByteArray key = keyOfValues();
    // Base64, so the sealed bytes can lie in a text.
    return key.isEmpty() ? QString() : QString::fromLatin1(Aes::seal(text.toUtf8(), key).toBase64());
}

QString Store::open(const QString& sealed)
{
    const auto plain = Aes::open(QByteArray::fromBase64(sealed.toLatin1()), KeyStore::get(KEY_OF_VALUES));
    return plain ? QString::fromUtf8(*plain) : QString();
}

void Store::clearAll(Answer<> done)
{
    // The callback of a second call is dropped, not queued.
    if (state().clearing) {
        echo("Store", "clearAll", "already clearing", true);
        return;
    }
    // Set before the signal, so what a listener still tries to save here is dropped. What must
    // outlast the wipe has to go elsewhere, as KeptRecords does with the key store.
    state().clearing = true;
    state().cleared = std::move(done);
    S_CLEARING.invoke();
    if (state().running > 0)
        echo("Store", "clearAll", "Some fileworks in progess, will wait");
    // Never within the call, also with nothing under way.
    Delayed::frames(1, &wipeWhenIdle);
}

bool Store::isClearing() { return state().clearing; }

QString Store::storeDirectory()
{
    static const QString folder = Device::appFolder();
    return folder;
}
