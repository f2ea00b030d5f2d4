/*
 * Runs the console's orders about community questions. An order takes its leading words off the
 * line with cut, finds the user or question they name, and passes the rest to bank.questions or
 * QuestionResidents. An unknown question throws a text, which ends the order before anything has
 * changed.
 */
#include "console/Orders.h"
#include "questions/QuestionResidents.h"

namespace {
Question& question(Bank& bank, const QString& uid)
{
    Question* found = bank.questions.find(uid);
    if (!found)
        throw "no question " + uid;
    return *found;
}
}

OrderList Orders::questions(Bank& bank)
{
    return {
        {"asks", "USER TEXT", "the user asks the community",
            [&](QString line) {
                // The user's word must be off the line before the rest is enciphered, or it would
                // become part of the question.
                const User& author = user(bank, cut(line));
                return ok + " " + bank.questions.ask(author, {.text = bank.questions.encipher(line)}).uid;
            }},
        {"extends", "QUESTION TEXT", "its author adds something to it",
            [&](QString line) {
                Question& asked = question(bank, cut(line));
                bank.questions.edit(asked, bank.questions.encipher(line));
                bank.questions.announce(*bank.world.user(asked.author), "questionUpdated", {{"quid", asked.uid}});
                return ok;
            }},
        {"replies", "QUESTION USER TEXT", "the user answers the question",
            [&](QString line) {
                // Two statements and not two arguments of one call: both cuts shorten the same
                // line, and C++ leaves the order of arguments open.
                const Question& asked = question(bank, cut(line));
                const User& person = user(bank, cut(line));
                QuestionResidents::answer(bank, asked, person, line);
                return ok;
            }},
        {"closes", "QUESTION", "its author has his answer",
            [&](const QString& uid) {
                QuestionResidents::close(bank, question(bank, uid));
                return ok;
            }},
    };
}
