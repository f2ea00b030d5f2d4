#include "langs/Lang.h"
#include "platform/Clock.h"
#include "sys/auth/Auth.h"
#include "sys/payments/PayConfig.h"
#include "sys/usersManager/UsersManager.h"
#include "type/ChatRoomType.h"
#include "utils/Convert.h"
#include "utils/Digest.h"
#include "utils/Json.h"
#include "utils/findFirst.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/chat/ForThisDevice.h"
#include "vo/chat/QuestionRows.h"
#include "vo/company/EntryPointVO.h"

#include <algorithm>
#include <cmath>

namespace {
QJsonValue oldestOf(const QJsonArray& page)
{
    QJsonValue oldest;
    for (const QJsonValue& message : page)
        oldest = Convert::toNumber(message["id"]) > 0 ? message : oldest;
    return oldest;
}

// What is loaded above the page.
ChatVO::Messages above(const QJsonArray& page, const ChatVO& chat)
{
    const double id = Convert::toNumber(oldestOf(page)["id"]);
    ChatVO::Messages found;
    for (const auto& message : chat.messages())
        if (message->id() > 0 && message->id() < id)
            found.push_back(message);
    return found;
}
}

// Last message

void ChatVO::setLastMessage(const QJsonObject& data)
{
    if (data.isEmpty()) {
        if (const auto ended = std::exchange(m_messageVO, nullptr))
            ended->dispose();
        return;
    }
    if (!m_messageVO)
        m_messageVO = make<ChatMessageVO>();
    m_messageVO->setData(data);
    m_hasAnswer |= m_messageVO->id() > 0;
    if (isMe(m_messageVO->userUID()))
        m_unreaded = 0;
}

void ChatVO::setNewUreadedMessage(const QJsonObject& data, bool incUnreadCount)
{
    setLastMessage(data);
    if (incUnreadCount && !isMe(messageWriterUID()))
        ++m_unreaded;
}

// What a company says in a chat without messages; empty in other chats.
QJsonObject ChatVO::greeting() const
{
    if (m_type != ChatRoomType::COMPANY || m_pid < 0)
        return {};
    QJsonObject greeting {{"id", 0}, {"usePlainText", true}, {"created", Clock::unixMilliseconds() / 1000},
        {"user_avatar", avatar()}, {"user_name", m_title},
        {"text",
            m_pid == PayConfig::EP_PAYMENTS() ? Lang::epPaymentsFirstMessage.text() : Lang::howMayIHelpYou.text()}};
    if (const auto point = Auth::getPhaseByID(m_pid)) {
        greeting["user_avatar"] = point->avatarURL();
        greeting["user_name"] = point->title;
        greeting["text"] = point->message;
    }
    return greeting;
}

QString ChatVO::message()
{
    if (!m_messageVO)
        return "";
    m_messageVO->decrypt(chatSecurityKey(), m_pin);
    if (m_messageVO->crypted())
        return Lang::cryptedMessage;
    if (m_messageVO->status() == "cleaned" && m_messageVO->textSmall().isEmpty())
        return Lang::cleanedMessage;
    return m_messageVO->status() == "deleted" ? Lang::deletedMessage.text() : m_messageVO->textSmall();
}

double ChatVO::messageID() const { return m_messageVO ? m_messageVO->id() : 0; }

QString ChatVO::messageStatus() const { return m_messageVO ? m_messageVO->status() : ""; }

QString ChatVO::messageWriterUID() const { return m_messageVO ? m_messageVO->userUID() : ""; }

int ChatVO::wasSmile() const { return m_messageVO ? m_messageVO->wasSmile : 1; }

void ChatVO::setWasSmile(int value)
{
    if (m_messageVO)
        m_messageVO->wasSmile = value;
}

qint64 ChatVO::getTime() const
{
    const double seconds = m_messageVO ? m_messageVO->created() : 0;
    return seconds == 0 || std::isnan(seconds) ? m_created : Convert::toInt64(std::round(seconds * 1000));
}

QDateTime ChatVO::getDate() const { return getPrecenceDate().date().startOfDay(); }

QDateTime ChatVO::getPrecenceDate() const { return QDateTime::fromMSecsSinceEpoch(getTime()); }

// Loaded messages

void ChatVO::fill(ChatMessageVO& message, const QJsonObject& data)
{
    message.setData(data);
    if (const QString avatar = getUserAvatar(message.userUID()); !avatar.isEmpty())
        message.setAvatar(avatar);
}

std::shared_ptr<ChatMessageVO> ChatVO::makeMessage(const QJsonObject& data)
{
    const auto message = make<ChatMessageVO>();
    fill(*message, data);
    return message;
}

QString ChatVO::companyAvatar() const
{
    const auto point = Auth::getPhaseByID(m_pid);
    return point ? point->avatarURL() : QString();
}

bool ChatVO::isJoinedBy(const QJsonArray& page) const
{
    const Messages older = above(page, *this);
    const QJsonValue oldest = oldestOf(page);
    return older.empty() || getMessageById(Convert::toNumber(oldest["id"]))
        || older.back()->num() + 1 == Convert::toInt32(oldest["num"]);
}

// What is loaded stays the same record, so that its row stays, too.
bool ChatVO::setMessages(const QJsonArray& page)
{
    const QString hash = Digest::md5(Json::write(page));
    if (hash == lastMessagesHash)
        return false;
    Messages messages = isJoinedBy(page) ? above(page, *this) : Messages();
    disposeMessagesWithoutID();
    const bool isCompany = m_type == ChatRoomType::COMPANY;
    const QString avatar = isCompany ? companyAvatar() : QString();
    for (auto i = page.size(); i-- > 0;) {
        if (!page[i].isObject())
            continue;
        const QJsonObject data = page[i].toObject();
        auto message = getMessageById(Convert::toNumber(data["id"]));
        if (!message)
            message = makeMessage(data);
        else if (message->rawObject() != data)
            fill(*message, data);
        if (isCompany)
            message->setAvatar(avatar);
        message->stiking = ChatMessageVO::STICKING_NOT_DEFINED; // another one may stand above it now
        messages.push_back(message);
    }
    m_messages.swap(messages);
    for (const auto& former : messages)
        if (std::find(m_messages.begin(), m_messages.end(), former) == m_messages.end())
            former->dispose();
    lastMessagesHash = hash;
    m_hasAnswer |= oldestReceived() != nullptr;
    if (const QJsonObject greets = greeting(); m_messages.empty() && !greets.isEmpty())
        m_messages.push_back(make<ChatMessageVO>(greets));
    addQuestionRows();
    return true;
}

void ChatVO::addMessages(const QJsonArray& olderPage)
{
    Messages older;
    const QString avatar = m_type == ChatRoomType::COMPANY ? companyAvatar() : QString();
    for (auto i = olderPage.size(); i-- > 0;) {
        QJsonObject data = olderPage[i].toObject();
        if (data.isEmpty())
            continue;
        if (m_type == ChatRoomType::COMPANY)
            data["user_avatar"] = avatar;
        older.push_back(makeMessage(data));
    }
    if (older.empty())
        return;
    const auto below = firstReceived();
    if (below != m_messages.end())
        (*below)->stiking = ChatMessageVO::STICKING_NOT_DEFINED;
    m_messages.insert(below, older.begin(), older.end());
    lastMessagesHash = QString();
}

ChatVO::Messages::const_iterator ChatVO::firstReceived() const
{
    return std::find_if(m_messages.begin(), m_messages.end(), [](const auto& message) { return !message->isAppRow(); });
}

std::shared_ptr<ChatMessageVO> ChatVO::oldestReceived() const
{
    return findFirst(m_messages, [](const auto& message) { return message->id() > 0; });
}

std::shared_ptr<ChatMessageVO> ChatVO::newestReceived() const
{
    const auto found
        = std::find_if(m_messages.rbegin(), m_messages.rend(), [](const auto& message) { return message->id() > 0; });
    return found == m_messages.rend() ? nullptr : *found;
}

bool ChatVO::isHistoryLoaded() const
{
    const auto oldest = oldestReceived();
    return oldest && oldest->num() == 1;
}

void ChatVO::disposeMessages()
{
    for (const auto& message : std::exchange(m_messages, {}))
        message->dispose();
    lastMessagesHash = QString();
    m_questionInfoRow = nullptr;
}

void ChatVO::disposeMessagesWithoutID()
{
    m_questionInfoRow = nullptr;
    const auto end = firstReceived();
    const Messages rows(m_messages.cbegin(), end);
    m_messages.erase(m_messages.cbegin(), end);
    for (const auto& row : rows)
        row->dispose();
}

std::shared_ptr<ChatMessageVO> ChatVO::getMessageById(double id) const
{
    return findFirst(m_messages, [&](const auto& message) { return message->id() == id; });
}

std::shared_ptr<ChatMessageVO> ChatVO::updateMessage(const QJsonObject& data, bool mid)
{
    const double id = Convert::toNumber(data["id"]);
    if (m_messageVO && m_messageVO->id() == id) {
        // News of an edit name only what changed.
        QJsonObject whole = data.contains("created") ? QJsonObject() : m_messageVO->rawObject();
        for (auto field = data.begin(); field != data.end(); ++field)
            whole.insert(field.key(), field.value());
        m_messageVO->setData(whole);
    }
    if (const auto message = mid ? nullptr : getMessageById(id)) {
        message->updateText(Convert::toText(data["text"]));
        if (data.contains("status"))
            message->setStatus(Convert::toText(data["status"]));
        return message;
    }
    // The app's own rows have the id 0.
    const double copyId = -Convert::toNumber(data["mid"]);
    const auto copy = copyId < 0 && id >= 0 ? getMessageById(copyId) : nullptr;
    if (copy)
        copy->setData(data);
    return copy;
}

bool ChatVO::deleteMessage(double id)
{
    const auto message = getMessageById(id);
    if (message) {
        const auto next = m_messages.erase(std::find(m_messages.begin(), m_messages.end(), message));
        if (next != m_messages.end())
            (*next)->stiking = ChatMessageVO::STICKING_NOT_DEFINED; // another one stands above it now
        lastMessagesHash = QString();
    }
    if (m_messageVO && m_messageVO->id() == id) {
        // The greeting of a company stands for a message, the parts of a question do not.
        const auto isMessage = [&](const auto& each) {
            return !each->action && !(m_type == ChatRoomType::QUESTION && each->isAppRow());
        };
        const auto last = std::find_if(m_messages.rbegin(), m_messages.rend(), isMessage);
        setLastMessage(last == m_messages.rend() ? QJsonObject() : (*last)->rawObject());
    }
    return message != nullptr;
}

QString ChatVO::getUserAvatar(const QString& uid)
{
    const auto record = UsersManager::getFullUserData(uid);
    QString avatar = record ? record->getAvatarURL() : QString();
    if (const auto member = avatar.isNull() ? getUser(uid) : nullptr)
        avatar = member->avatarURL();
    if (!avatar.isEmpty())
        m_avatars.insert(uid, avatar);
    return m_avatars.value(uid);
}

// Reading

QString ChatVO::getMsgStatusCode(double id) const
{
    if (id < 0) {
        const auto message = id == messageID() ? m_messageVO : getMessageById(id);
        const bool isNotice = message && forThisDevice(*message, *this) == ForThisDevice::Notice;
        return isNotice ? QString() : ChatMessageVO::STATUS_SENDING;
    }
    if (m_type == ChatRoomType::CHANNEL || stat().isEmpty())
        return {};
    return isReadByOthers(id) ? ChatMessageVO::STATUS_READ : ChatMessageVO::STATUS_SENT;
}

// Questions

bool ChatVO::setQuestion(const std::shared_ptr<QuestionVO>& question)
{
    if (question && question == getQuestion()) {
        // Once somebody answers it stays as it is, but an addition may have left just before.
        const auto shown
            = std::count_if(m_messages.cbegin(), firstReceived(), [](const auto& row) { return !row->action; });
        const bool hasMore = shown < std::ssize(question->messages());
        if (m_type != ChatRoomType::QUESTION || (!hasMore && question->answersCount() > 0))
            return false;
        disposeMessagesWithoutID();
        addQuestionRows();
        return true;
    }
    m_question = question;
    m_truncatedTitles.clear();
    if (!question)
        return false;
    addQuestionRows();
    hideAsker();
    updateTitle();
    return true;
}

bool ChatVO::isPublicQuestion() const { return m_type == ChatRoomType::CHANNEL && !m_questionID.isEmpty(); }

QString ChatVO::nameOfAsker() const
{
    const auto question = getQuestion();
    if (!question)
        return Lang::question;
    if (question->incognito())
        return Lang::textIncognito;
    const QString name = question->user() ? question->user()->getDisplayName() : QString();
    return name.isEmpty() ? Lang::question.text() : name;
}

// The server lists who asks a public question like any other member.
void ChatVO::hideAsker()
{
    const auto question = getQuestion();
    const auto owner = getUser(m_ownerUID);
    if (owner && question && question->incognito() && question->type() == "public")
        owner->setSecret(true);
}

void ChatVO::addQuestionRows()
{
    if (m_type != ChatRoomType::QUESTION)
        return;
    const auto question = getQuestion();
    if (!question || (!m_messages.empty() && m_messages.front()->isAppRow()))
        return;
    lastMessagesHash = QString();
    const QuestionRows rows(*question, getUserAvatar(question->userUID()));
    m_questionInfoRow = rows.info;
    m_messages.insert(m_messages.begin(), rows.all.begin(), rows.all.end());
}

QString ChatVO::getQuestionUserUID() const
{
    const QString uid = Convert::toText(m_questionMessage["user_uid"]);
    return uid.isNull() ? "" : uid;
}
