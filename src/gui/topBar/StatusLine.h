#pragma once

#include "platform/Colour.h"
#include "platform/Sprite.h"
#include "sys/theme/AppTheme.h"

#include <optional>

class Picture;

// The line below the title of a top bar: who is online. The title stands alone until the line is revealed.
class StatusLine : public Sprite {
public:
    static constexpr Rgb online = 0x65BF37; // the dot's colour
    static constexpr Rgb offline = AppTheme::WHITE;

    // Without a dot the text begins at the left.
    void draw(const QString& text, double width, std::optional<Rgb> dot = {});
    // Fades in, while the title makes room.
    void reveal(const std::shared_ptr<Picture>& title);
    void dispose();

protected:
    void construct() override;

private:
    std::shared_ptr<Picture> m_text {};
    std::shared_ptr<Picture> m_dot {}; // stands on the text's baseline
};
