#pragma once

#include "vo/users/UserUse.h"

class ChatVO;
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
    void startPrivateChat() const;

    IChatHost& m_host;
    // Of the card that was shown last: a public question's chat has many members.
    std::shared_ptr<ChatVO> m_chat {};
    UserUse m_person {};
    bool m_isSecret = false;
};
