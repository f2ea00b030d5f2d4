#pragma once

#include "platform/Callback.h"
#include "sys/signals/Signal.h"

#include <QByteArray>
#include <QJsonValue>
#include <QString>

// One value for each text key, kept over restarts; and whole files at full paths. Nobody is called within the
// call: the answer comes a frame after the work has ended.
//
//     Store::save(Store::VAR_CHATS, reply);
//     Store::load(Store::VAR_CHATS, [](const QJsonValue& chats, bool error) { ... });
//
// A key never saved is an error, a saved null is none. What concerns one key happens in the order asked for.
class Store {
public:
    using Reply = Answer<QJsonValue, bool, QString>; // value, error, key
    static void save(const QString& key, const QJsonValue& value, Reply reply = {});
    static void load(const QString& key, Reply reply);
    static void remove(const QString& key, Reply reply = {});

    // Who writes such a file otherwise may write it after the logout has wiped the folder.
    using FileReply = Answer<QByteArray, bool, QString>; // bytes, error, path
    static void saveFile(const QString& path, const QByteArray& bytes, FileReply reply = {});
    static void loadFile(const QString& path, FileReply reply);
    static void removeFile(const QString& path);

    // A text that others keep in files of their own, enciphered as the values are; null when it can't be done.
    static QString seal(const QString& text);
    static QString open(const QString& sealed);

    // Wipes the whole folder, other classes' files included, and the cache's. Requests made meanwhile are dropped
    // unanswered.
    static void clearAll(Answer<> done = {});
    static bool isClearing();
    // At its start: whoever holds back files to save drops them.
    static inline constinit Signal<> S_CLEARING {"Store.S_CLEARING"};

    static QString storeDirectory();

    static constexpr const char* VAR_SCREEN = "screen";
    static constexpr const char* VAR_LANGUAGE_ID = "language_id";
    static constexpr const char* VAR_LANGUAGE_HASHES = "language_hashes";
    static constexpr const char* VAR_ROOT_SCREEN_TAB = "rootScreenTab";
    static constexpr const char* VAR_CHATS = "chats";
    static constexpr const char* VAR_CHANNELS = "channels";
    static constexpr const char* VAR_CHANNELS_HASH = "VAR_CHANNELS_HASH";
    static constexpr const char* VAR_CONTACTS = "contacts";
    static constexpr const char* VAR_CONTACTS_HASH = "contactsHash";
    static constexpr const char* VAR_PHONEBOOK_USERS = "phonebookUsers";
    static constexpr const char* VAR_PHONEBOOK_USERS_HASH = "phonebookUsersHash";
    static constexpr const char* VAR_BOTS = "varBots";
    static constexpr const char* VAR_BOTS_HASH = "varBotsHash";
    static constexpr const char* CHAT_SETTINGS = "chatSettings"; // + chat uid
    static constexpr const char* VAR_DO_NOT_SHOW_QUESTION_RULES = "varDoNotShowQuestionRules";
    static constexpr const char* VAR_STICKERS = "stickers";
    static constexpr const char* VAR_STICKERS_HASH = "stickersHash";
    static constexpr const char* FIRST_INSTALL_TIME = "firstInstallTime";
    static constexpr const char* MY_REFERRAL_CODE = "myReferralCode";
    static constexpr const char* REFERRAL_PROGRAM_DATA = "referralProgramData";
    static constexpr const char* REFERRAL_PROGRAM_AGREEMENT_ACCEPTED = "referralProgramAgreementAccepted";
    static constexpr const char* VAR_USER_ORBIFYN_PHOTOS = "VAR_USER_ORBIFYN_PHOTOS"; // + community id
    static constexpr const char* VAR_GIFTS_TUTORIAL_SHOWN = "varGiftsTutorialShown";
    static constexpr const char* VAR_CALLS = "varCalls";
    static constexpr const char* VAR_CALLS_HASH = "varCallsHash";
    static constexpr const char* CATEGORY_NEED_DISCLAIMER = "categoryNeedDisclaimer";
    static constexpr const char* VAR_PAYING_UIDS = "willpay_uids"; // who has paid tips himself
    static constexpr const char* VAR_PAID_QUESTIONS = "paidQuestions"; // until the server knows
    static constexpr const char* SHOW_QUESTION_INFO = "ShowQueInfo"; // the way to the rules is to be shown
    static constexpr const char* SHOW_INFO_BOX = "showInfoBox"; // "1" = it has been closed
    static constexpr const char* VAR_ANSWERS = "answers";
    static constexpr const char* ANSWERS_FOR_QUESTION = "answersForQuestion"; // + question uid
    static constexpr const char* VAR_RAVLO_STAT = "RavloStatMy";
    static constexpr const char* VAR_RAVLO_STAT_USER = "RavloStatUser"; // + "_" + user uid
    static constexpr const char* HAS_SWISS_ACCOUNT = "has_swiss_account";
    static constexpr const char* VAR_MY_BANS = "varMyBans";
    static constexpr const char* VAR_TOP_BANS = "varTopBans";
};
