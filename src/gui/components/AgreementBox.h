#pragma once

#include "platform/Sprite.h"

class Picture;
class ScrollPanel;

// A long text to scroll through, white on dark.
class AgreementBox : public Sprite {
public:
    void setText(const QString& text);
    // With isHeightMaxSize the box is no higher than its text.
    void setSize(int width, int height, bool isHeightMaxSize = false);
    int getHeight() const;

    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    void render();

    std::shared_ptr<ScrollPanel> m_panel {};
    std::shared_ptr<Picture> m_picture {};
    QString m_text {};
    int m_width = 100;
    int m_height = 100;
};
