#pragma once

#include "world/Table.h"

#include <QJsonObject>

struct Bank;
struct Chat;
struct User;

struct Question {
    static constexpr auto created = "created", edited = "edited", process = "process";
    static constexpr auto resolved = "resolved", removed = "removed";

    QString uid {}, author {};
    QString status = created;
    QString type = "private"; // or "public"
    QString text {}; // the first cipher, and each later one behind a mark and its time
    qint64 time = 0;
    bool secret = false;
    QString gender {}, country {}; // all that is known of a secret author
    int slots = 5;
    qint64 tips = 0; // in cents
    QString currency {};
    bool paid = false;
    std::vector<int> categories {};

    bool isOpen() const { return status == created || status == edited || status == process; }
    bool isPublic() const { return type == "public"; }

    template <class Self, class Visit> static void fields(Self& self, Visit visit)
    {
        visit("uid", self.uid);
        visit("author", self.author);
        visit("status", self.status);
        visit("type", self.type);
        visit("text", self.text);
        visit("time", self.time);
        visit("secret", self.secret);
        visit("gender", self.gender);
        visit("country", self.country);
        visit("slots", self.slots);
        visit("tips", self.tips);
        visit("currency", self.currency);
        visit("paid", self.paid);
        visit("categories", self.categories);
    }
};

// What people ask the community, and the chats in which others answer.
class Questions {
public:
    Questions(Bank& bank, Journal& journal);

    Table<Question>& all(); // founds them at the first call
    Question* find(const QString& uid) { return all().known(uid); }

    Question& ask(const User& author, Question question); // and tells everybody
    void edit(Question& question, const QString& addition); // a cipher, or nothing
    void setStatus(Question& question, const QString& status);

    Chat& answerChat(const Question& question, const User& answerer); // opened where it is missing
    std::vector<Chat*> chats(const Question& question) const;
    QStringList answerers(const Question& question) const; // those who hold a place
    bool isFull(const Question& question) const;

    // Why the text may not stand in its chat; the app knows the words.
    QString objection(const Chat& chat, const User& author);
    void hear(const Chat& chat, const User& author); // after a text, which may be an answer

    QJsonObject show(const Question& question, const User& reader) const;

    QString encipher(const QString& text) const; // as texts of questions are
    // To all apps that look at the questions, as if the person's app told it.
    void announce(const User& person, const char* method, const QJsonObject& data) const;

private:
    Bank& m_bank;
    Table<Question> m_questions;
};
