#pragma once

#include "platform/Sprite.h"
#include "sys/signals/Signal.h"
#include "vo/users/UserUse.h"

#include <vector>

class CircleAvatar;
class Picture;
class QuestionVO;
class ScrollPanel;

// The question that a public chat is about, above its messages: who asks, the text with its links and stickers, and
// what an answer earns. It folds to one line while somebody reads the messages, and unfolds by a tap.
class QuestionPanel : public Sprite {
public:
    static int minHeight(); // of the folded panel

    // What to show while the question is not known.
    struct StandIn {
        QString text {};
        std::shared_ptr<UserVO> user {};
        bool incognito = false;
    };
    // Unfolded.
    void draw(const std::shared_ptr<QuestionVO>& question, int width, const StandIn& standIn);
    void update(); // after the open chat's question has changed
    int getHeight() const { return m_height; }
    void collapse();
    bool isFolded() const { return m_width > 0 && !m_isExpanded; }
    void fold(); // at once, as for who had folded it before it was drawn anew

    void activate();
    void deactivate();
    void dispose();

    Signal<> S_HEIGHT_CHANGE {"QuestionPanel.S_HEIGHT_CHANGE"}; // it has folded or unfolded

protected:
    void construct() override;

private:
    struct Link {
        int y = 0;
        int height = 0;
        QString address {};
    };

    void drawWhole();
    void drawLine();
    int addText(const QString& text, int y);
    int addLink(const QString& text, const QString& address, int y);
    int addBlock(const std::shared_ptr<Node>& block, int y);
    void clearText();
    void drawReward();
    void drawDate();
    int textWidth() const;
    int heightOfLabels() const;
    void setHeight(double height) override;

    void onTap(PointerEvent& event);
    bool openLinkAt(QPointF stage) const;
    void showAsker() const;
    bool canFold() const;
    void toggle();
    void onToggled();

    std::shared_ptr<QuestionVO> m_question {};
    QString m_standInText {};
    UserUse m_user {};
    bool m_isSecret = false;
    int m_width = 0;
    int m_height = 0;
    int m_wholeHeight = 0;
    bool m_isExpanded = false;
    bool m_isMoving = false;
    bool m_isActive = false;
    std::shared_ptr<CircleAvatar> m_avatar {};
    std::shared_ptr<ScrollPanel> m_text {};
    std::vector<Link> m_links {};
    std::shared_ptr<Picture> m_date {};
    std::shared_ptr<Picture> m_reward {};
};
