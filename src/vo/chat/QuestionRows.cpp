/*
 * Builds rows that look like chat messages from a question, without changing the question. Each
 * part of the question becomes a plain text row; rows with an action follow unless the question is
 * the user's own. The whole work is done in the constructor, and the rows stay in the order they
 * were added.
 */
#include "vo/chat/QuestionRows.h"

#include "data/Entry.h"
#include "data/Value.h"
#include "data/screenAction/customActions/CallGetEuroAction.h"
#include "langs/Lang.h"
#include "utils/Convert.h"
#include "vo/ChatMessageVO.h"
#include "vo/QuestionVO.h"

namespace {
std::shared_ptr<ChatMessageVO> actionRow(
    const std::shared_ptr<IScreenAction>& action, const QString& text, double created)
{
    // The button's text travels in the action; the row itself gets only a time from here.
    action->setData(make<TextValue>(text));
    const auto row = make<ChatMessageVO>(QJsonObject {{"created", created}});
    row->action = action;
    return row;
}

std::shared_ptr<IScreenAction> infoAction(const QuestionVO& question)
{
    const auto action = make<CallGetEuroAction>();
    if (question.hasTips()) {
        const QString tips = Convert::numberText(question.tipsAmount()) + ' ' + question.tipsCurrency().toUpper();
        action->setAdditionalData(make<Entry>(Lang::extraTipsTitle.text().toUpper() + ':', tips));
    }
    return action;
}
}

QuestionRows::QuestionRows(const QuestionVO& question, const QString& authorsAvatar)
{
    // The parts all get the id 0, so ids can't tell them apart.
    const QString author = question.userUID();
    const QString avatar = authorsAvatar.isEmpty() ? question.avatarURL() : authorsAvatar;
    for (const auto& part : question.messages()) {
        all.push_back(make<ChatMessageVO>(
            QJsonObject {{"id", 0}, {"usePlainText", true}, {"text", part.text}, {"created", part.createdTime},
                {"user_uid", author}, {"user_name", question.title()}, {"user_avatar", avatar}}));
    }
    if (question.isMine())
        return;
    // The action rows take the time of the first part, or the question's own when it has no parts.
    const double created = all.empty() ? question.createdTime() : all.front()->created();
    // The same row is held twice, so a change through `info` shows in `all` too.
    info = actionRow(infoAction(question), Lang::questionInfoButton, created);
    all.push_back(info);
    all.push_back(actionRow(make<CallChatInfoAction>(), Lang::repostAbuse, created));
}
