/*
 * Turns a record of the server, or of the app itself, into a message that can be shown. setData()
 * copies the fields and stores the text as received; decrypt() later deciphers it, reads the
 * payload behind the marker and finds the links. From then on the getters for text, type and
 * pictures ask the payload first and fall back on the bare text. Status, text and likes are
 * written back to m_rawObject when they change, because getClone() builds its copy from that
 * alone.
 */
#include "vo/ChatMessageVO.h"

#include "Config.h"
#include "data/ChatSystemMessageData.h"
#include "data/GiftData.h"
#include "data/screenAction/IScreenAction.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/crypter/Crypter.h"
#include "sys/crypter/ImageCrypterOld.h"
#include "sys/echo/echo.h"
#include "sys/imageManager/LocalAvatars.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/usersManager/UsersManager.h"
#include "type/ChatMessageReactionType.h"
#include "type/ChatMessageType.h"
#include "type/TextMark.h"
#include "utils/Convert.h"
#include "utils/Json.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/chat/LinkVO.h"
#include "vo/chat/NewsMessageVO.h"
#include "vo/users/AvatarUrls.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {
// fillReactions() makes one element for each like, so the count decides how much memory is taken.
constexpr int mostLikes = 10000; // whatever a damaged count says
}

ChatMessageVO::ChatMessageVO(const QJsonObject& data)
{
    if (!data.isEmpty())
        setData(data);
}

// The order matters: setReceived() looks at the id, fillReactions() copies the id and the chat
// into each like, and the user is looked up last because the message hands over itself.
void ChatMessageVO::setData(const QJsonObject& data)
{
    m_isDisposed = false;
    m_rawObject = data;
    m_id = Convert::toNumber(data["id"_L1]);
    m_num = Convert::toInt32(data["num"_L1]);
    m_created = Convert::toNumber(data["created"_L1]);
    m_chatUID = Convert::toText(data["chat_uid"_L1]);
    m_status = Convert::toText(data["status"_L1]);
    m_delivery = Convert::toText(data["delivery"_L1]);
    m_userUID = Convert::toText(data["user_uid"_L1]);
    m_name = Convert::toText(data["user_name"_L1]);
    m_avatar = AvatarUrls::secured(Convert::asText(data["user_avatar"_L1]));
    // A record without this field leaves the earlier value in place, and so it is with
    // isEntryMessage.
    if (const QJsonValue value = data["orbifynId"_L1]; !value.isUndefined())
        orbifynId = Convert::toUint32(value);
    if (const QJsonValue value = data["isEntryMessage"_L1]; !value.isUndefined())
        isEntryMessage = Convert::truthy(value);
    // The presence of the key decides, whatever its value.
    m_plain = data.contains("usePlainText"_L1);
    stiking = STICKING_NOT_DEFINED; // the server's time may be another one than the phone's
    setReceived(Convert::toText(data["text"_L1]));
    fillReactions(data["reaction"_L1]);
    // A refill with the same sender keeps the user already held.
    if (!m_userUID.isEmpty() && (!m_user || m_user->uid() != m_userUID))
        m_user = UserUse(UsersManager::getUserByMessageObject(*this));
}

std::shared_ptr<ChatMessageVO> ChatMessageVO::getClone() const
{
    // The copy starts enciphered again and needs its own decrypt(). The forwarded mark is not in
    // the raw object, so it is carried over by hand.
    const auto clone = make<ChatMessageVO>(m_rawObject);
    clone->m_forwarded = m_forwarded;
    return clone;
}

void ChatMessageVO::dispose()
{
    m_isDisposed = true;
    m_rawObject = {};
    m_id = m_created = std::numeric_limits<double>::quiet_NaN();
    m_num = 0;
    for (QString* text : {&m_chatUID, &m_status, &m_delivery, &m_received, &m_text, &m_userUID, &m_name, &m_avatar,
             &m_imageKey, &phonebookName})
        *text = QString();
    m_plain = m_crypted = m_paranoic = m_failedPin = isEntryMessage = false;
    wasSmile = 0;
    orbifynId = 0;
    stiking = STICKING_NOT_DEFINED;
    m_links.clear();
    reactions.clear();
    m_user.release();
    dropPayload();
    // The member is emptied before dispose() runs, so a call that comes back here meanwhile finds
    // null and does not dispose twice.
    if (const auto ended = std::exchange(action, nullptr))
        ended->dispose();
    if (const auto ended = std::exchange(systemMessage, nullptr))
        ended->dispose();
}

QDateTime ChatMessageVO::date() const { return datePrecence().date().startOfDay(); }

QDateTime ChatMessageVO::datePrecence() const
{
    // Seconds with a fraction become whole milliseconds: 1.5 gives 1500. An unknown time gives an
    // invalid date, and date() then gives one too.
    return std::isnan(m_created) ? QDateTime()
                                 : QDateTime::fromMSecsSinceEpoch(Convert::toInt64(std::round(m_created * 1000)));
}

// A deleted message loses its links at once, so that none of them can still be opened.
void ChatMessageVO::setStatus(const QString& status)
{
    m_status = status;
    m_rawObject["status"_L1] = status;
    if (status == "deleted")
        m_links.clear();
}

// Text

void ChatMessageVO::setReceived(const QString& text)
{
    // Never null after this, only empty. decrypt() takes null, which dispose() leaves behind, as a
    // sign that there is nothing to decipher.
    m_received = text.isNull() ? "" : text;
    // Only a copy that awaits its confirmation, with its negative id, loses this mark; a server
    // text that begins the same way stays whole.
    if (m_id < 0 && m_received.startsWith(TextMark::LOCAL))
        m_received.remove(0, 1);
    if (m_received.startsWith(TextMark::INVOICE))
        m_received.remove(0, TextMark::INVOICE.size());
    // Everything worked out from the former text goes, so the next decrypt() starts afresh.
    m_text = "";
    m_crypted = true;
    m_failedPin = false;
    wasSmile = 0;
    m_links.clear();
    dropPayload();
}

void ChatMessageVO::updateText(const QString& text)
{
    setReceived(text);
    m_rawObject["text"_L1] = text;
    stiking = STICKING_NOT_DEFINED;
}

// Allows another try after a wrong PIN, and shuts a text already opened. Texts that are not behind
// a PIN stay deciphered.
void ChatMessageVO::setPin()
{
    if (!m_received.startsWith(TextMark::LOCKED))
        return;
    m_text = "";
    m_crypted = true;
    m_failedPin = false;
    m_links.clear();
    dropPayload();
}

void ChatMessageVO::decrypt(const QString& key, const QString& pin)
{
    // A text already deciphered is left alone, so repeated calls cost nothing until setReceived()
    // or setPin() marks it as enciphered again.
    if (!m_crypted || m_received.isNull() || !decipher(key, pin))
        return;
    m_crypted = false;
    // The payload comes before the links, because text() gives the payload's words once there is
    // one.
    readPayload();
    // What a payload does not show must not open at a tap.
    if (!m_payload || !m_payload->newsVO())
        m_links = LinkVO::find(text());
}

// False while the text stays enciphered.
bool ChatMessageVO::decipher(const QString& key, const QString& pin)
{
    // In a plain text the lock mark is just a character of the text.
    m_paranoic = !m_plain && m_received.startsWith(TextMark::LOCKED);
    if (!m_paranoic) {
        m_text = m_plain ? m_received : Crypter::decrypt(m_received, key);
        return true;
    }
    // After a wrong PIN further calls give up here instead of deciphering in vain. A missing PIN
    // is not counted as a wrong one, so the real one can still be tried later.
    if (m_failedPin || pin.isEmpty() || pin == ChatVO::NO_PIN)
        return false;
    wasSmile = 0;
    // Two layers: past the lock mark, the chat's key opens the outer one and the PIN the inner
    // one. An empty result is taken for a wrong PIN.
    const QString text = Crypter::decryptAES(Crypter::decrypt(m_received.mid(1), key), pin);
    m_failedPin = text.isEmpty();
    if (!m_failedPin)
        m_text = text;
    return !m_failedPin;
}

void ChatMessageVO::readPayload()
{
    const QLatin1String marker(Config::BOUNDS);
    if (!m_text.startsWith(marker))
        return;
    const QJsonValue payload = Json::parse(m_text.mid(marker.size()));
    if (payload.isObject()) {
        // The sender must be known: with nobody signed in, an empty uid would equal an empty uid
        // and count as the user's own.
        const bool isHere = !m_forwarded && !m_userUID.isEmpty() && isOwn();
        const ChatSystemMsgVO::Carrier carrier {
            .chatUID = m_chatUID, .senderUID = m_userUID, .messageId = m_id, .isOwn = isHere};
        m_payload = make<ChatSystemMsgVO>(payload.toObject(), carrier);
    } else if (!payload.isNull()) {
        // Without a payload the text stays as deciphered, marker included. A JSON null is passed
        // over without this report.
        echo("ChatMessageVO", "decrypt", "JSON ERROR (SystemMessage)", true);
    }
}

void ChatMessageVO::dropPayload()
{
    if (const auto payload = std::exchange(m_payload, nullptr))
        payload->dispose();
}

QString ChatMessageVO::text() const { return m_payload ? m_payload->text() : m_text; }

QString ChatMessageVO::textSmall() const { return m_payload ? m_payload->textSmall() : m_text; }

QString ChatMessageVO::typeEnum() const { return m_payload ? m_payload->type() : ChatMessageType::TEXT; }

// Pictures

QString ChatMessageVO::imageURLWithKey() const { return m_payload ? withImageKey(m_payload->imageURL()) : QString(); }

QString ChatMessageVO::imageThumbURLWithKey() const
{
    if (!m_payload)
        return {};
    // The picture of a news message is given as it is, without flag and key.
    if (const auto news = m_payload->newsVO(); news && !news->image.isEmpty())
        return news->image;
    return withImageKey(m_payload->imageThumbURL());
}

QString ChatMessageVO::withImageKey(const QString& address) const
{
    // Null stays null, since callers read it as having no picture; with the key appended it would
    // look like an address.
    if (address.isNull())
        return {};
    // Plain texts are the app's own rows; only questions have pictures among them.
    if (m_plain)
        m_imageKey = QuestionsManager::MESSAGE_KEY();
    if (m_imageKey.isEmpty()) {
        // The open chat is tried before the search by uid. If neither knows the chat, the key
        // stays empty and is looked up again next time.
        const auto current = ChatManager::getCurrentChat();
        const auto chat = current && current->uid() == m_chatUID ? current : ChatManager::getChatByUID(m_chatUID);
        m_imageKey = chat ? chat->getImageString() : "";
    }
    return address + ImageCrypterOld::imageKeyFlag + m_imageKey;
}

QString ChatMessageVO::avatar() const
{
    // Half the size is cut to a whole number before doubling, so the result is even: a finger size
    // of 90 gives 31.5, then 31, then 62.
    return AvatarUrls::isNone(m_avatar) ? QString()
                                        : AvatarUrls::sized(m_avatar, int(Config::FINGER_SIZE() * 0.35) * 2);
}

bool ChatMessageVO::isOwn() const { return m_userUID == Auth::uid(); }

QString ChatMessageVO::avatarForChat() const
{
    // Tips show the one who receives them, not the sender, so this comes before the check for the
    // user's own messages.
    if (m_payload && m_payload->method() == ChatSystemMsgVO::METHOD_TIPS_PAID) {
        if (const auto gift = m_payload->giftVO(); gift && gift->user)
            return gift->recieverSecret ? LocalAvatars::SECRET : gift->user->getAvatarURL();
    }
    if (isOwn())
        return {};
    const auto chat = ChatManager::getCurrentChat();
    // A sender in secret mode is shown with the picture the chat has for him, ahead of the
    // message's own.
    if (const auto sender = chat ? chat->getUser(m_userUID) : nullptr; sender && sender->secretMode())
        return sender->avatarURL();
    const QString own = avatar();
    return own.isEmpty() && m_user ? m_user->getAvatarURL() : own;
}

// Likes

void ChatMessageVO::fillReactions(const QJsonValue& counts)
{
    reactions.clear();
    // The counts come as JSON within a string. {"like":3,"mine":1} makes three likes, the first
    // with the user's uid and the others with none; a negative count makes no likes.
    const QJsonValue likes = counts.isString() ? Json::parse(counts.toString()) : QJsonValue();
    if (!likes.isObject())
        return;
    ChatMessageReaction like;
    like.id = m_id;
    like.chatUID = m_chatUID;
    like.reaction = ChatMessageReactionType::LIKE;
    reactions.assign(size_t(std::clamp(Convert::toInt32(likes["like"]), 0, mostLikes)), like);
    if (const QJsonValue mine = likes["mine"]; !reactions.empty() && Convert::isPresent(mine))
        reactions.front().userUID = Auth::uid();
}

// As the server does it.
void ChatMessageVO::countReactions()
{
    // Writes the form that fillReactions() reads, so a clone gets the same likes. Three likes with
    // the user's among them give a like of 3 and a mine of 1; no likes give null.
    const QJsonObject likes {{"like", qint64(reactions.size())}, {"mine", isLiked() ? QJsonValue(1) : QJsonValue()}};
    m_rawObject["reaction"_L1] = reactions.empty() ? QJsonValue() : QJsonValue(Json::write(likes));
}

void ChatMessageVO::addReaction(const ChatMessageReaction& reaction)
{
    reactions.push_back(reaction);
    countReactions();
}

void ChatMessageVO::removeReaction(const ChatMessageReaction& reaction)
{
    const QString me = Auth::uid();
    const bool isMine = reaction.userUID == me;
    // The likes of others read from a count have no uid, so any one of them stands for any other.
    // Of three likes with one the user's, taking back somebody else's leaves two, the user's still
    // there.
    const auto found = std::find_if(reactions.begin(), reactions.end(),
        [&](const ChatMessageReaction& each) { return (each.userUID == me) == isMine; });
    if (found != reactions.end())
        reactions.erase(found);
    countReactions();
}

bool ChatMessageVO::isLiked() const
{
    return std::any_of(reactions.begin(), reactions.end(),
        [me = Auth::uid()](const ChatMessageReaction& each) { return each.userUID == me; });
}

void ChatMessageVO::setLiked(bool isLiked)
{
    // Setting the same state again must not count a second like.
    if (isLiked == this->isLiked())
        return;
    ChatMessageReaction mine;
    mine.reaction = ChatMessageReactionType::LIKE;
    mine.userUID = Auth::uid();
    isLiked ? addReaction(mine) : removeReaction(mine);
}
