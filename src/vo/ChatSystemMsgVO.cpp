/*
 * Reads the JSON payload that a message carries behind a marker and words it for the chat and for
 * the list of chats. update() clears the object, copies the common fields, then lets readByType()
 * and the reader for contacts, events or gifts fill in the rest. What needs an object of its own
 * goes into the single m_view, which the typed getters cast back. text() and textSmall() try the
 * fixed notices first, then the events that name people, and only then what the payload says.
 */
#include "vo/ChatSystemMsgVO.h"

#include "Config.h"
#include "data/ChatMessageInvoiceData.h"
#include "data/GiftData.h"
#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/nameInChat.h"
#include "sys/stickerManager/StickerManager.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/video/VideoUploader.h"
#include "type/FileFormat.h"
#include "utils/Convert.h"
#include "utils/Json.h"
#include "utils/Urls.h"
#include "utils/isolated.h"
#include "vo/ChatMessageVO.h"
#include "vo/chat/MoneyTransferMessageVO.h"
#include "vo/chat/NewsMessageVO.h"
#include "vo/chat/PuzzleMessageVO.h"
#include "vo/chat/VideoMessageVO.h"
#include "vo/chat/VoiceMessageVO.h"
#include "vo/users/AvatarUrls.h"

#include <QJsonArray>

#include <cmath>

namespace {
using Msg = ChatSystemMsgVO;
// Width and height of a video whose payload does not tell them.
constexpr int unknownSize = 320;
constexpr int mostPeople = 50; // that one notice names

// Fixed words for a type and method: text for the chat, small for the list of chats.
struct Notice {
    const char* type;
    const char* method; // null = any
    LangText text;
    LangText small;
};
constexpr Notice notices[] = {
    {Msg::TYPE_RAVLO, Msg::METHOD_RAVLO_NOT_SATISFY, Lang::yourAnswerISNTCorrect, Lang::textQueNotSatisfied},
    {Msg::TYPE_RAVLO, Msg::METHOD_RAVLO_SATISFY_USER, Lang::yourAnswerFullySatisfidByUser, Lang::textQueSatisfied},
    {Msg::TYPE_RAVLO, Msg::METHOD_RAVLO_SATISFY, Lang::yourAnswerFullySatisfid, Lang::textQueSatisfied},
    {Msg::TYPE_RAVLO, Msg::METHOD_RAVLO_GOT_ANSWER, Lang::yourAnswerAlreadyCorrect, Lang::textQueGotAnswer},
    {Msg::TYPE_COMPLAIN, Msg::METHOD_COMPLAIN_BLOCK, Lang::youBeenBlocked, Lang::youBeenBlocked},
    {Msg::TYPE_COMPLAIN, Msg::METHOD_COMPLAIN_SPAM, Lang::yourActivConsidSpam, Lang::yourActivConsidSpam},
    {Msg::TYPE_COMPLAIN, Msg::METHOD_COMPLAIN_ABUSE, Lang::yourActivConsidAbuse, Lang::yourActivConsidAbuse},
    {Msg::TYPE_COMPLAIN, Msg::METHOD_COMPLAIN_STOP, Lang::chatBeenStopped, Lang::chatBeenStopped},
    {Msg::TYPE_SYSTEM, Msg::METHOD_CAMERA_ON, Lang::videoCallStarted, Lang::videoCallStarted},
    {Msg::TYPE_SYSTEM, Msg::METHOD_CAMERA_OFF, Lang::videoCallEnded, Lang::videoCallEnded},
    {Msg::TYPE_VOICE, nullptr, Lang::sentVoiceMessage, Lang::sentVoiceMessage},
    {Msg::TYPE_STICKER, nullptr, Lang::stikerSent, Lang::stikerSent},
    {Msg::TYPE_INVOICE, nullptr, Lang::sentInvoice, Lang::sentInvoice},
    {Msg::TYPE_MONEY, nullptr, Lang::moneyTransfer, Lang::moneyTransfer},
    {Msg::TYPE_GIFT, nullptr, Lang::giftSent, Lang::giftSent},
    {Msg::TYPE_FORWARDED, nullptr, Lang::forwardedMessage, Lang::forwardedMessage},
};

const Notice* noticeOf(const QString& type, const QString& method)
{
    for (const Notice& notice : notices) {
        // The first row that fits wins. A voice message fits its row with any method or none,
        // while a system message with an unlisted method fits no row and is worded by plainText().
        if (type == QLatin1String(notice.type) && (!notice.method || method == QLatin1String(notice.method)))
            return &notice;
    }
    return nullptr;
}

// The question service writes its verdicts with either letter.
QString kindOf(const QString& type)
{
    // The constant's own spelling is returned, so that the exact comparisons further on hold.
    // Other types must match letter for letter.
    for (const char* kind : {Msg::TYPE_RAVLO, Msg::TYPE_COMPLAIN}) {
        if (type.compare(QLatin1String(kind), Qt::CaseInsensitive) == 0)
            return kind;
    }
    return type;
}

QString fileURL(const QString& uid) { return Urls::file(Config::URL_PHP_CORE_SERVER_FILE(), Auth::key(), uid); }

// value() gives a null string for a part that is not there, where an index past the end would be
// an error.
int numberIn(const QStringList& parts, int index) { return Convert::toInt(Convert::parseNumber(parts.value(index))); }
}

// The counterpart of read(): the marker, then the object as JSON.
QString ChatSystemMsgVO::write(const QJsonObject& payload) { return Config::BOUNDS + Json::write(payload); }

QJsonObject ChatSystemMsgVO::read(const QString& text)
{
    const QLatin1String marker(Config::BOUNDS);
    // The marker must stand at the very start. Without it, or with JSON that is no object, the
    // result is an empty object.
    return text.startsWith(marker) ? Json::parse(text.mid(marker.size())).toObject() : QJsonObject();
}

// Finds the marker at any place in the text, unlike read().
bool ChatSystemMsgVO::isIn(const QString& text) { return text.contains(QLatin1String(Config::BOUNDS)); }

QString ChatSystemMsgVO::membersText(const QString& method, const QString& who, const QStringList& whom)
{
    // Any method other than adding is worded as a removal, so callers pass only one of the two.
    const bool isAdding = method == QLatin1String(METHOD_USER_ADD);
    const LangText verb = isAdding ? Lang::textAdded : Lang::textRemoved;
    const LangText place = isAdding ? Lang::toThisChat : Lang::fromThisChat;
    QStringList names;
    // Each name is isolated by itself, so that one written from right to left cannot reorder its
    // neighbours or the app's words. Ann adding Bob and Eve reads as Ann, the verb, "Bob, Eve",
    // the place.
    for (const QString& name : whom)
        names.append(isolated(name));
    return QStringList {isolated(who), verb.text(), names.join(", "), place.text()}.join(' ');
}

ChatSystemMsgVO::ChatSystemMsgVO(const QJsonObject& payload, const Carrier& carrier) { update(payload, carrier); }

void ChatSystemMsgVO::update(const QJsonObject& payload, const Carrier& carrier)
{
    // One object may be filled many times, and the readers set only what their kind has; without
    // this, a picture's address would outlive a change to a plain notice.
    dispose();
    m_type = kindOf(Convert::toText(payload["type"]));
    m_method = Convert::toText(payload["method"]);
    m_title = Convert::toText(payload["title"]);
    m_fileType = Convert::toText(payload["fileType"]);
    m_chatUID = carrier.chatUID;
    m_senderUID = carrier.senderUID;
    // Runs after the title and file type are copied, because it replaces the one and chooses by
    // the other.
    readByType(payload, carrier);
    const QJsonValue data = payload["additionalData"];
    // A contact is told by its method alone, whatever its type, so this is asked before the types.
    if (m_method == METHOD_CONTACT)
        readContact(Convert::toText(data));
    else if (m_type == TYPE_CHAT_SYSTEM)
        readChatEvent(payload, carrier);
    else if (m_type == TYPE_GIFT && data.isObject())
        m_view = make<GiftData>(data.toObject(), carrier.chatUID);
}

void ChatSystemMsgVO::dispose()
{
    // Must come before m_view is emptied, as forwardVO() reads it. The forwarded message disposes
    // of its own payload in turn, so forwards within forwards end one after another.
    if (const auto forwarded = forwardVO())
        forwarded->dispose();
    m_view = nullptr;
    m_tipsWinner.release();
    m_botMenu = {};
    for (QString* text : {&m_type, &m_method, &m_title, &m_chatUID, &m_senderUID, &m_fileType, &m_imageURL,
             &m_imageThumbURL, &m_imageUID, &m_fileID, &m_uid, &m_phone, &m_avatarURL})
        *text = QString();
    m_people.clear();
    m_originalImageWidth = m_originalImageHeight = m_stikerId = m_stikerVersion = 0;
    m_orbifynID = 0;
}

void ChatSystemMsgVO::readByType(const QJsonObject& payload, const Carrier& carrier)
{
    const QJsonValue data = payload["additionalData"];
    if (m_type == TYPE_SYSTEM && !m_method.isNull()) {
        // The method need only contain the word, in any case. If both are found, off wins; if
        // neither, the method itself becomes the title.
        const bool isOn = m_method.contains(QLatin1String(METHOD_CAMERA_ON), Qt::CaseInsensitive);
        const bool isOff = m_method.contains(QLatin1String(METHOD_CAMERA_OFF), Qt::CaseInsensitive);
        m_title = isOff ? Lang::videoCallEnded.text() : isOn ? Lang::videoCallStarted.text() : m_method;
    } else if (m_type == TYPE_VOICE) {
        m_title = Lang::sentVoiceMessage;
        m_view = make<VoiceMessageVO>(data.toObject());
    } else if (m_type == TYPE_INVOICE) {
        m_title = Lang::sentInvoice;
        // An invoice is read from the whole payload, not from additionalData alone.
        m_view = ChatMessageInvoiceData::createFromObject(payload);
    } else if (m_type == TYPE_FILE) {
        readFile(payload, carrier);
    } else if (m_type == TYPE_STICKER) {
        m_title = Lang::stikerSent;
        // "12,3" is sticker 12 in version 3.
        const QStringList parts = Convert::toText(data).split(',');
        m_stikerId = numberIn(parts, 0);
        m_stikerVersion = numberIn(parts, 1);
    } else if (m_type == TYPE_FORWARDED) {
        const auto message = make<ChatMessageVO>();
        // Marked before it is filled, so that it counts as forwarded from the start. When it is
        // deciphered, readPayload() then never treats its payload as the user's own.
        message->setForwarded();
        message->setData(data.toObject());
        m_view = message;
    } else if (m_type == TYPE_MONEY) {
        m_title = Lang::moneyTransfer;
        // Without an object there is no view, but the notice is still shown.
        if (data.isObject())
            m_view = make<MoneyTransferMessageVO>(data.toObject());
    } else if (m_type == TYPE_GIFT) {
        // The gift itself is made in update(), which has the carrier's chat at hand.
        m_title = Lang::giftSent;
    }
}

// Files

bool ChatSystemMsgVO::isSendingMethod() const
{
    // The three stages of sending a file. With any other method the readers of pictures and videos
    // make no address.
    return m_method == METHOD_FILE_SENDED || m_method == METHOD_FILE_SENDING || m_method == METHOD_FILE_START_SEND;
}

void ChatSystemMsgVO::readFile(const QJsonObject& payload, const Carrier& carrier)
{
    // The title of a file message is the file's name. It gives way to the app's words here, and
    // readDocument() puts it back for ordinary documents.
    const QString name = std::exchange(m_title, Lang::sentFile);
    const QString data = Convert::toText(payload["additionalData"]);
    if (m_fileType == FILETYPE_IMG || m_fileType == FILETYPE_IMG_CRYPTED) {
        m_imageUID = readPicture(data);
    } else if (m_fileType == FILETYPE_PUZZLE_CRYPTED) {
        m_fileID = readPicture(data);
        // The puzzle needs its picture: readPicture() gives null when there is none to show, and
        // then no view is made.
        if (const QJsonValue puzzle = payload["puzzleData"]; puzzle.isObject() && !m_fileID.isEmpty())
            m_view = make<PuzzleMessageVO>(puzzle.toObject());
    } else if (m_fileType == FILETYPE_VIDEO) {
        readVideo(data, payload["videoData"], carrier);
    } else if (!name.isEmpty()) {
        readDocument(name, data, payload["size"]);
    }
}

// A picture is described by its file uid, width and height.
QString ChatSystemMsgVO::readPicture(const QString& description)
{
    if (description.isEmpty() || !isSendingMethod())
        return {};
    // "abc,640,480" gives the address of file abc and a size of 640 by 480. The text is not empty
    // here, so there is a first part.
    const QStringList parts = description.split(',');
    m_imageURL = fileURL(parts[0]);
    m_imageThumbURL = m_imageURL + "&thumb=true";
    m_originalImageWidth = numberIn(parts, 1);
    m_originalImageHeight = numberIn(parts, 2);
    return parts[0];
}

void ChatSystemMsgVO::readVideo(const QString& thumbUID, const QJsonValue& data, const Carrier& carrier)
{
    if (thumbUID.isEmpty() || !isSendingMethod())
        return;
    // The thumbnail can be shown even without videoData; the size is then the one for unknown
    // videos, 320 by 320.
    m_imageThumbURL = fileURL(thumbUID) + "&thumb=true";
    m_originalImageWidth = m_originalImageHeight = unknownSize;
    if (!data.isObject())
        return;
    // With videoData the video's own measures replace that size. A video not yet loaded is marked
    // as rejected if no uploader works on its message; a message without an id, NaN, is not
    // judged.
    const auto video = make<VideoMessageVO>(thumbUID, data.toObject(), carrier.isOwn);
    m_originalImageWidth = video->thumbWidth;
    m_originalImageHeight = video->thumbHeight;
    // Nobody goes on with it: it can only be sent anew.
    if (!video->loaded && !std::isnan(carrier.messageId) && !VideoUploader::existUploaderWithId(carrier.messageId))
        video->rejected = true;
    m_view = video;
}

void ChatSystemMsgVO::readDocument(const QString& name, const QString& uid, const QJsonValue& size)
{
    // A document named like "Trip.MP4" is shown as a video, already loaded, provided its file is
    // known and the method is one of sending. Any other document keeps its name as the title.
    const bool isVideo = getFileFormat(name).compare(QLatin1String(FileFormat::MP4), Qt::CaseInsensitive) == 0;
    if (!isVideo || uid.isEmpty() || m_fileType.isNull() || !isSendingMethod()) {
        m_title = name;
        return;
    }
    // From here on fileText() words it as a video too.
    m_fileType = FILETYPE_VIDEO;
    const auto video = make<VideoMessageVO>();
    video->thumbUID = uid;
    video->title = name;
    video->size = Convert::toUint32(size);
    video->loaded = true;
    m_originalImageWidth = m_originalImageHeight = unknownSize;
    m_view = video;
}

// The part after the last dot: "a.tar.gz" gives "gz". A name without a dot comes back whole.
QString ChatSystemMsgVO::getFileFormat(const QString& fileName) { return fileName.section('.', -1); }

QString ChatSystemMsgVO::stickerURL() const
{
    // Id 0 means no sticker was read, and the address is null.
    return m_stikerId == 0 ? QString() : StickerManager::getSticker(m_stikerId, m_stikerVersion);
}

// Contacts and events

void ChatSystemMsgVO::readContact(const QString& description)
{
    // The parts are uid, phone, number and picture, in this order. Those missing at the end become
    // null texts.
    const QStringList parts = description.split(',');
    m_uid = parts.value(0);
    m_phone = parts.value(1);
    m_orbifynID = quint32(numberIn(parts, 2));
    m_avatarURL = AvatarUrls::secured(parts.value(3));
}

void ChatSystemMsgVO::readChatEvent(const QJsonObject& payload, const Carrier& carrier)
{
    const QJsonValue data = payload["additionalData"];
    if (m_method == METHOD_TIPS_PAID) {
        readTips(data, carrier.chatUID);
    } else if (m_method == METHOD_GIFT_IN_GROUP_CHAT) {
        // There is one entry even when the uid is missing; eventText() relies on it when it takes
        // the first.
        m_people = {Convert::toText(data["toUID"])};
    } else if (m_method == METHOD_USER_ADD || m_method == METHOD_USER_REMOVE) {
        // The uids come as a JSON array written into a string, such as ["u1","u2"]. What cannot be
        // read as an array names nobody.
        const QJsonArray uids = Json::parse(Convert::asText(data)).toArray();
        // The sender decides how long the list is, so the people after the fiftieth are left out.
        for (qsizetype i = 0; i < std::min<qsizetype>(uids.size(), mostPeople); ++i)
            m_people.append(Convert::toText(uids[i]));
    } else if (m_method == METHOD_NEWS) {
        m_view = make<NewsMessageVO>(payload);
    } else if (m_method == METHOD_BOT_MENU) {
        m_botMenu = Json::parse(Convert::asText(data))["menu"].toObject();
    }
}

void ChatSystemMsgVO::readTips(const QJsonValue& tips, const QString& chatUID)
{
    // A gift is made even from tips that are no object, so giftVO() is not null for this method.
    // Its user may still be, and callers check that.
    const auto gift = tips.isObject() ? make<GiftData>(tips.toObject(), chatUID) : make<GiftData>();
    if (const QJsonValue winner = tips["user"]; winner.isObject()) {
        // His name and picture are the bank's to tell.
        const auto known = UsersManager::getFullUserData(Convert::asText(winner["uid"]));
        // Only the uid is handed on, so that a name or picture written into the message does not
        // reach the user's record.
        gift->user = known ? known : UsersManager::getUserByChatUserObject({{"uid", winner["uid"]}});
        gift->recieverSecret = Convert::truthy(tips["recieverSecret"]); // he need not be the partner
        m_tipsWinner = UserUse(gift->user);
    }
    m_view = gift;
}

// Texts

// A notice looks like the app's own words, so none of the sender's are in it: it names people as this phone knows them.
QString ChatSystemMsgVO::eventText() const
{
    if (m_type != TYPE_CHAT_SYSTEM)
        return {};
    if (m_method == METHOD_GIFT_IN_GROUP_CHAT) {
        // Without a recipient nobody is named, and the notice just says that a gift was sent.
        return m_people.first().isEmpty() ? Lang::giftSent.text()
                                          : isolated(nameInChat(m_chatUID, m_people.first())) + ' '
                + Lang::receivedGifyFrom + ' ' + isolated(nameInChat(m_chatUID, m_senderUID));
    }
    if (m_method != METHOD_USER_ADD && m_method != METHOD_USER_REMOVE)
        return {};
    QStringList names;
    for (const QString& uid : m_people)
        names.append(nameInChat(m_chatUID, uid));
    // The names go in bare, because membersText() isolates them itself.
    return membersText(m_method, nameInChat(m_chatUID, m_senderUID), names);
}

QString ChatSystemMsgVO::text() const
{
    // Fixed notices come first, so for these kinds a title written by the sender is not shown.
    if (const Notice* notice = noticeOf(m_type, m_method))
        return notice->text;
    // An empty result means that the payload is no event that names people, and the search goes
    // on.
    if (const QString event = eventText(); !event.isEmpty())
        return event;
    if (!m_botMenu.isEmpty())
        return Convert::toText(m_botMenu["title"]);
    return plainText();
}

QString ChatSystemMsgVO::textSmall() const
{
    if (const Notice* notice = noticeOf(m_type, m_method))
        return notice->small;
    if (m_type == TYPE_CHAT_SYSTEM && m_method == METHOD_GIFT_IN_GROUP_CHAT)
        return Lang::giftSent;
    // Such a message would otherwise be an empty line in the list of chats.
    if (m_method == METHOD_TIPS_PAID && m_title.isEmpty())
        return Lang::promisedTips;
    const QString event = eventText();
    return event.isEmpty() ? plainText() : event;
}

QString ChatSystemMsgVO::plainText() const
{
    // A verdict or complaint gets here only with a method that the table lacks. It shows nothing
    // rather than the sender's title under the app's name.
    if (m_type == TYPE_RAVLO || m_type == TYPE_COMPLAIN)
        return {};
    if (m_type == TYPE_SYSTEM)
        return m_method;
    if (m_type == TYPE_FILE)
        return fileText();
    return m_method == METHOD_VI_COMPLETE ? Lang::VICompletedText : m_title;
}

// A picture is worded only once it is sent, a video in each of the three stages. Otherwise the
// text is null.
QString ChatSystemMsgVO::fileText() const
{
    if (m_fileType == FILETYPE_PUZZLE_CRYPTED)
        return Lang::sentPuzzle;
    if (m_fileType == FILETYPE_IMG || m_fileType == FILETYPE_IMG_CRYPTED)
        return m_method == METHOD_FILE_SENDED ? Lang::sentImage.text() : QString();
    if (m_fileType == FILETYPE_VIDEO)
        return isSendingMethod() ? Lang::sentVideo.text() : QString();
    return Lang::sentFile;
}

// Views

template <class View> std::shared_ptr<View> ChatSystemMsgVO::viewAs() const
{
    // The cast gives null when m_view is empty or holds another kind, so callers can ask for any
    // view and test the result instead of the type.
    return std::dynamic_pointer_cast<View>(m_view);
}

std::shared_ptr<VoiceMessageVO> Msg::voiceVO() const { return viewAs<VoiceMessageVO>(); }
std::shared_ptr<ChatMessageInvoiceData> Msg::invoiceVO() const { return viewAs<ChatMessageInvoiceData>(); }
std::shared_ptr<ChatMessageVO> Msg::forwardVO() const { return viewAs<ChatMessageVO>(); }
std::shared_ptr<GiftData> Msg::giftVO() const { return viewAs<GiftData>(); }
std::shared_ptr<VideoMessageVO> Msg::videoVO() const { return viewAs<VideoMessageVO>(); }
std::shared_ptr<PuzzleMessageVO> Msg::puzzleVO() const { return viewAs<PuzzleMessageVO>(); }
std::shared_ptr<MoneyTransferMessageVO> Msg::moneyTransferVO() const { return viewAs<MoneyTransferMessageVO>(); }
std::shared_ptr<NewsMessageVO> Msg::newsVO() const { return viewAs<NewsMessageVO>(); }
