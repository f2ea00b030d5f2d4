#pragma once

#include "platform/Sprite.h"

#include <array>

class ItemSubWithoutSetting;
class Picture;

// The two limits of one-click payments. It takes input while it is shown and active.
class LimitWithoutSetting : public Sprite {
public:
    void draw(int width);
    double height() const override;
    // With the limits as they are stored now.
    void show();
    void hide();
    bool isShown() const { return m_isShown; }
    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    std::shared_ptr<Picture> m_header {};
    std::array<std::shared_ptr<ItemSubWithoutSetting>, 2> m_rows {};
    bool m_isShown = false;
};
