#include "sys/php/PHP.h"

#include "Config.h"
#include "platform/Clock.h"
#include "platform/Device.h"
#include "sys/auth/Auth.h"
#include "sys/crypter/Base64Modified.h"
#include "sys/crypter/Crypter.h"
#include "sys/echo/echo.h"
#include "sys/php/PHPFormData.h"
#include "sys/php/PHPLoader.h"
#include "utils/Convert.h"
#include "utils/Json.h"
#include "vo/CallsHistoryItemVO.h"

namespace {
constexpr const char* noSession = "web";
constexpr int wholePage = 50;
constexpr const char* emptyName = "~!~";
constexpr const char* banReason = "You are banned, please contact support team for any questions.";

// What an operation remembers of itself until the reply.
class Remembered : public Object, public PHPRequest {
public:
    explicit Remembered(PHPRequest request)
        : PHPRequest(std::move(request))
    {
    }
};

PHP::Context about(PHPRequest request) { return make<Remembered>(std::move(request)); }

bool hasSession() { return Auth::key() != noSession; }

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

QJsonObject signedWithKey(const char* method, QJsonObject data)
{
    data["method"] = method;
    data["key"] = Auth::key();
    return data;
}

void call(const char* method, const QJsonObject& data, const PHP::Reply& reply,
    const PHP::Context& context = {}, bool crypt = true)
{
    if (hasSession() || !needsSession(method))
        load({.url = Config::URL_PHP_CORE_SERVER(),
                 .callBack = reply,
                 .data = signedWithKey(method, data),
                 .crypt = crypt},
            context);
}

void callPlain(const char* method, const QJsonObject& data, const PHP::Reply& reply)
{
    call(method, data, reply, {}, false);
}

// A null text says that there is none, "" is a text.
QJsonValue text(const QString& value) { return value.isNull() ? QJsonValue() : QJsonValue(value); }

void setIfGiven(QJsonObject& data, const char* name, const QString& value)
{
    if (!value.isNull())
        data[name] = value;
}

QString base64(const QString& value) { return QString::fromLatin1(value.toUtf8().toBase64()); }

QJsonObject phoneRequest(const QString& phone, const QString& devID)
{
    return {
        {"phone", phone},
        {"devID", devID},
        {"debug", Device::facts().debugBuild},
        {"lng", Device::facts().languages.value(0)},
    };
}

void setTips(QJsonObject& data, const PHP::Question& question)
{
    if (!std::isnan(question.tipsAmount)) {
        data["tipsAmount"] = question.tipsAmount;
        data["tipsCurrency"] = text(question.tipsCurrency);
    }
    setIfGiven(data, "categories", question.categories);
    if (question.incognito)
        data["anonymous"] = true;
}

// The profile of a user of the community has its names in a code of its own.
QJsonValue decodedName(const QJsonObject& profile, const char* name)
{
    const QJsonValue coded = profile["orbifyn"][QLatin1String(name)];
    if (coded.isNull() || coded.isUndefined())
        return QJsonValue();
    const QString decoded = QString::fromUtf8(Base64Modified::decode(Convert::toText(coded)));
    if (decoded.isEmpty() && !Convert::toText(coded).isEmpty()) {
        echo("PHP", "updateShadowProfile", "Can't decode the " + QString(name), true);
        return profile[name];
    }
    return decoded == emptyName ? QString("") : decoded;
}

QJsonValue withShadowProfile(const QJsonValue& data)
{
    const QJsonObject profile = data["profile"].toObject();
    if (profile["type"].toString() != "shadow")
        return data;

    QJsonObject community {{"avatar", QJsonValue()}, {"avatar_large", QJsonValue()},
        {"firstname", profile["name"]}, {"lastname", ""}};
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

PHP::Reply afterSession(const PHP::Reply& reply, bool isLogin)
{
    return [reply, isLogin](PHPRespond respond) {
        if (!respond.error) {
            const QString key = respond.data["authKey"].toString();
            if (isLogin && !key.isEmpty() && key != noSession)
                Auth::not_recomendet_setAuth(key);
            respond.data = withShadowProfile(respond.data);
        }
        reply(respond);
    };
}
}

// Session and login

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
    call("auth.getCurrentUser", {{"hash", text(hash)}}, afterSession(reply, false));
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

void PHP::saveProfile(const QString& avatarId, const QString& firstName, const QString& lastName, Reply reply,
    const QString& dataType)
{
    QJsonObject profile;
    if (dataType == AVATAR)
        profile["avatar"] = avatarId;
    if (dataType == NAME || (dataType == AVATAR && Auth::type() == "user")) {
        profile["name"] = base64(firstName);
        profile["surname"] = base64(lastName);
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
    call("profile.getByUID", {{"userUID", userUID}, {"hash", QJsonValue()}}, reply,
        about({.userUID = userUID}));
}

void PHP::user_getByUIDs(Reply reply, const QJsonArray& users)
{
    call("profile.getByUIDs", {{"users", users}}, reply, about({.users = users}));
}

void PHP::call_getToads(Reply reply) { call("profile.latestToads", {}, reply); }
void PHP::auth_showRating(Reply reply, int value) { call("profile.setShowRating", {{"val", value}}, reply); }
void PHP::block_user(Reply reply, const QString& userUID) { call("block.set", {{"uid", userUID}}, reply); }

void PHP::unblock_user(Reply reply, const QString& userUID)
{
    call("block.release", {{"uid", userUID}}, reply);
}

// Chats

void PHP::chat_start(Reply reply, const QJsonArray& userUIDS, bool createChatOnly)
{
    call("chat.start", {{"userUIDS", userUIDS}}, reply,
        about({.userUIDs = userUIDS, .createChatOnly = createChatOnly}));
}

void PHP::call_chatCreateOrbifyn(Reply reply, quint32 orbifynid)
{
    call("chat.orbifynstart", {{"orbifynid", qint64(orbifynid)}}, reply);
}

void PHP::chat_getLatest(Reply reply, const QString& hash, const QString& ignore, int firstCount)
{
    const QJsonObject data {{"sort", "msg"}, {"hash", text(hash)}, {"ignore", text(ignore)},
        {"limit", firstCount ? firstCount : wholePage}};
    call("chat.hLatest", data, reply, about({.firstTime = firstCount != 0}));
}

void PHP::chat_getMessages(Reply reply, const QString& chatUID, const QString& hash, qint64 lastID,
    const QString& chatType, int firstCount)
{
    QJsonObject data {
        {"chatUID", chatUID}, {"hash", hash.isNull() ? "-1" : hash}, {"banan", 0}, {"stat", true}};
    if (lastID)
        data["banan"] = '-' + QString::number(lastID);
    else
        data["limit"] = firstCount ? firstCount : wholePage;
    setIfGiven(data, "tp", chatType);
    call("chat.hGetMessages", data, reply, about({.chatUID = chatUID, .firstTime = firstCount != 0}));
}

void PHP::chat_get(Reply reply, const QString& chatUID, bool fullKey, bool updateUnreaded)
{
    call("chat.get",
        {{"chatUID", chatUID}, {"fullKey", fullKey}, {"updateUnreaded", updateUnreaded}, {"ver", 1}}, reply);
}

void PHP::chat_updateUnreadedMessages(const QString& chatUID)
{
    call("chat.updateUnreaded", {{"chatUID", chatUID}}, {});
}

void PHP::chat_startOffline(Reply reply, const QString& userUID, const QString& securityKey)
{
    call("chat.startOffline", {{"userUID", userUID}, {"sKey", securityKey}}, reply);
}

void PHP::call_chatRemove(const QString& chatUID, const QString& userUID, Reply reply, Context context)
{
    call("chat.remove", {{"chatUID", chatUID}, {"userUID", userUID}}, reply, context);
}

void PHP::addUsersToChat(
    const QString& chatUID, const QJsonArray& users, Reply reply, const QString& requestID)
{
    call("chat.add", {{"chatUID", chatUID}, {"userUIDs", users}}, reply,
        about({.chatUID = chatUID, .users = users, .requestID = requestID}));
}

void PHP::changeChatTitle(const QString& uid, const QString& value, Reply reply, Context context)
{
    call("chat.topic", {{"chatUID", uid}, {"topic", value}}, reply, context);
}

void PHP::changeChatAvatar(const QString& uid, const QString& image, Reply reply)
{
    callPlain("chat.setAvatar", {{"chatUID", uid}, {"img", text(image)}}, reply);
}

// Companies, contacts and phone book

void PHP::company_getEPs(Reply reply, const QString& hash, const QString& id)
{
    const QString company = id.isNull() ? Config::BANK_COMPANY_ID() : id;
    call("company.get", {{"companyID", company}, {"hash", text(hash)}}, reply);
}

void PHP::company_get(Reply reply, const QString& hash)
{
    call("company.get", {{"hash", text(hash)}}, reply);
}

void PHP::company_startChat(Reply reply, int epID)
{
    call("company.startChat", {{"epID", epID}, {"ignoreMember", true}, {"ts", true}}, reply);
}

void PHP::call_openSupportChat(Reply reply, int epID)
{
    QJsonObject data {{"epID", epID}};
    if (Auth::type() == "guest")
        data["guestUID"] = Auth::uid();
    call("company.startChat", data, reply);
}

void PHP::getCompanyMemberProfile(Reply reply, const QString& uid, const QString& hash)
{
    call("company.getCompanyMemberData", {{"mUID", uid}, {"hash", text(hash)}}, reply);
}

void PHP::contacts_get(Reply reply, const QString& hash)
{
    call("contacts.get", {{"hash", text(hash)}, {"ver", 1}}, reply);
}

void PHP::bots_get(Reply reply, const QString& hash)
{
    call("contacts.botList", {{"hash", text(hash)}}, reply);
}

void PHP::addUserToMemo(Reply reply, const QString& uid, const QString& userName, const QString& info)
{
    const QJsonValue name = userName.isEmpty() ? QJsonValue() : QJsonValue(base64(userName));
    call("memobook.addContact", {{"uid", uid}, {"name", name}, {"info", info}, {"c", true}}, reply);
}

void PHP::phonebook_sync(Reply reply, const QJsonArray& phones, const QString& hash, const QString& devID)
{
    const QJsonObject data {
        {"phones", phones}, {"hash", hash.isEmpty() ? "0" : hash}, {"devID", devID}, {"ver", 1}};
    call("phonebook.sync", data, reply);
}

void PHP::phonebook_invite(Reply reply, const QString& phone)
{
    call("phonebook.invite", {{"phone", phone}, {"ver", 1}}, reply);
}

void PHP::findating_get(Reply reply, const QString& hash)
{
    call("findating.get", {{"hash", text(hash)}}, reply);
}

void PHP::search_all(Reply reply, const QString& value)
{
    call("search.all", {{"part", value}, {"ver", 1}}, reply);
}

void PHP::search_channel(Reply reply, const QString& value)
{
    call("irc.getByCodename", {{"code", value}}, reply);
}

void PHP::search_category(Reply reply, const QString& value)
{
    call("question.getCategories", {{"search", value}}, reply);
}

// Calls

void PHP::calls_get(Reply reply, const QString& hash) { call("call.getAll", {{"hash", text(hash)}}, reply); }

void PHP::sendNewCallInfo(CallsHistoryItemVO& newCall, Reply reply)
{
    QJsonObject data {{"cID", newCall.id()}, {"toUID", newCall.userUID()}, {"t", "placed"}};
    if (newCall.pid() > 0) {
        const QJsonObject entryPoint {{"pid", newCall.pid()}, {"pidTitle", text(newCall.title())}};
        data["data"] = Crypter::cryptAES(Json::write(entryPoint), Auth::uid());
    }
    call("call.set", data, reply);
}

void PHP::updateCallInfo(const QString& callId, const QString& callStatus, Reply reply)
{
    call("call.upd", {{"cID", callId}, {"t", callStatus}}, reply);
}

void PHP::markCallsSeen(Reply reply) { call("call.viewed", {}, reply); }

// Questions

void PHP::question_get(
    Reply reply, const QString& hash, const QString& quid, const QString& categories, int limit)
{
    const QJsonObject data {{"hash", text(hash)}, {"qUID", text(quid)}, {"categories", text(categories)},
        {"ver", 4}, {"limit", limit}};
    call("question.get", data, reply, about({.quid = quid, .limit = limit}));
}

void PHP::question_isPaid(Reply reply, const QString& quid)
{
    call("question.isPaid", {{"qUID", text(quid)}}, reply);
}

void PHP::question_create(Reply reply, const Question& question)
{
    QJsonObject data {{"text", question.text}, {"ver", 4}, {"type", question.type}};
    setTips(data, question);
    call("question.create", data, reply);
}

void PHP::question_edit(Reply reply, const QString& quid, const Question& question)
{
    QJsonObject data {{"qUID", quid}};
    setIfGiven(data, "text", question.text);
    setTips(data, question);
    call("question.edit", data, reply);
}

void PHP::question_answer(Reply reply, const QString& questionUID)
{
    call("question.answer", {{"qUID", questionUID}}, reply, about({.quid = questionUID}));
}

void PHP::question_answers(Reply reply, const QString& questionUID, const QString& hash)
{
    call("question.getAnswers", {{"qUID", questionUID}, {"hash", text(hash)}}, reply,
        about({.quid = questionUID}));
}

void PHP::question_top_reactions(Reply reply, const QString& chatUID)
{
    call("irc.getTopReactions", {{"chatUID", chatUID}}, reply, about({.chatUID = chatUID}));
}

void PHP::question_closeAnswer(Reply reply, const QString& status, const QString& uid, Context context)
{
    call("question.closeAnswer", {{"chatUID", uid}, {"status", status}}, reply, context);
}

void PHP::question_closePublicAnswer(
    Reply reply, const QString& status, const QString& questionUID, const QString& winnerUID, Context context)
{
    call("question.closePublicAnswer", {{"qUID", questionUID}, {"userUID", winnerUID}, {"status", status}},
        reply, context);
}

void PHP::question_close(Reply reply, const QString& uid)
{
    call("question.close", {{"qUID", uid}}, reply, about({.quid = uid}));
}

void PHP::question_getStatMy(Reply reply, const QString& hash)
{
    call("question.getUserStat", {{"hash", text(hash)}}, reply);
}

void PHP::question_getStatUser(Reply reply, const QString& userUID, const QString& hash)
{
    call(
        "question.getUserStat", {{"uid", userUID}, {"hash", text(hash)}}, reply, about({.userUID = userUID}));
}

void PHP::question_createFirstRavlo(Reply reply, const QString& currentLang, const QString& questionText)
{
    call("question.createFirstRavlo", {{"language", currentLang}, {"text", questionText}}, reply);
}

void PHP::complain_complain(
    Reply reply, const QString& type, const QString& data, const QString& reason, const QString& info)
{
    call("complain.add", {{"type", type}, {"data", data}, {"reason", reason}, {"info", info}}, reply);
}

void PHP::adminRavlo_changeRating(Reply reply, const QString& userUID)
{
    call("adminRavlo.changeRating", {{"uUID", userUID}, {"rating", -1}}, reply);
}

void PHP::adminRavlo_ban(Reply reply, const QString& userUID)
{
    call("adminRavlo.ban", {{"uUID", userUID}, {"reason", banReason}}, reply);
}

void PHP::adminRavlo_banForever(Reply reply, const QString& userUID)
{
    call("ban.byUser", {{"uid", userUID}, {"reason", banReason}}, reply);
}

// Channels

void PHP::channelStart(Reply reply, const QString& title, const QString& mode, const QJsonObject& settings)
{
    QJsonObject data;
    setIfGiven(data, "topic", title);
    setIfGiven(data, "type", mode);
    if (!settings.isEmpty())
        data["settings"] = settings;
    call("irc.start", data, reply);
}

void PHP::channelGet(Reply reply, const QString& hash)
{
    call("irc.channels", {{"my", false}, {"hash", text(hash)}}, reply);
}

void PHP::irc_updateSetting(Reply reply, const QString& chatUID, const QString& settingsType,
    const QJsonValue& value, Context context)
{
    call("irc.updateSetting", {{"cuid", chatUID}, {"k", settingsType}, {"val", value}}, reply, context);
}

void PHP::irc_setAvatar(Reply reply, const QString& channelUID, const QString& imageString)
{
    call("irc.setAvatar", {{"chatUID", channelUID}, {"img", text(imageString)}}, reply);
}

void PHP::irc_changeTopic(Reply reply, const QString& channelUID, const QString& value, Context context)
{
    call("irc.topic", {{"chatUID", channelUID}, {"topic", value}, {"b64", true}}, reply, context);
}

void PHP::irc_addModerator(Reply reply, const QString& channelUID, const QString& userUID, Context context)
{
    call("irc.addOP", {{"chatUID", channelUID}, {"uid", userUID}, {"remove", false}}, reply, context);
}

void PHP::irc_removeModerator(Reply reply, const QString& channelUID, const QString& userUID, Context context)
{
    call("irc.addOP", {{"chatUID", channelUID}, {"uid", userUID}, {"remove", true}}, reply, context);
}

void PHP::irc_getBans(Reply reply, const QString& channelUID, Context context)
{
    call("irc.getBans", {{"chatUID", channelUID}, {"ver", 1}}, reply, context);
}

void PHP::irc_getSettings(Reply reply, const QString& channelUID, Context context)
{
    call("irc.getSettings", {{"uid", channelUID}}, reply, context);
}

void PHP::irc_remove(Reply reply, const QString& channelUID, Context context)
{
    call("irc.close", {{"uid", channelUID}}, reply, context);
}

void PHP::irc_subscribe(Reply reply, const QString& channelUID, Context context)
{
    call("irc.signChannel", {{"cuid", channelUID}}, reply, context);
}

void PHP::irc_unsubscribe(Reply reply, const QString& channelUID, Context context)
{
    call("irc.exitChannel", {{"cuid", channelUID}}, reply, context);
}

void PHP::addBotToChannel(
    const QString& channelID, const QString& botID, Reply reply, const QString& requestID)
{
    call("irc.signBotToChannel", {{"cuid", channelID}, {"botUID", botID}, {"action", "sign"}}, reply,
        about({.chatUID = channelID, .botUID = botID, .requestID = requestID}));
}

void PHP::removeBotFromChannel(
    const QString& channelID, const QString& botID, Reply reply, const QString& requestID)
{
    call("irc.signBotToChannel", {{"cuid", channelID}, {"botUID", botID}, {"action", "delete"}}, reply,
        about({.chatUID = channelID, .botUID = botID, .requestID = requestID}));
}

// Paid bans

void PHP::loadPaidBanConfig(Reply reply) { call("paidBan.getPrice", {}, reply); }
void PHP::paidBan_getBan(Reply reply) { call("paidBan.getBan", {}, reply); }
void PHP::paidBan_getTopBans(Reply reply) { call("paidBan.getTopBans", {{"limit", 50}}, reply); }

void PHP::getFullBanData(Reply reply, int banID)
{
    call("paidBan.getBanByID", {{"id", banID}}, reply, about({.banId = banID}));
}

void PHP::requestPaidUserBan(
    Reply reply, const QString& userUID, int days, const QString& reason, bool incognito)
{
    call("paidBan.setBan", {{"uid", userUID}, {"days", days}, {"reason", reason}, {"incognito", incognito}},
        reply);
}

void PHP::requestFinishUserBan(Reply reply, int banID, const QString& transactionID)
{
    call("paidBan.registerSetBanPaid", {{"id", banID}, {"trid", transactionID}}, reply);
}

void PHP::requestUnban(Reply reply, const QString& userUID, const QString& reason)
{
    call("paidBan.removeBan", {{"uid", userUID}, {"reason", reason}}, reply);
}

void PHP::requestFinishUserUnban(Reply reply, int unbanRequestID, const QString& transactionID)
{
    call("paidBan.registerRemoveBanPaid", {{"id", unbanRequestID}, {"trid", transactionID}}, reply);
}

void PHP::requestBanProtection(Reply reply, const QString& userUID, int days)
{
    call("paidBan.setProtection", {{"uid", userUID}, {"days", days}}, reply);
}

void PHP::requestFinishBanProtection(Reply reply, int protectionRequestId, const QString& transactionID)
{
    call("paidBan.registerSetProtectionPaid", {{"id", protectionRequestId}, {"trid", transactionID}}, reply);
}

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

void PHP::stickers_get(Reply reply, const QString& hash)
{
    call("stickers.getList", {{"hash", text(hash)}}, reply);
}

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
        .data = signedWithKey("outTool.getLHashes", {{"hash", text(hash)}})});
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

    const QString endpoint
        = chunk.videoProtocol ? Config::URL_PHP_CORE_SERVER_FILE() : Config::URL_PHP_CORE_SERVER();
    form.send(endpoint, reply);
}

void PHP::files_savePublicImage(Reply reply, const QString& imageString, const QString& thumbString)
{
    callPlain("files.savePublicImage", {{"img", text(imageString)}, {"thumb", text(thumbString)}}, reply);
}

void PHP::files_forwardImage(Reply reply, const QString& imageID, const QString& key, const QString& chatUID,
    const QJsonObject& messageData)
{
    if (!hasSession())
        return;
    const QJsonObject data {{"uid", imageID}, {"sk", key}, {"targetChat", chatUID}};
    load({.url = Config::URL_PHP_CORE_SERVER_FILE(),
             .callBack = reply,
             .data = signedWithKey("files.forwardImage", data)},
        about({.chatUID = chatUID, .messageData = messageData}));
}

void PHP::call_eraseFile(const QString& thumbUID) { call("files.erase", {{"uid", thumbUID}}, {}); }

// Reports

void PHP::call_reportAdd(Reply reply, const QString& message, const QString& stock, const QString& lastError)
{
    if (!hasSession())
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
