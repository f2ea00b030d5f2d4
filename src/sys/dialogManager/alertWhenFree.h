#pragma once

#include "sys/dialogManager/DialogManager.h"

// For what must be told, such as what became of a payment: DialogManager::alert drops it while another dialog is open,
// this one waits until it has closed. It ends with the session.
void alertWhenFree(const DialogManager::Alert& alert);

// The same for any other dialog that nobody has asked for just now: it would push the open one aside, with all that was
// typed into it, and whoever waits for that one's answer would wait for ever.
void showWhenFree(const Answer<>& show);
