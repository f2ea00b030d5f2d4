#include "sys/php/PHP.h"

#include "Config.h"
#include "platform/Clock.h"
#include "platform/Device.h"
#include "sys/auth/Auth.h"
#include "sys/auth/inThisSession.h"
#include "sys/crypter/Base64Modified.h"
#include "sys/echo/echo.h"
#include "sys/php/PHPFormData.h"
#include "sys/php/PHPLoader.h"
#include "utils/Convert.h"
#include "utils/Json.h"
#include "utils/TextUtils.h"

namespace {
// What an operation remembers of itself until the reply.
class Remembered : public Object, public PHPRequest {
public:
    explicit Remembered(PHPRequest request)
        : PHPRequest(std::move(request))
    {
    }
};

bool needsSession(const QString& method)
{
    static const QStringList methodsWithoutKey
        = {"auth.serverTime", "geo.locate", "auth.requestCode", "auth.checkCode", "sms.verificationCall"};
    return !methodsWithoutKey.contains(method);
}

void load(const PHPLoader::Call& call, const PHP::Context& context = {})
{
    const auto loader = make<PHPLoader>();
    loader->setAdditionalData(context);
    loader->load(call);
}

// Silent as soon as the key is gone, which is before the managers hear of the session's end.
PHP::Reply ofSession(const PHP::Reply& reply)
{
    if (!reply)
        return {};
    return inThisSession([reply](const PHPRespond& respond) {
        if (Auth::hasSession())
            reply(respond);
    });
}

QJsonObject signedWithKey(const char* method, QJsonObject data)
{
    data["method"] = method;
    data["key"] = Auth::key();
    return data;
}

QJsonObject phoneRequest(const QString& phone, const QString& devID)
{
    return {
        {"phone", phone},
        {"devID", devID},
        {"debug", Device::facts().debugBuild},
        {"lng", Device::facts().languages.value(0)},
    };
}

// The profile of a user of the community has its names in a code of its own.
QJsonValue decodedName(const QJsonObject& profile, const char* name)
{
    const QJsonValue coded = profile["orbifyn"][QLatin1String(name)];
    if (!Convert::isPresent(coded))
        return QJsonValue();
    const QString decoded = QString::fromUtf8(Base64Modified::decode(Convert::toText(coded)));
    if (decoded.isEmpty() && !Convert::toText(coded).isEmpty()) {
        echo("PHP", "updateShadowProfile", "Can't decode the " + QString(name), true);
        return profile[name];
    }
    return decoded == TextUtils::NO_NAME ? QString("") : decoded;
}

PHP::Reply afterSession(const PHP::Reply& reply, bool isLogin)
{
    return [reply, isLogin](PHPRespond respond) {
        if (!respond.error) {
            const QString key = respond.data["authKey"].toString();
            if (isLogin && !key.isEmpty() && key != Auth::NO_SESSION)
                Auth::not_recomendet_setAuth(key);
            respond.data = PHP::updateShadowProfile(respond.data);
        }
        reply(respond);
    };
}
}

// What all operations are made of

void PHP::call(const char* method, const QJsonObject& data, const Reply& reply, const Context& context, bool crypt)
{
    const bool isOfSession = needsSession(method);
    if (Auth::hasSession() || !isOfSession)
        load({.url = Config::URL_PHP_CORE_SERVER(),
                 .callBack = isOfSession ? ofSession(reply) : reply,
                 .data = signedWithKey(method, data),
                 .crypt = crypt},
            context);
}

void PHP::callPlain(const char* method, const QJsonObject& data, const Reply& reply)
{
    call(method, data, reply, {}, false);
}

PHP::Context PHP::about(PHPRequest request) { return make<Remembered>(std::move(request)); }

void PHP::setIfGiven(QJsonObject& data, const char* name, const QString& value)
{
    if (!value.isNull())
        data[name] = value;
}

// Session and login

QJsonValue PHP::updateShadowProfile(const QJsonValue& data)
{
    const QJsonObject profile = data["profile"].toObject();
    if (profile["type"].toString() != "shadow")
        return data;

    QJsonObject community {
        {"avatar", QJsonValue()}, {"avatar_large", QJsonValue()}, {"firstname", profile["name"]}, {"lastname", ""}};
    if (profile["orbifyn"].isObject()) {
        community = profile["orbifyn"].toObject();
        community["firstname"] = decodedName(profile, "name");
        community["lastname"] = decodedName(profile, "surname");
    }
    QJsonObject fullProfile = profile;
    fullProfile["orbifyn"] = community;
    QJsonObject whole = data.toObject();
    whole["profile"] = fullProfile;
    return whole;
}

void PHP::auth_requestCode(Reply reply, const QString& phone, const QString& devID, Context context)
{
    call("auth.requestCode", phoneRequest(phone, devID), reply, context);
}

void PHP::auth_requestCall(Reply reply, const QString& phone, const QString& devID)
{
    QJsonObject data = phoneRequest(phone, devID);
    data["ver"] = 2;
    call("sms.verificationCall", data, reply);
}

void PHP::auth_sendCode(Reply reply, const QString& phone, const QString& devID, const QString& code,
    const QString& version, const QString& deviceName, Context context)
{
    const QJsonObject data {{"phone", phone}, {"devID", devID}, {"code", code}, {"appVersion", version},
        {"deviceName", deviceName}, {"ver", 1}};
    call("auth.checkCode", data, afterSession(reply, true), context);
}

void PHP::auth_getCurrentUser(Reply reply, const QString& hash)
{
    call("auth.getCurrentUser", {{"hash", orNull(hash)}}, afterSession(reply, false));
}

void PHP::auth_logout(Reply reply) { call("auth.logout", {}, reply); }
void PHP::set_token(Reply reply, const QString& token) { call("auth.setToken", {{"token", token}}, reply); }
void PHP::call_ping(Reply reply) { call("auth.serverTime", {}, reply); }
void PHP::call_gelLocation(Reply reply) { call("geo.locate", {}, reply); }

void PHP::auth_getUserByPhone(Reply reply, const QString& value)
{
    call("auth.getUserByPhone", {{"phone", value}}, reply);
}

// Profile and users

void PHP::saveProfile(
    const QString& avatarId, const QString& firstName, const QString& lastName, Reply reply, const QString& dataType)
{
    QJsonObject profile;
    if (dataType == AVATAR)
        profile["avatar"] = avatarId;
    if (dataType == NAME || (dataType == AVATAR && Auth::type() == "user")) {
        profile["name"] = Base64Modified::encode(firstName.toUtf8());
        profile["surname"] = Base64Modified::encode(lastName.toUtf8());
    }
    call("profile.set", {{"data", Json::write(profile)}}, reply);
}

void PHP::changeUserAvatar(const QString& image, Reply reply)
{
    callPlain("profile.saveAvatar", {{"img", image}}, reply);
}

void PHP::profile_getOrbifynGallery(quint32 orbifynid, Reply reply)
{
    callPlain("profile.getOrbifynGallery", {{"orbifynid", qint64(orbifynid)}}, reply);
}

void PHP::getUserByPhone(const QString& phone, Reply reply, bool full)
{
    QJsonObject data {{"phone", phone}, {"ver", 1}};
    if (full)
        data["full"] = true;
    call("profile.getUserByPhone", data, reply, about({.phone = phone}));
}

void PHP::user_getByUID(Reply reply, const QString& userUID)
{
    call("profile.getByUID", {{"userUID", userUID}, {"hash", QJsonValue()}}, reply, about({.userUID = userUID}));
}

void PHP::user_getByUIDs(Reply reply, const QJsonArray& users)
{
    call("profile.getByUIDs", {{"users", users}}, reply, about({.users = users}));
}

void PHP::call_getToads(Reply reply) { call("profile.latestToads", {}, reply); }
void PHP::auth_showRating(Reply reply, int value) { call("profile.setShowRating", {{"val", value}}, reply); }
void PHP::block_user(Reply reply, const QString& userUID) { call("block.set", {{"uid", userUID}}, reply); }

void PHP::unblock_user(Reply reply, const QString& userUID) { call("block.release", {{"uid", userUID}}, reply); }

// Referral, configuration and other

void PHP::referral_enterCode(Reply reply, const QString& code, const QString& deviceID)
{
    call("referral.saveInvite", {{"code", code}, {"devID", deviceID}}, reply);
}

void PHP::referral_getReferralProgramData(Reply reply) { call("referral.getInvites", {}, reply); }
void PHP::referral_getCode(Reply reply) { call("referral.getCode", {}, reply); }
void PHP::referral_getInvite(Reply reply) { call("referral.getInvite", {}, reply); }
void PHP::call_getConfig(Reply reply) { call("config.get", {}, reply); }
void PHP::out_getWSSHost(Reply reply) { call("out.getWSS", {}, reply); }

void PHP::form_getFormData(Reply reply, const QString& formID, const QString& chatUID)
{
    call("form.getFullBuildData", {{"formID", formID}, {"chatUID", chatUID}, {"c", true}}, reply);
}

void PHP::stickers_get(Reply reply, const QString& hash) { call("stickers.getList", {{"hash", orNull(hash)}}, reply); }

void PHP::info_saveLog(
    Reply reply, const QString& product, const QString& act, const QString& data, const QString& platform)
{
    const QJsonObject entry {{"product", product}, {"act", act}, {"data", data}, {"platform", platform},
        {"atime", Clock::unixMilliseconds() / 1000}};
    call("info.saveLog", entry, reply);
}

void PHP::langhash_get(Reply reply, const QString& hash)
{
    load({.url = Config::URL_PHP_CORE_SERVER_FILE(),
        .callBack = reply,
        .data = signedWithKey("outTool.getLHashes", {{"hash", orNull(hash)}})});
}

// Files

void PHP::file_chunkUpload(Reply reply, const Chunk& chunk)
{
    PHPFormData form;
    form.addParam("method", chunk.videoProtocol ? "files.uploadVideoChunk" : "files.uploadChunk");
    form.addParam("key", Auth::key());
    form.addParam("position", QString::number(chunk.position));
    form.addParam("totalSize", QString::number(chunk.totalSize));
    form.addParam("chatUID", chunk.chatUID);
    form.addParam("type", chunk.type);
    form.addParam("fileIndex", QString::number(chunk.fileIndex));
    form.addParam("fileName", chunk.fileName);
    if (!chunk.videoProtocol)
        form.addParam("ver", "1");
    if (!chunk.imageUID.isNull())
        form.addParam("rUID", chunk.imageUID);
    form.addParam("crypted", chunk.crypted ? "true" : "false");
    form.addParam("chunkSize", QString::number(chunk.chunkSize));
    // The server reads the name here too.
    form.addParam("fileName", chunk.fileName);
    form.addFile("chunk", "chunk.data", chunk.bytes);

    const QString endpoint = chunk.videoProtocol ? Config::URL_PHP_CORE_SERVER_FILE() : Config::URL_PHP_CORE_SERVER();
    form.send(endpoint, ofSession(reply));
}

void PHP::files_savePublicImage(Reply reply, const QString& imageString, const QString& thumbString)
{
    callPlain("files.savePublicImage", {{"img", orNull(imageString)}, {"thumb", orNull(thumbString)}}, reply);
}

void PHP::files_forwardImage(
    Reply reply, const QString& imageID, const QString& key, const QString& chatUID, const QJsonObject& messageData)
{
    if (!Auth::hasSession())
        return;
    const QJsonObject data {{"uid", imageID}, {"sk", key}, {"targetChat", chatUID}};
    load({.url = Config::URL_PHP_CORE_SERVER_FILE(),
             .callBack = ofSession(reply),
             .data = signedWithKey("files.forwardImage", data)},
        about({.chatUID = chatUID, .messageData = messageData}));
}

void PHP::call_eraseFile(const QString& thumbUID) { call("files.erase", {{"uid", thumbUID}}, {}); }

// Reports

void PHP::call_reportAdd(Reply reply, const QString& message, const QString& stock, const QString& lastError)
{
    if (!Auth::hasSession())
        return;
    const QString uid = Auth::uid();
    const QJsonObject report {
        {"method", "report.add"},
        {"message", message},
        {"stock", stock},
        {"serverString", Device::facts().capabilities},
        {"appVersion", Config::PLATFORM_TYPE},
        {"uid", uid.isEmpty() ? "unknown uid" : uid},
        {"phone", Auth::phone() > 0 ? QString::number(Auth::phone()) : "unknown phone"},
        {"lastError", lastError},
    };
    load({.url = Config::URL_PHP_LOG_SERVER(), .callBack = reply, .data = report});
}

void PHP::call_statVI(const QString& action, const QString& text)
{
    const QString uid = Auth::uid();
    const QJsonObject entry {
        {"sUID", "unknown"},
        {"sEmail", "unknown"},
        {"UIN", "unknown"},
        {"cUID", uid.isEmpty() ? Config::UNKNOWN_USER_UID() : uid},
        {"cPhone", Auth::phone()},
        {"type", "client"},
        {"action", Config::isTest() ? "test_" + action : action},
        {"data", text},
    };
    load({.url = Config::URL_VI_STAT(), .data = entry, .rawRespond = true, .crypt = false});
}
