#pragma once

#include "platform/Sprite.h"

class Picture;

// The strip below the top bar while there is no connection.
class ConnectionIndicator : public Sprite {
public:
    void draw(int width, int height);
    void dispose();

protected:
    void construct() override;

private:
    std::shared_ptr<Picture> m_icon {};
    std::shared_ptr<Picture> m_text {};
};
