#pragma once

#include "platform/Callback.h"
#include "sys/php/PHPRespond.h"
#include "sys/signals/Signal.h"
#include "utils/Convert.h"

#include <QJsonArray>
#include <QJsonObject>

#include <limits>

class CallsHistoryItemVO;

// The HTTP API: one operation for each method of the server, named after it. A null text is sent as null.
// Calls that need a session vanish without one, and are answered only as long as it lasts. See also PHPChats.cpp,
// PHPQuestions.cpp.
class PHP {
public:
    using Reply = Answer<PHPRespond>;
    using Context = std::shared_ptr<Object>;

    // The error of a request that did not get through.
    static constexpr const char* NETWORK_ERROR = "io";

    static inline constinit Signal<> S_COMPLETE {"PHP.S_COMPLETE"};
    static inline constinit Signal<> S_ERROR {"PHP.S_ERROR"};

    // Session and login
    static void auth_requestCode(Reply reply, const QString& phone, const QString& devID, Context context = {});
    static void auth_requestCall(Reply reply, const QString& phone, const QString& devID);
    // A good reply has set the session key before its caller sees it.
    static void auth_sendCode(Reply reply, const QString& phone, const QString& devID, const QString& code,
        const QString& version, const QString& deviceName, Context context = {});
    static void auth_getCurrentUser(Reply reply, const QString& hash = {});
    // What both replies say of the user; one who came from the community has his names in a code of their own there.
    static QJsonValue updateShadowProfile(const QJsonValue& data);
    static void auth_logout(Reply reply = {});
    static void set_token(Reply reply, const QString& token);
    static void call_ping(Reply reply);
    static void call_gelLocation(Reply reply);

    // Profile and users. Phones are written in base 62.
    static constexpr const char* AVATAR = "avatar";
    static constexpr const char* NAME = "name";
    static void saveProfile(const QString& avatarId, const QString& firstName, const QString& lastName, Reply reply,
        const QString& dataType);
    static void changeUserAvatar(const QString& image, Reply reply);
    static void profile_getOrbifynGallery(quint32 orbifynid, Reply reply);
    static void getUserByPhone(const QString& phone, Reply reply, bool full = false);
    static void user_getByUIDs(Reply reply, const QJsonArray& users); // {uid, hash} each
    static void call_getToads(Reply reply);
    static void auth_showRating(Reply reply, int value);
    static void block_user(Reply reply, const QString& userUID);
    static void unblock_user(Reply reply, const QString& userUID);

    // Chats. A first page has a size of its own, `firstCount`; 0 asks for a whole page.
    static constexpr int WHOLE_PAGE = 50;
    static void chat_start(Reply reply, const QJsonArray& userUIDS, bool createChatOnly = false);
    static void call_chatCreateOrbifyn(Reply reply, quint32 orbifynid);
    static void chat_getLatest(Reply reply, const QString& hash, const QString& ignore = {}, int firstCount = 0);
    // With `lastID`, the messages before it.
    static void chat_getMessages(Reply reply, const QString& chatUID, const QString& hash, qint64 lastID = 0,
        const QString& chatType = {}, int firstCount = 0);
    static void chat_get(Reply reply, const QString& chatUID, bool fullKey = true, bool updateUnreaded = true);
    static void chat_updateUnreadedMessages(const QString& chatUID, Reply reply = {});
    static void chat_startOffline(Reply reply, const QString& userUID, const QString& securityKey);
    static void call_chatRemove(const QString& chatUID, const QString& userUID, Reply reply, Context context = {});
    static void addUsersToChat(const QString& chatUID, const QJsonArray& users, Reply reply, const QString& requestID);
    static void changeChatTitle(const QString& uid, const QString& value, Reply reply, Context context = {});
    static void changeChatAvatar(const QString& uid, const QString& image, Reply reply);

    // Companies, contacts and phone book
    static void company_get(Reply reply, const QString& hash = {});
    static void company_startChat(Reply reply, int epID);
    static void contacts_get(Reply reply, const QString& hash = {});
    static void bots_get(Reply reply, const QString& hash = {});
    static void addUserToMemo(Reply reply, const QString& uid, const QString& userName = {}, const QString& info = "");
    static void phonebook_sync(Reply reply, const QJsonArray& phones, const QString& hash, const QString& devID);
    static void phonebook_invite(Reply reply, const QString& phone);
    static void search_all(Reply reply, const QString& value);
    static void search_category(Reply reply, const QString& value);

    // Calls
    static void calls_get(Reply reply, const QString& hash);
    static void sendNewCallInfo(CallsHistoryItemVO& call, Reply reply = {});
    static void updateCallInfo(const QString& callId, const QString& callStatus, Reply reply = {});
    static void markCallsSeen(Reply reply = {});

    // Questions. Categories are ids joined by ",".
    struct Question {
        QString text {};
        double tipsAmount = std::numeric_limits<double>::quiet_NaN(); // NaN = no tips
        QString tipsCurrency {};
        QString categories {};
        bool incognito = false;
        QString type = QStringLiteral("private"); // of a new question
    };
    static void question_get(Reply reply, const QString& hash = {}, const QString& quid = {},
        const QString& categories = {}, int limit = 50);
    static void question_isPaid(Reply reply, const QString& quid);
    static void question_create(Reply reply, const Question& question);
    static void question_edit(Reply reply, const QString& quid, const Question& question);
    static void question_answer(Reply reply, const QString& questionUID);
    static void question_answers(Reply reply, const QString& questionUID, const QString& hash);
    static void question_top_reactions(Reply reply, const QString& chatUID);
    static void question_closeAnswer(Reply reply, const QString& status, const QString& uid, Context context = {});
    static void question_closePublicAnswer(
        Reply reply, const QString& status, const QString& questionUID, const QString& winnerUID, Context context = {});
    static void question_close(Reply reply, const QString& uid);
    static void question_getStatMy(Reply reply, const QString& hash);
    static void question_getStatUser(Reply reply, const QString& userUID, const QString& hash);
    static void question_createFirstRavlo(Reply reply, const QString& currentLang, const QString& questionText);
    static void complain_complain(
        Reply reply, const QString& type, const QString& data, const QString& reason, const QString& info);
    static void adminRavlo_changeRating(Reply reply, const QString& userUID);
    static void adminRavlo_ban(Reply reply, const QString& userUID);
    static void adminRavlo_banForever(Reply reply, const QString& userUID);

    // Channels
    static void channelStart(
        Reply reply, const QString& title = {}, const QString& mode = {}, const QJsonObject& settings = {});
    static void channelGet(Reply reply, const QString& hash);
    static void irc_updateSetting(Reply reply, const QString& chatUID, const QString& settingsType,
        const QJsonValue& value, Context context = {});
    static void irc_setAvatar(Reply reply, const QString& channelUID, const QString& imageString);
    static void irc_changeTopic(Reply reply, const QString& channelUID, const QString& value, Context context = {});
    static void irc_getBans(Reply reply, const QString& channelUID, Context context = {});
    static void irc_getSettings(Reply reply, const QString& channelUID, Context context = {});
    static void irc_remove(Reply reply, const QString& channelUID, Context context = {});
    static void irc_subscribe(Reply reply, const QString& channelUID, Context context = {});
    static void irc_unsubscribe(Reply reply, const QString& channelUID, Context context = {});
    static void addBotToChannel(const QString& channelID, const QString& botID, Reply reply, const QString& requestID);
    static void removeBotFromChannel(
        const QString& channelID, const QString& botID, Reply reply, const QString& requestID = {});

    // Paid bans
    static void loadPaidBanConfig(Reply reply);
    static void paidBan_getBan(Reply reply);
    static void paidBan_getTopBans(Reply reply);
    static void getFullBanData(Reply reply, int banID);
    static void requestPaidUserBan(
        Reply reply, const QString& userUID, int days, const QString& reason, bool incognito);
    static void requestFinishUserBan(Reply reply, int banID, const QString& transactionID);
    static void requestUnban(Reply reply, const QString& userUID, const QString& reason);
    static void requestFinishUserUnban(Reply reply, int unbanRequestID, const QString& transactionID);
    static void requestBanProtection(Reply reply, const QString& userUID, int days);
    static void requestFinishBanProtection(Reply reply, int protectionRequestId, const QString& transactionID);

    // Referral, configuration and other
    static void referral_enterCode(Reply reply, const QString& code, const QString& deviceID);
    static void referral_getReferralProgramData(Reply reply);
    static void referral_getCode(Reply reply);
    static void referral_getInvite(Reply reply);
    static void call_getConfig(Reply reply);
    static void info_saveLog(
        Reply reply, const QString& product, const QString& act, const QString& data, const QString& platform);
    static void langhash_get(Reply reply, const QString& hash);

    // Files
    struct Chunk {
        QByteArray bytes {};
        QString fileName {};
        int fileIndex = 0;
        qint64 chunkSize = 0;
        qint64 totalSize = 0;
        qint64 position = 0;
        QString chatUID {};
        QString type {};
        bool crypted = false;
        QString imageUID {};
        bool videoProtocol = false;
    };
    static void file_chunkUpload(Reply reply, const Chunk& chunk);
    static void files_savePublicImage(Reply reply, const QString& imageString, const QString& thumbString);
    // `key`: the keys of both chats, enciphered under the session key.
    static void files_forwardImage(Reply reply, const QString& imageID, const QString& key, const QString& chatUID,
        const QJsonObject& messageData);

    // Reports
    static void call_reportAdd(Reply reply, const QString& message, const QString& stock, const QString& lastError);
    static void call_statVI(const QString& action, const QString& text = "");

    // Offered; the app does without them so far
    static void auth_getUserByPhone(Reply reply, const QString& value);
    static void user_getByUID(Reply reply, const QString& userUID);
    static void company_getEPs(Reply reply, const QString& hash, const QString& id = {}); // null = the bank itself
    static void call_openSupportChat(Reply reply, int epID);
    static void getCompanyMemberProfile(Reply reply, const QString& uid, const QString& hash = {});
    static void findating_get(Reply reply, const QString& hash = {});
    static void search_channel(Reply reply, const QString& value);
    static void irc_addModerator(Reply reply, const QString& channelUID, const QString& userUID, Context context = {});
    static void irc_removeModerator(
        Reply reply, const QString& channelUID, const QString& userUID, Context context = {});
    static void out_getWSSHost(Reply reply);
    static void form_getFormData(Reply reply, const QString& formID, const QString& chatUID);
    static void stickers_get(Reply reply, const QString& hash = {});
    static void call_eraseFile(const QString& thumbUID);

private:
    static void call(const char* method, const QJsonObject& data, const Reply& reply, const Context& context = {},
        bool crypt = true);
    static void callPlain(const char* method, const QJsonObject& data, const Reply& reply);
    static Context about(PHPRequest request);
    static constexpr auto orNull = &Convert::orNull;
    static void setIfGiven(QJsonObject& data, const char* name, const QString& value);
};
