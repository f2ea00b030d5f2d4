#pragma once

#include "data/screenAction/IScreenAction.h"
#include "gui/button/BitmapButton.h"

// A box with an action's icon; a tap anywhere in the box runs the action.
//
//     const auto button = make<AttachScreenButton>(action);
//     button->setSizes(side, side);
//     button->draw();
//     button->activate();
//     button->show();
class AttachScreenButton : public Sprite {
public:
    // Owns the action.
    explicit AttachScreenButton(const std::shared_ptr<IScreenAction>& action)
        : m_action(action)
    {
    }

    // The icon is fitted into the box less the inset; -1 = the usual one.
    void setSizes(int boxWidth, int boxHeight, int inset = -1);
    virtual void draw();
    // The degrees by which an ancestor turns the button.
    void setRotationAdded(double degrees) { m_buttonClip->rotationAdded = degrees; }

    virtual void show(double time = 0, double delay = 0, bool overrideAnimation = true);
    void hide();
    void activate();
    void deactivate();

    // Without disposing the action: another button takes it over.
    std::shared_ptr<IScreenAction> takeAction() { return std::exchange(m_action, nullptr); }
    virtual void dispose();

protected:
    void construct() override;
    virtual void create();
    // Kept free below the icon.
    virtual double getAdditionalContentHeight() const { return 0; }

    const std::shared_ptr<IScreenAction>& action() const { return m_action; }
    const std::shared_ptr<BitmapButton>& buttonClip() const { return m_buttonClip; }
    QSize box() const { return m_box; }

private:
    void onTap();

    std::shared_ptr<IScreenAction> m_action;
    std::shared_ptr<BitmapButton> m_buttonClip {};
    QSize m_box {};
    int m_inset = 0;
};
