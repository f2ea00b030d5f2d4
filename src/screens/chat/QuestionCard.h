#pragma once

#include "platform/Object.h"

#include <QString>

class IChatHost;

// The card about the other party of a question's chat, and what the user can do about him there: stop the chat,
// complain, block, give tips, write to him in private.
class QuestionCard : public Object {
public:
    explicit QuestionCard(IChatHost& host)
        : m_host(host)
    {
    }

    void open();

private:
    struct Complaint {
        int choice; // of QuestionChatActionType
        const char* reason;
        const class LangText& text;
        bool asksFirst;
    };
    static const Complaint complaints[];

    void onChoice(int choice);
    void complain(const Complaint& complaint);
    void leaveChat();
    void giveTips() const;
    void showProfile() const;
    void startPrivateChat() const;

    IChatHost& m_host;
};
