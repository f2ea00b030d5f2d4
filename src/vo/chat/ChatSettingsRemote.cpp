/*
 * Turns the server's JSON for a chat's settings into fields and builds the addresses of its
 * pictures from the stored uids.
 */
#include "vo/chat/ChatSettingsRemote.h"

#include "Config.h"
#include "sys/auth/Auth.h"
#include "sys/crypter/Base64Modified.h"
#include "utils/Convert.h"
#include "utils/Urls.h"

namespace {
QStringList listOf(const QJsonValue& value)
{
    // A null text must not reach split(), which would make a list with one empty entry of it;
    // "a,b" gives two entries.
    const QString text = Convert::toText(value);
    return text.isNull() ? QStringList() : text.split(',');
}

// Everybody may see these pictures: no session key.
QString fileURL(const QString& uid)
{
    return uid.isEmpty() ? QString() : Urls::file(Config::URL_PHP_CORE_SERVER_FILE(), Auth::NO_SESSION, uid);
}
}

ChatSettingsRemote::ChatSettingsRemote(const QJsonObject& data)
    : dataReady(true)
    , mode(Convert::toText(data["mode"]))
    , background(Convert::toText(data["back"]))
    , cover(Convert::toText(data["cover"]))
    , categories(listOf(data["categories"]))
    , languages(listOf(data["languages"]))
    , m_raw(data)
{
    if (const QString encoded = Convert::asText(data["info"]); !encoded.isNull())
        info = QString::fromUtf8(Base64Modified::decode(encoded));
}

void ChatSettingsRemote::update(const QJsonValue& data)
{
    // The assignment below replaces the whole object, so the brightness has to be carried across
    // it. After null, dataReady is false again and the raw data is empty.
    const double measured = backgroundBrightness;
    *this = data.isNull() ? ChatSettingsRemote() : ChatSettingsRemote(data.toObject());
    backgroundBrightness = measured;
}

QString ChatSettingsRemote::coverURL() const { return fileURL(cover); }

QString ChatSettingsRemote::backgroundURL() const { return fileURL(background); }

QString ChatSettingsRemote::backgroundThumbURL() const
{
    // Without this check the suffix alone would be returned as an address.
    return background.isEmpty() ? QString() : backgroundURL() + "&thumb=1";
}
