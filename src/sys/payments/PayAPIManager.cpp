#include "sys/payments/PayAPIManager.h"

#include "sys/echo/notYet.h"

void PayAPIManager::selectMainAPI() { notYet("the choice of the payments server"); }
