#pragma once

#include "data/screenAction/IScreenAction.h"
#include "platform/Sprite.h"
#include "sys/signals/Signal.h"

class AttachScreenButton;
class BitmapButton;
class Picture;

// How a view lies on the phone when it follows the phone's turns.
struct ViewTurn {
    double degrees = 0; // 90 or -90 while the phone lies on its side
    int leftGap = 0; // where an iPhone's upper edge is then
    int rightGap = 0;

    static ViewTurn of(const QString& orientation);
};

// The bar above a picture on the whole screen: back, a title, and a button for each action from the right end on.
class LightboxHeader : public Sprite {
public:
    using Actions = std::vector<std::shared_ptr<IScreenAction>>;

    LightboxHeader(int width, int height);

    // An empty title leaves the old one. Keeps the actions until others come.
    void setData(const QString& title, const Actions& buttonsData);
    void clear(); // neither title nor actions
    void updateButtons(); // after an action has changed its icon, or become possible
    void setSize(int width, int height, const ViewTurn& turn = {});
    double getHeight() const { return m_height; }
    bool hasButtonAt(QPointF stagePoint) const; // also one that is grey

    void activate();
    void deactivate();
    void dispose();

    Signal<> S_ON_BACK {"LightboxHeader.S_ON_BACK"};

protected:
    void construct() override;

private:
    void layOut();
    void setTitle(const QString& title);
    void activateButtons();
    void removeButtons();
    void onBack() { S_ON_BACK.invoke(); }

    int m_width;
    int m_height;
    ViewTurn m_turn {};
    bool m_isActive = true;
    QString m_currentTitle {};
    Actions m_buttonsData {};
    std::vector<std::shared_ptr<AttachScreenButton>> m_buttons {};
    std::shared_ptr<BitmapButton> m_backButton {};
    std::shared_ptr<Picture> m_title {};
};
