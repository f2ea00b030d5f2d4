#pragma once

#include "platform/Callback.h"

// For the way back from a page on which something can be changed: a change that is still on its way may want the
// password, which can be asked for only above a page of the payments. So it waits for the change, three seconds at
// most, and the page stays when the password is wanted.
void leaveWhenChanged(const Callback<>& leave);
