#include "sys/payments/PayManager.h"

bool PayManager::isInsidePaymentsScreenNow = false;
