#pragma once

#include "gui/list/renderers/UserListRenderer.h"

// A CallsHistoryItemVO, with a button to call back in the zone "cu"; the support is written to.
class ListCallRenderer : public UserListRenderer {
protected:
    void fill(const ListItem& item) override;
};
