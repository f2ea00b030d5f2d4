#pragma once

#include "gui/list/renderers/IListPayCardAdvanced.h"

// One of the user's own bank cards. See CardFaces.cpp.
class ListPayMyCardAdvanced : public IListPayCardAdvanced {
protected:
    Face faceOf(const PayRecord& card) const override;
};
