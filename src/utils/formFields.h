#pragma once

#include "platform/HttpClient.h"

#include <QJsonObject>

// The fields of a plain form: nested members become "users[0]" and "data[name]", a null one becomes none.
HttpClient::Fields formFields(const QJsonObject& data);
