#include "sys/callManager/CallsHistoryManager.h"

#include "vo/CallsHistoryItemVO.h"

void CallsHistoryManager::init() {}

void CallsHistoryManager::getCalls() { S_CALLS.invoke(); }

CallsHistoryManager::Calls CallsHistoryManager::getAllCalls() { return {}; }

CallsHistoryManager::Calls CallsHistoryManager::getMissedCalls() { return {}; }

void CallsHistoryManager::markNewAsSeen() {}

int CallsHistoryManager::getMissedNum() { return 0; }
