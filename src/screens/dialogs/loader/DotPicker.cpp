/*
 * Lays out one dot per page and marks the first.
 */
#include "screens/dialogs/loader/DotPicker.h"

#include "Config.h"

void DotPicker::construct()
{
    const double size = 0.1 * Config::FINGER_SIZE();
    std::vector<int> places;
    for (int dot = 0; dot < m_count; ++dot)
        places.push_back(dot == 0 ? 0 : int(places.back() + 3 * size));
    drawDots(places, int(0.8 * size));
    mark(0);
}
