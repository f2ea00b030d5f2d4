#pragma once

#include "platform/Sprite.h"
#include "sys/assets/IconId.h"

#include <QString>

// What stands in the way of using a card: a title with its icon on a plane, if there is one, and an explanation.
class CardNotice : public Sprite {
public:
    struct Content {
        IconId icon = IconId::None;
        QString title {};
        QString text {};
        bool operator==(const Content&) const = default;
    };
    void draw(const Content& content, int width);

    double height() const override { return m_height; }

    // It only shows something.
    void activate() {}
    void deactivate() {}
    void dispose() { removeChildren(); }

private:
    Content m_content {};
    int m_width = 0;
    int m_height = 0;
};
