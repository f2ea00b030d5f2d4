/*
 * Stands in for the native half of the app: commands come in through call(), and events go back
 * through report(). take() registers the maker for the chosen platform, and the phone exists once
 * the bridge has used that maker. Contacts live in a text file, downloads go to the gallery, and
 * voice messages are loaded and played here, with their progress told as "audioPlayer" events.
 * m_voice names the current message from the start of its loading until stop(), and m_sound is set
 * only once it has loaded.
 */
#include "platform/simulator/PhoneSide.h"

#include "platform/AddressBook.h"
#include "platform/Application.h"
#include "platform/Delayed.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/HttpClient.h"
#include "platform/PushClient.h"
#include "platform/Sound.h"
#include "platform/simulator/AndroidPhone.h"
#include "platform/simulator/ApplePhone.h"
#include "platform/simulator/Gallery.h"
#include "platform/simulator/PhonePictures.h"
#include "utils/Digest.h"
#include "utils/Json.h"

#include <QJsonObject>

namespace {
// Weak, so current() becomes null when the last owner lets the phone go. The pointer itself is
// never destroyed, so it can still be used while the program shuts down.
std::weak_ptr<PhoneSide>& connected()
{
    static auto* one = new std::weak_ptr<PhoneSide>;
    return *one;
}

template <class Phone> std::shared_ptr<NativeBridge> connect()
{
    const auto phone = make<Phone>();
    connected() = phone;
    return phone;
}

void giveToken(const QString&)
{
    // A new token at each request: 32 random bytes, written as 64 hex digits.
    Delayed::answer(1, [] { PushClient::onToken().call(QString::fromLatin1(Digest::randomBytes(32).toHex())); });
}

// A line for each: the name, a tab and the phone.
QString contactsFile() { return Device::documentsFolder() + "/contacts.txt"; }

void readContacts(const Answer<AddressBook::Entries>& answer)
{
    AddressBook::Entries entries;
    // A missing file counts as an empty one. Lines without a tab are skipped, among them the empty
    // piece after the last line break.
    const QStringList lines = QString::fromUtf8(Files::read(contactsFile()).value_or(QByteArray())).split('\n');
    for (const QString& line : lines)
        if (line.contains('\t'))
            entries.push_back({line.section('\t', 0, 0), line.section('\t', 1, 1)});
    Delayed::answer(1, [answer, entries] { answer(entries); });
}
}

std::shared_ptr<PhoneSide> PhoneSide::current() { return connected().lock(); }

void PhoneSide::take(const QString& platform)
{
    const bool apple = platform == QLatin1String("ios");
    const bool android = platform == QLatin1String("android");
    // Both ids are set each time, so that changing from one phone to the other takes the earlier
    // maker away.
    NativeBridge::provide(ApplePhone::id, apple ? &connect<ApplePhone> : Maker());
    NativeBridge::provide(AndroidPhone::id, android ? &connect<AndroidPhone> : Maker());
    PhonePictures::take(platform);
    PushClient::provide(apple || android ? &giveToken : nullptr);
    if (apple || android)
        AddressBook::provide({.isAllowed = [] { return true; }, .read = &readContacts});
    else
        AddressBook::provide({});
}

NativeValue PhoneSide::call(const QString& name, const NativeArguments& arguments)
{
    // An unknown name gives an empty function, hence the check before the call.
    const auto command = m_commands.value(name);
    return command ? command(Arguments(arguments)) : NativeValue();
}

void PhoneSide::report(const QString& code, const QString& level)
{
    StatusEvent event {code, level};
    Application::guarded([this, &event] { onStatus(event); });
}

void PhoneSide::reportSoon(const QString& code, const QString& level)
{
    // Holds the phone until the event has gone out, even if the app drops it in between.
    Delayed::answer(1, [self = shared(this), code, level] { self->report(code, level); });
}

void PhoneSide::keepContact(const Arguments& arguments)
{
    // simplified() drops the space left by a missing first or last name, and turns a tab inside
    // the name into a space, so that the first tab in the line is the one before the phone.
    const QString name = (arguments.text(0) + ' ' + arguments.text(1)).simplified();
    const QByteArray line = (name + '\t' + arguments.text(2) + '\n').toUtf8();
    Files::write(contactsFile(), Files::read(contactsFile()).value_or(QByteArray()) + line);
}

void PhoneSide::share(const QString& text) { Application::copyToClipboard(text); }

void PhoneSide::download(const QString& url, const QString& name, const Answer<bool>& answer)
{
    HttpClient::send({.url = url, .isTransfer = true}, [name, answer](const HttpClient::Reply& reply) {
        // The file is written only after a good reply, and the answer is true only if the writing
        // succeeded too.
        answer(reply.isGood() && Files::write(Gallery::pathOf(name), reply.body));
    });
}

void PhoneSide::play(const QString& url)
{
    // Paused or still playing, the same message needs no second download. Any other case starts
    // afresh.
    if (url == m_voice && m_sound) {
        m_sound->setPaused(false);
        return tellPlayer("startPlaying");
    }
    stop();
    m_voice = url;
    tellPlayer("startLoading");
    HttpClient::send({.url = url, .isTransfer = true}, [self = shared(this), url](const HttpClient::Reply& reply) {
        // A reply may come after the user has moved on: if b is started while a is loading,
        // m_voice is b and the reply for a is dropped. A failed download is passed on as an empty
        // file.
        if (self->m_voice == url)
            self->onLoaded(reply.isGood() ? reply.body : QByteArray());
    });
}

void PhoneSide::onLoaded(const QByteArray& file)
{
    m_sound = make<Sound>(file);
    m_sound->onEnd = bind<&PhoneSide::onPlayed>(this);
    m_sound->onError = bind<&PhoneSide::onUnplayable>(this);
    tellPlayer("startPlaying");
}

void PhoneSide::onPlayed()
{
    // Told before stop(), which clears the URL that the event carries.
    tellPlayer("didFinishPlaying");
    stop();
}

void PhoneSide::onUnplayable()
{
    tellPlayer("errorDidOccur");
    stop();
}

void PhoneSide::pause()
{
    // While the message is still loading there is no sound yet, and this does nothing.
    if (m_sound)
        m_sound->setPaused(true);
}

void PhoneSide::stop()
{
    m_sound.reset();
    m_voice.clear();
}

void PhoneSide::tellPlayer(const char* event)
{
    // The text is built now, with the URL as its value, so a stop() before the next frame doesn't
    // change it.
    reportSoon(QStringLiteral("audioPlayer"), Json::write(QJsonObject {{QLatin1String(event), m_voice}}));
}
