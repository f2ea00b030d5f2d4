/*
 * Makes two fixed residents answer a question some seconds after they hear of it, and carries out
 * an answer or a closing on a resident's behalf. The delayed answers take the same way through
 * answer() as direct ones, so chat, encryption and announcement are alike.
 */
#include "questions/QuestionResidents.h"

#include "socket/Post.h"
#include "world/Seed.h"

#include <QTimer>

namespace {
struct Habit {
    QString person {}, answer {};
    int time = 0; // until the answer, in milliseconds
};
const Habit habits[] {
    {Seed::partner, "I would ask somebody who knows 🙂", 2000},
    {"u2001", "My sister knows that. I will ask her tonight.", 5000},
};
}

void QuestionResidents::hear(Bank& bank, const Question& question)
{
    for (const Habit& habit : habits)
        QTimer::singleShot(habit.time, [&bank, &habit, uid = question.uid] {
            // The question is looked up again by its uid, since by then it may be gone, closed or
            // full. Nobody answers his own question.
            const Question* asked = bank.questions.find(uid);
            if (asked && asked->isOpen() && !bank.questions.isFull(*asked) && asked->author != habit.person)
                answer(bank, *asked, *bank.world.user(habit.person), habit.answer);
        });
}

void QuestionResidents::answer(Bank& bank, const Question& question, const User& person, const QString& text)
{
    // This is asked before sending, since the new message would itself make the person an
    // answerer.
    const bool isNew = !bank.questions.answerers(question).contains(person.uid);
    Chat& chat = bank.questions.answerChat(question, person);
    Post::send(bank, chat, person, bank.cipher.crypt(text, chat.textKey()));
    if (isNew)
        bank.questions.announce(
            person, "questionUpdated", {{"quid", question.uid}, {"action", "take"}, {"chatUID", chat.uid}});
}

void QuestionResidents::close(Bank& bank, Question& question)
{
    bank.questions.setStatus(question, Question::resolved);
    bank.questions.announce(*bank.world.user(question.author), "questionClosed", {{"quid", question.uid}});
}
