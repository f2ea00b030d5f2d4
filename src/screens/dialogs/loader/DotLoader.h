#pragma once

#include "screens/dialogs/loader/DotRow.h"

// Three dots and a mark that steps over them while something is awaited.
class DotLoader : public DotRow {
public:
    void startAnim();
    void stopAnim(); // where it stands; a later start goes on from there
    void dispose();

protected:
    void construct() override;

private:
    void step();

    int m_step = 0;
    bool m_isAnimating = false;
};
