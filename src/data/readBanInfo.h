#pragma once

#include <memory>

class QJsonValue;
class QString;
class UserBanData;

// The ban of a user as the server's replies describe it, under "banInfo".
std::shared_ptr<UserBanData> readBanInfo(const QString& userUID, const QJsonValue& info);
