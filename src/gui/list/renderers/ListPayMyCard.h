#pragma once

#include "gui/list/renderers/ListPayCard.h"

// One of the user's own bank cards: nobody here knows its balance.
class ListPayMyCard : public ListPayCard {
protected:
    bool showsBalance() const override { return false; }
};
