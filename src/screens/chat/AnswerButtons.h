#pragma once

#include "platform/Sprite.h"

class BitmapButton;
class BubbleButton;
class ChatVO;
class IChatHost;
class QuestionVO;

// For who asked, in the chat with somebody who answers: he is satisfied, wants no more of it, or looks at the other
// answers. A band above the composer, while there is something to press.
class AnswerButtons : public Sprite {
public:
    explicit AnswerButtons(IChatHost& host)
        : m_host(host)
    {
    }

    // After the chat has opened, or its question or messages have changed.
    void update();
    // Ends at `bottom`. Gives the band's height.
    int place(int bottom, int width);

    void activate();
    void deactivate();
    void dispose();

private:
    void create(bool hasBasket);
    std::vector<std::shared_ptr<BitmapButton>> buttons() const;
    int satisfiedWidth() const;
    int otherAnswersWidth() const;
    void fitTo(int width);
    void updateOtherAnswers(const QString& text); // empty without any
    void show(const std::shared_ptr<BitmapButton>& button, bool shown);
    void onSatisfied();
    void onAsked();
    static void reward(const std::shared_ptr<ChatVO>& chat, const QuestionVO& question);
    void onBasket();
    void onOtherAnswers();

    IChatHost& m_host;
    int m_width = 0;
    bool m_isAsking = false; // whether the answer can still be accepted
    QString m_answersText {};
    std::shared_ptr<BubbleButton> m_satisfied {}; // null in other chats, as are the others
    std::shared_ptr<BitmapButton> m_basket {};
    std::shared_ptr<BubbleButton> m_otherAnswers {};
};
