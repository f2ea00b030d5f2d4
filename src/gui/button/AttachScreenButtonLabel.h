#pragma once

#include "gui/button/AttachScreenButton.h"

class Picture;

// The same with the action's data as a text below the icon.
class AttachScreenButtonLabel : public AttachScreenButton {
public:
    using AttachScreenButton::AttachScreenButton;

    void draw() override;
    void show(double time = 0, double delay = 0, bool overrideAnimation = true) override;
    void dispose() override;

protected:
    void create() override;
    double getAdditionalContentHeight() const override;

private:
    std::shared_ptr<Picture> m_label {};
    double m_lineHeight = 0;
};
