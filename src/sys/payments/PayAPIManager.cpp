#include "sys/payments/PayAPIManager.h"

#include "sys/echo/notYet.h"

QString PayAPIManager::selectedAPI {};
bool PayAPIManager::needSelectAPI = true;
bool PayAPIManager::selectionIsSaved = false;

void PayAPIManager::init() {}

void PayAPIManager::callLoadConfig() {}
bool PayAPIManager::configSeted() { return false; }

void PayAPIManager::selectMainAPI() { notYet("the choice of the payments server"); }
void PayAPIManager::selectSwissAPI() {}
void PayAPIManager::selectEuropeAPI() {}
QString PayAPIManager::getMainAPI() { return EUROPE_API_NAME; }
QString PayAPIManager::getCurrentAPI() { return {}; }
bool PayAPIManager::isCurrentlySwiss() { return false; }

void PayAPIManager::checkAPIS(bool)
{
    S_SWISS_API_CHECKED.invoke();
    S_EUROPE_API_CHECKED.invoke();
    S_MAIN_API_CHECKED.invoke();
}
bool PayAPIManager::isSwissApiChecked() { return true; }
bool PayAPIManager::isEuropeApiChecked() { return true; }
bool PayAPIManager::mainAPIAccountExistanceChecked() { return true; }
bool PayAPIManager::hasSwissAccount() { return false; }
bool PayAPIManager::hasEuropeAccount() { return false; }
bool PayAPIManager::hasMainAPIAccount() { return false; }
bool PayAPIManager::hasSwissAccountLocal() { return false; }
bool PayAPIManager::hasErrorGettingSwissAPI() { return false; }
bool PayAPIManager::hasErrorGettingEuropeAPI() { return false; }
bool PayAPIManager::hasSwissTimestampError() { return false; }
bool PayAPIManager::hasEuropeTimestampError() { return false; }

void PayAPIManager::openSwissQEN() { notYet("the opening of an account"); }
void PayAPIManager::openEuropeQEN() { openSwissQEN(); }
void PayAPIManager::openQENLink() { openSwissQEN(); }
