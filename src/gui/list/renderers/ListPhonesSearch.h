#pragma once

#include "gui/list/renderers/ContactListRenderer.h"

// The same rows while people are searched, with the text marked.
class ListPhonesSearch : public ContactListRenderer {};
