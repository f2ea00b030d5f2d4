#include "sys/payments/PayServer.h"

bool PayServer::call_loginWithToken(PayHandler, const QString&) { return false; }

QString PayServer::loginToken() { return {}; }
