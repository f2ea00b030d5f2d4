#pragma once

#include "platform/Sprite.h"

class ChatVO;
class HidableButton;
class IChatHost;
class QuestionPanel;
struct InfoDialogChoice;

// What a chat about a public question has besides its messages: the question above them, the rules for who sees it for
// the first time, and for its author the button that chooses the winner.
class PublicQuestion : public Sprite {
public:
    explicit PublicQuestion(IChatHost& host)
        : m_host(host)
    {
    }

    void onChatOpened();
    void onQuestionChanged();

    // Below the top bar, and above `bottom`. Gives where the list of messages begins.
    int place(int top, int width, int bottom);
    int overlap() const; // so much of the list lies below the unfolded question
    void collapse();

    void activate();
    void deactivate();
    void dispose();

private:
    void drawPanel(const ChatVO& chat);
    void showRules();
    void onRulesKnown(const QJsonValue& dontShow);
    void onRulesChosen(const InfoDialogChoice& choice);
    void showAllRules();
    void onHeight();
    void addWinnerButton();
    void chooseWinner();

    IChatHost& m_host;
    int m_width = 0;
    std::shared_ptr<QuestionPanel> m_panel {};
    std::shared_ptr<HidableButton> m_winnerButton {};
};
