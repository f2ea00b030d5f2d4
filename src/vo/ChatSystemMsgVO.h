#pragma once

#include "vo/users/UserUse.h"

#include <QJsonObject>

class ChatMessageInvoiceData;
class ChatMessageVO;
class GiftData;
class MoneyTransferMessageVO;
class NewsMessageVO;
class PuzzleMessageVO;
class VideoMessageVO;
class VoiceMessageVO;

// The payload of a message that is more than text: a file, a sticker, an invoice, a notice. Peers write it, so
// anything in it may be missing or of another kind, and then reads as nothing.
class ChatSystemMsgVO : public Object {
public:
    static constexpr const char* TYPE_FILE = "file";
    static constexpr const char* TYPE_NOTICE = "notice";
    static constexpr const char* TYPE_CONTACT = "contact";
    static constexpr const char* TYPE_STICKER = "sticker";
    static constexpr const char* TYPE_MESSAGE = "typeMessage";
    static constexpr const char* TYPE_SYSTEM = "system";
    static constexpr const char* TYPE_INVOICE = "invoice";
    static constexpr const char* TYPE_VOICE = "voice";
    static constexpr const char* TYPE_FORWARDED = "forwarded";
    static constexpr const char* TYPE_RAVLO = "ravlo"; // verdicts of the question service
    static constexpr const char* TYPE_COMPLAIN = "Complain";
    static constexpr const char* TYPE_LOCAL_QUESTION = "localQuestion"; // rows of the composer of questions
    static constexpr const char* TYPE_TEXT = "text";
    static constexpr const char* TYPE_GIFT = "gift";
    static constexpr const char* TYPE_CHAT_SYSTEM = "chatSystem";
    static constexpr const char* TYPE_MONEY = "money";

    static constexpr const char* FILETYPE_IMG = "img";
    static constexpr const char* FILETYPE_IMG_CRYPTED = "cimg";
    static constexpr const char* FILETYPE_PUZZLE_CRYPTED = "cimgPuzzle";
    static constexpr const char* FILETYPE_VIDEO = "video";
    static constexpr const char* FILETYPE_FILE = "file";

    static constexpr const char* METHOD_FILE_START_SEND = "fileStartSend";
    static constexpr const char* METHOD_FILE_SENDING = "fileSending";
    static constexpr const char* METHOD_FILE_SENDED = "fileSended";
    static constexpr const char* METHOD_FILE_ERROR = "fileError";
    static constexpr const char* METHOD_CONTACT = "contactSended";
    static constexpr const char* METHOD_STICKER = "stickerSended";
    static constexpr const char* METHOD_CAMERA_ON = "cameraon";
    static constexpr const char* METHOD_CAMERA_OFF = "cameraoff";
    static constexpr const char* METHOD_VI_COMPLETE = "VIComplete";
    static constexpr const char* METHOD_RAVLO_NOT_SATISFY = "notSatisfy";
    static constexpr const char* METHOD_RAVLO_SATISFY_USER = "satisfyUser";
    static constexpr const char* METHOD_RAVLO_SATISFY = "satisfy";
    static constexpr const char* METHOD_RAVLO_GOT_ANSWER = "gotAnswer";
    static constexpr const char* METHOD_COMPLAIN_BLOCK = "block";
    static constexpr const char* METHOD_COMPLAIN_SPAM = "spam";
    static constexpr const char* METHOD_COMPLAIN_ABUSE = "abuse";
    static constexpr const char* METHOD_COMPLAIN_STOP = "stop";
    static constexpr const char* METHOD_LOCAL_EXTRA_TIPS = "extraTips";
    static constexpr const char* METHOD_LOCAL_SECRET = "secret";
    static constexpr const char* METHOD_LOCAL_TYPE = "type";
    static constexpr const char* METHOD_LOCAL_LANGUAGES = "languages";
    static constexpr const char* METHOD_USER_ADD = "userAdd";
    static constexpr const char* METHOD_USER_REMOVE = "userRemove";
    static constexpr const char* METHOD_MONEY_TRANSFER = "moneyTransfer";
    static constexpr const char* METHOD_TIPS_PAID = "methodTipsPaid";
    static constexpr const char* METHOD_GIFT_IN_GROUP_CHAT = "methodGiftInGroupChat";
    static constexpr const char* METHOD_NEWS = "news";
    static constexpr const char* METHOD_BOT_MENU = "botMenu";

    // The text of a message with this payload.
    static QString write(const QJsonObject& payload);
    static QJsonObject read(const QString& text); // as it was written; empty without a payload
    static bool isIn(const QString& text);
    // "Anna added Ben, Carla to this chat", of METHOD_USER_ADD or METHOD_USER_REMOVE.
    static QString membersText(const QString& method, const QString& who, const QStringList& whom);

    // The message that carries it
    struct Carrier {
        QString chatUID {};
        QString senderUID {};
        double messageId = std::numeric_limits<double>::quiet_NaN();
        bool isOwn = false; // the signed-in user wrote it: only then may it name files of this device
    };
    ChatSystemMsgVO(const QJsonObject& payload, const Carrier& carrier);
    void update(const QJsonObject& payload, const Carrier& carrier); // replaces all of it
    void dispose();

    const QString& type() const { return m_type; }
    const QString& method() const { return m_method; }
    const QString& title() const { return m_title; } // of a document the file's name
    QString text() const; // what the message says; null = nothing
    QString textSmall() const; // the same for lists of chats

    // Files
    const QString& fileType() const { return m_fileType; }
    const QString& imageURL() const { return m_imageURL; } // carries the session key
    const QString& imageThumbURL() const { return m_imageThumbURL; }
    const QString& imageUID() const { return m_imageUID; }
    const QString& fileID() const { return m_fileID; } // of a puzzle's picture
    static constexpr int imageWidth = 320; // as a picture is forwarded
    static constexpr int imageHeight = 320;
    int originalImageWidth() const { return m_originalImageWidth; }
    int originalImageHeight() const { return m_originalImageHeight; }
    static QString getFileFormat(const QString& fileName); // its extension

    // Stickers
    qint32 stikerId() const { return m_stikerId; }
    qint32 stikerVersion() const { return m_stikerVersion; }
    QString stickerURL() const; // null without a sticker

    // Contact cards
    const QString& uid() const { return m_uid; }
    const QString& phone() const { return m_phone; }
    quint32 orbifynID() const { return m_orbifynID; }
    const QString& avatarURL() const { return m_avatarURL; }

    const QJsonObject& botMenu() const { return m_botMenu; } // {title, items: [{text, action}]}

    // At most one of them is there.
    std::shared_ptr<VoiceMessageVO> voiceVO() const;
    std::shared_ptr<ChatMessageInvoiceData> invoiceVO() const;
    std::shared_ptr<ChatMessageVO> forwardVO() const;
    std::shared_ptr<GiftData> giftVO() const;
    std::shared_ptr<VideoMessageVO> videoVO() const;
    std::shared_ptr<PuzzleMessageVO> puzzleVO() const;
    std::shared_ptr<MoneyTransferMessageVO> moneyTransferVO() const;
    std::shared_ptr<NewsMessageVO> newsVO() const;

private:
    void readByType(const QJsonObject& payload, const Carrier& carrier);
    void readFile(const QJsonObject& payload, const Carrier& carrier);
    bool isSendingMethod() const; // the file is on its way, or there
    QString readPicture(const QString& description);
    void readVideo(const QString& thumbUID, const QJsonValue& data, const Carrier& carrier);
    void readDocument(const QString& name, const QString& uid, const QJsonValue& size);
    void readContact(const QString& description);
    void readChatEvent(const QJsonObject& payload, const Carrier& carrier);
    void readTips(const QJsonValue& tips, const QString& chatUID);
    QString eventText() const;
    QString plainText() const;
    QString fileText() const;
    template <class View> std::shared_ptr<View> viewAs() const;

    QString m_type {};
    QString m_method {};
    QString m_title {};
    QString m_chatUID {};
    QString m_senderUID {};
    QStringList m_people {}; // whom the event in the chat is about

    QString m_fileType {};
    QString m_imageURL {};
    QString m_imageThumbURL {};
    QString m_imageUID {};
    QString m_fileID {};
    int m_originalImageWidth = 0;
    int m_originalImageHeight = 0;

    qint32 m_stikerId = 0;
    qint32 m_stikerVersion = 0;

    QString m_uid {};
    QString m_phone {};
    quint32 m_orbifynID = 0;
    QString m_avatarURL {};

    QJsonObject m_botMenu {};
    std::shared_ptr<Object> m_view {};
    UserUse m_tipsWinner {};
};
