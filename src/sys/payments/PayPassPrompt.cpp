#include "sys/payments/PayPassPrompt.h"

bool PayPassPrompt::open() { return false; }

bool PayPassPrompt::isOpen() { return false; }

void PayPassPrompt::openChange() {}
