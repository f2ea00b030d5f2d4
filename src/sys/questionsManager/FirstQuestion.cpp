/*
 * Posts a random greeting as a question in the user's name, once a delay has passed. The delay
 * must be set before startFirstQuestion, which schedules ask; ask checks again at the last moment
 * whether the user has been active himself. The reply puts the new question into the lists and
 * announces it, while a failure passes silently.
 */
#include "sys/questionsManager/FirstQuestion.h"

#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/crypter/Crypter.h"
#include "sys/php/PHP.h"
#include "sys/questionsManager/QuestionLists.h"
#include "sys/questionsManager/QuestionNews.h"
#include "sys/ws/WSClient.h"
#include "utils/TextUtils.h"
#include "vo/QuestionVO.h"

#include <QRandomGenerator>

namespace {
std::optional<int> secondsUntilAsked;
constinit OfSession<bool> hasAskedHimself;

QString pickGreeting()
{
    constexpr int attempts = 5;
    const QStringList texts = Lang::firstQuestionRavlo.text().split(';');
    for (int i = 0; i < attempts; ++i) {
        const auto index = QRandomGenerator::global()->bounded(texts.size());
        // A piece may be blank: of "Hi;;Hello" the second is, and another draw follows. After five
        // blank draws the result is empty, and ask sends nothing.
        if (const QString text = TextUtils::clearDelimeters(texts[index]).trimmed(); !text.isEmpty())
            return text;
    }
    return {};
}

// Nothing to do with what the user may be writing by now.
void onAsked(const PHPRespond& respond)
{
    const auto question = respond.error ? nullptr : QuestionLists::take(respond.data.toObject());
    if (!question)
        return;
    QuestionsManager::S_QUESTIONS.invoke();
    QuestionNews::tellNew(question->uid());
}

void ask()
{
    if (WSClient::getWasMessage() || hasAskedHimself())
        return;
    const QString text = pickGreeting();
    const QString language = LangManager::model() ? LangManager::model()->getCurrentLanguageID() : QString();
    if (!text.isEmpty())
        PHP::question_createFirstRavlo(&onAsked, language.isEmpty() ? LangModel::EN : language,
            Crypter::crypt(text, QuestionsManager::MESSAGE_KEY()));
}
}

void FirstQuestion::onOwnQuestion() { hasAskedHimself() = true; }

// Found by its function, so this must be the same one that startFirstQuestion schedules.
void FirstQuestion::cancel() { Delayed::cancel(&ask); }

void QuestionsManager::setFirstQuestionTimeOut(int seconds) { secondsUntilAsked = seconds; }

int QuestionsManager::getFirstQuestionTimeOut() { return secondsUntilAsked.value_or(0); }

void QuestionsManager::startFirstQuestion()
{
    // The order matters: without a delay the flag stays set for a later call. Once taken, it keeps
    // a second call from scheduling another greeting.
    if (secondsUntilAsked && std::exchange(Auth::needToAskFirstQuestion, false))
        Delayed::seconds(*secondsUntilAsked, &ask);
}
