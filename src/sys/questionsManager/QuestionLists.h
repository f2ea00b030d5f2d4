#pragma once

#include "sys/chatManager/SinceAsked.h"
#include "sys/questionsManager/QuestionsManager.h"

#include <QJsonObject>

// Every question that this device knows has one record here, which chats only point to: without it they lose its text
// and who asks in secret.
class QuestionLists {
public:
    using Question = QuestionsManager::Question;

    static void init();
    static void leave(); // the group that hears of questions

    static Question find(const QString& uid);
    // Null when it can't be had.
    static void ask(const QString& uid, const Answer<Question>& reply);
    static void fetch(const QString& uid); // anew, if it is known; once more, if it is on its way

    // What the server tells of a question: fills the known record or makes one, and sees to it that the right lists
    // have it. Tells nobody.
    static Question take(const QJsonObject& record, const SinceAsked& since = {});
    // It takes no more answers: "resolved" or "removed".
    static void setClosed(const QString& uid, const QString& status);
    static void setAnswered(const Question& question); // by the user
    static void setRead(const ChatVO& chat);
    static void setUnread(const ChatVO& chat);
    static void setPaid(const QString& uid); // whatever the server says until it knows, too

    static bool isLoaded(); // the first list has come
    static void load(); // one answer at a time
    static bool isLoading();
    static QuestionsManager::Questions own(); // in no order
    static bool hasRoom(); // for more questions of others
};
