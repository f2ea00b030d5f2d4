#include "vo/QuestionVO.h"

#include "sys/auth/Auth.h"
#include "sys/crypter/Crypter.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/usersManager/UsersManager.h"
#include "utils/Convert.h"
#include "utils/Json.h"
#include "vo/ChatSystemMsgVO.h"

#include <algorithm>
#include <cmath>

namespace {
// An addition begins with its time in Unix seconds and one more character.
constexpr int timeLength = 10;
constexpr int headLength = timeLength + 1;

// A picture comes as the bare payload of a message.
QString decipher(const QString& cipher)
{
    const QString text = Crypter::decrypt(cipher, QuestionsManager::MESSAGE_KEY());
    const QJsonObject payload = text.startsWith('{') ? Json::parse(text).toObject() : QJsonObject();
    return payload["type"] == QLatin1String(ChatSystemMsgVO::TYPE_FILE) ? ChatSystemMsgVO::write(payload) : text;
}
}

QuestionVO::QuestionVO(const QJsonObject& data)
{
    if (!data.isEmpty())
        update(data);
}

void QuestionVO::update(const QJsonObject& data)
{
    m_uid = Convert::toText(data["uid"]);
    m_status = Convert::toText(data["status"]);
    m_type = Convert::toText(data["type"]);
    m_createdTime = Convert::toUint32(data["ctime"]);
    m_incognito = Convert::looseEquals1(data["anonymous"]);
    if (m_incognito && data.contains("anonymData"))
        m_anonymData = data["anonymData"].toObject();
    m_newbie = Convert::truthy(data["newbie"]);
    m_isAnsweredByMe = Convert::truthy(data["bind"]);
    if (const QJsonValue answers = data["answers"]; answers.isArray()) {
        m_answersCount = Convert::toInt32(answers[0]);
        m_answersMaxCount = Convert::toInt32(answers[1]);
    }
    m_unread.clear();
    for (const QJsonValue chatUID : Convert::toList(data["unread"]))
        m_unread.append(Convert::toText(chatUID));
    if (const QJsonValue categories = data["categories"]; Convert::isList(categories)) {
        m_categories.clear();
        for (const QJsonValue category : Convert::toList(categories))
            m_categories.push_back(Convert::toInt32(category));
    }
    fillUser(data);
    fillTips(data);
    if (const QJsonValue text = data["text"]; text.isString())
        fillMessages(text.toString());
    busy = false;
}

void QuestionVO::fillUser(const QJsonObject& data)
{
    const auto user = UsersManager::getUserByQuestionObject(data);
    if (user == m_user.get())
        return;
    m_user = UserUse(user);
}

void QuestionVO::fillTips(const QJsonObject& data)
{
    const QJsonValue tips = data["tips"];
    m_tipsAmount = Convert::toNumber(tips["amount"]);
    m_tipsCurrency = Convert::toText(tips["currency"]);
    m_isPaid = Convert::truthy(data["paid"]);
    if (std::isnan(m_tipsAmount) || m_tipsAmount == 0) {
        m_tipsAmount = std::numeric_limits<double>::quiet_NaN();
        m_tipsCurrency = QString();
        m_isPaid = true;
    }
}

void QuestionVO::fillMessages(const QString& text)
{
    const QStringList pieces = text.split(QLatin1String(QuestionsManager::MESSAGE_BOUNDS));
    m_messages = {{.createdTime = double(m_createdTime), .text = decipher(pieces[0])}};
    for (const QString& piece : pieces.mid(1)) {
        m_messages.push_back(
            {.createdTime = Convert::parseNumber(piece.left(timeLength)), .text = decipher(piece.mid(headLength))});
    }
}

void QuestionVO::dispose()
{
    m_isDisposed = true;
    m_uid = "";
    paidStampSettings.reset();
    m_user.release();
}

bool QuestionVO::isOpen() const { return m_status == "created" || m_status == "edited" || m_status == "process"; }

// An answer that is just being accepted counts no more.
bool QuestionVO::isUnanswered() const { return isOpen() && m_answersCount == 0 && !busy; }

QString QuestionVO::text() const { return m_messages.empty() ? "" : m_messages.front().text; }

QString QuestionVO::userUID() const { return m_user ? m_user->uid() : ""; }

QString QuestionVO::title() const { return m_user ? m_user->getDisplayName() : ""; }

QString QuestionVO::avatarURL() const { return m_user ? m_user->getAvatarURL() : ""; }

bool QuestionVO::isMine() const
{
    const QString uid = userUID();
    return !uid.isEmpty() && uid == Auth::uid();
}

bool QuestionVO::isFullForMe() const { return m_answersCount >= m_answersMaxCount && !m_isAnsweredByMe && !isMine(); }

void QuestionVO::setUpdatedAnswersCount(qint32 count)
{
    m_answersCount = std::max(0, std::min(count, m_answersMaxCount));
}

void QuestionVO::updateUnread(const QString& chatUID, bool add)
{
    if (!add)
        removeFromUnread(chatUID);
    else if (!m_unread.contains(chatUID))
        m_unread.append(chatUID);
}
