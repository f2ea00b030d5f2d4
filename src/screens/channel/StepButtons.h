#pragma once

#include "platform/Sprite.h"

class RoundedButton;

// "Back" and the next step, side by side at the bottom of a screen. Back does what the phone's own key does.
class StepButtons : public Sprite {
public:
    explicit StepButtons(const Callback<>& onNext)
        : m_onNext(onNext)
    {
    }

    void setNext(const QString& label); // null = back alone, across the whole width
    void setNextIsEnabled(bool enabled);
    void setWidth(double width) override;
    static int fullHeight(); // with the margins

    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    void draw();
    void updateActivity();

    Callback<> m_onNext;
    std::shared_ptr<RoundedButton> m_back {};
    std::shared_ptr<RoundedButton> m_next {};
    int m_width = 0;
    bool m_hasNext = false;
    bool m_isActive = false;
    bool m_isNextEnabled = true;
};
