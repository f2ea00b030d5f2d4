#pragma once

#include "platform/Callback.h"

// Who has no payments account is told so, and led to the page on which one is opened if he likes.
void offerPayAccount(const Answer<>& answered = {});
