#pragma once

#include "gui/list/renderers/IListPayCardAdvanced.h"

// A prepaid card of the bank, or the order for one. See CardFaces.cpp.
class ListPayCardAdvanced : public IListPayCardAdvanced {
protected:
    Face faceOf(const PayRecord& card) const override;
};
