#include "sys/callManager/CallManager.h"

#include "sys/echo/notYet.h"
#include "vo/CallVO.h"

void CallManager::init() {}

const std::shared_ptr<CallVO>& CallManager::getCallVO()
{
    static const auto* none = new std::shared_ptr<CallVO>();
    return *none;
}

bool CallManager::isActive() { return false; }

void CallManager::place(const Callee&) { notYet("calls"); }

void CallManager::accept(const QString&) {}

void CallManager::reject() {}

void CallManager::cancel(bool) {}

void CallManager::finish() {}
