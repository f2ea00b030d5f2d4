#pragma once

#include <QJsonValue>

#include <memory>

class UserBanRavloVO;

// Null, and an internal error, for what is no ban.
class PaidBanParser {
public:
    static std::shared_ptr<UserBanRavloVO> parse(const QJsonValue& data);
};
