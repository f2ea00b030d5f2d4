#pragma once

#include "vo/chat/ChatMessageReaction.h"
#include "vo/users/UserUse.h"

#include <QDateTime>

#include <cmath>
#include <vector>

class ChatSystemMessageData;
class ChatSystemMsgVO;
class IScreenAction;
class LinkVO;

// A message of a chat, or a row that the app itself puts among the messages.
//
// Its text stays enciphered until decrypt(), which also finds the links and the payload in it. A message may be
// filled again with another one. Ids: of the server above 0, of a copy that awaits its confirmation the time of
// sending with a minus, 0 or NaN of the app's own rows.
class ChatMessageVO : public Object {
public:
    static constexpr const char* STATUS_SENDING = "statusSending";
    static constexpr const char* STATUS_SENT = "statusSent";
    static constexpr const char* STATUS_READ = "statusRead";
    enum Sticking { STICKING_NOT_DEFINED, STICKING_YES, STICKING_NO };

    explicit ChatMessageVO(const QJsonObject& data = {});
    void setData(const QJsonObject& data);
    std::shared_ptr<ChatMessageVO> getClone() const;
    void dispose();
    bool isDisposed() const { return m_isDisposed; }

    double id() const { return m_id; }
    void setId(double id) { m_id = id; }
    bool isAppRow() const { return m_id == 0 || std::isnan(m_id); } // and so without a day of its own
    qint32 num() const { return m_num; } // 1 = the first of its chat
    double created() const { return m_created; } // Unix seconds
    // Local, so worked out each time: the phone travels.
    QDateTime date() const; // the day
    QDateTime datePrecence() const; // the moment
    const QString& chatUID() const { return m_chatUID; }
    const QString& status() const { return m_status; } // "deleted", "cleaned" or null
    void setStatus(const QString& status);
    const QString& delivery() const { return m_delivery; }
    void setDelivery(const QString& delivery) { m_delivery = delivery; }
    const QJsonObject& rawObject() const { return m_rawObject; } // follows edits and likes, so that copies do too

    // Text. A text behind a PIN waits for the right one; after a wrong one it waits for setPin().
    void decrypt(const QString& key, const QString& pin = {});
    void setPin();
    void updateText(const QString& text); // the sender changed it
    bool crypted() const { return m_crypted; }
    bool paranoic() const { return m_paranoic; } // behind a PIN; known once decrypt() was tried
    QString text() const; // of a payload its notice
    QString textSmall() const; // the same for lists of chats
    const QString& unparsedText() const { return m_text; }
    const QString& originalText() const { return m_received; }
    const std::vector<std::shared_ptr<LinkVO>>& linksArray() const { return m_links; }

    // Payload
    const std::shared_ptr<ChatSystemMsgVO>& systemMessageVO() const { return m_payload; }
    QString typeEnum() const; // a ChatMessageType
    QString imageURLWithKey() const; // addresses for the image loader; null without a picture
    QString imageThumbURLWithKey() const;
    // Whoever forwards a message writes the sender into it: nothing in it may count as the user's own.
    void setForwarded() { m_forwarded = true; }
    bool isForwarded() const { return m_forwarded; }

    // Sender
    const QString& userUID() const { return m_userUID; }
    bool isOwn() const; // the signed-in user wrote it
    const QString& name() const { return m_name; }
    const std::shared_ptr<UserVO>& userVO() const { return m_user.get(); }
    QString avatar() const;
    void setAvatar(const QString& avatar) { m_avatar = avatar; }
    QString avatarForChat() const; // beside the message; null for the user's own
    QString phonebookName {};
    quint32 orbifynId = 0;

    // Likes
    std::vector<ChatMessageReaction> reactions {};
    void addReaction(const ChatMessageReaction& reaction);
    void removeReaction(const ChatMessageReaction& reaction);
    bool isLiked() const; // by the signed-in user
    void setLiked(bool isLiked);

    // Rows
    bool isEntryMessage = false; // opens the composer of questions
    std::shared_ptr<IScreenAction> action {}; // of an action row
    std::shared_ptr<ChatSystemMessageData> systemMessage {}; // of a notice
    int wasSmile = 0; // 1 = the text has no smiles, 2 = it has, 0 = not looked yet
    Sticking stiking = STICKING_NOT_DEFINED; // to the message above

private:
    void setReceived(const QString& text);
    void fillReactions(const QJsonValue& counts);
    void countReactions();
    bool decipher(const QString& key, const QString& pin);
    void readPayload();
    void dropPayload();
    QString withImageKey(const QString& address) const;

    bool m_isDisposed = false;
    QJsonObject m_rawObject {};
    double m_id = std::numeric_limits<double>::quiet_NaN();
    qint32 m_num = 0;
    double m_created = std::numeric_limits<double>::quiet_NaN();
    QString m_chatUID {};
    QString m_status {};
    QString m_delivery {};

    QString m_received = "";
    QString m_text = "";
    bool m_plain = false;
    bool m_crypted = true;
    bool m_paranoic = false;
    bool m_failedPin = false;
    bool m_forwarded = false;
    std::vector<std::shared_ptr<LinkVO>> m_links {};
    std::shared_ptr<ChatSystemMsgVO> m_payload {};

    QString m_userUID {};
    QString m_name {};
    QString m_avatar {};
    UserUse m_user {};

    mutable QString m_imageKey {};
};
