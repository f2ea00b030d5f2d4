#pragma once

#include "screens/dialogs/loader/DotRow.h"

// Says by a dot which of several pages is on show.
class DotPicker : public DotRow {
public:
    explicit DotPicker(int count)
        : m_count(count)
    {
    }

    void setPosByIndex(int index) { mark(index); } // from 0; others are ignored

protected:
    void construct() override;

private:
    int m_count;
};
