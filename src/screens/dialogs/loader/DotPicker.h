#pragma once

#include "platform/Sprite.h"

#include <vector>

// Says by a dot which of several pages is on show.
class DotPicker : public Sprite {
public:
    explicit DotPicker(int count)
        : m_count(count)
    {
    }

    void setPosByIndex(int index); // from 0; others are ignored
    void dispose();

protected:
    void construct() override;

private:
    int m_count;
    std::vector<int> m_places {};
    std::shared_ptr<Sprite> m_marker {};
};
