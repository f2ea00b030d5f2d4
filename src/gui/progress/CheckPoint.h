#pragma once

#include "platform/Sprite.h"

class Picture;

// One numbered point of a progress track, drawn about its origin.
class CheckPoint : public Sprite {
public:
    enum State {
        STATE_UNCHECKED, // passed
        STATE_CURRENT,
        STATE_CHECKED, // still to come
    };

    explicit CheckPoint(int index)
        : m_index(index)
    {
    }

    static int SIZE();
    void setState(State state);
    void dispose();

protected:
    void construct() override;

private:
    int m_index; // from 0
    std::shared_ptr<Picture> m_badge {};
    std::shared_ptr<Picture> m_number {};
};
