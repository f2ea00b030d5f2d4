#pragma once

#include "sys/dialogManager/DialogManager.h"

// For what must be told, such as what became of a payment: DialogManager::alert drops it while another dialog is open,
// this one waits until it has closed. It ends with the session.
void alertWhenFree(const DialogManager::Alert& alert);
