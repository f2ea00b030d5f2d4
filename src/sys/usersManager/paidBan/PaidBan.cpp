#include "sys/usersManager/paidBan/PaidBan.h"

void PaidBan::init() {}

void PaidBan::disable() {}

bool PaidBan::isAvaliable() { return false; }

void PaidBan::paidBanUser(const std::shared_ptr<UserVO>&) {}

void PaidBan::paidUnbanUser(const std::shared_ptr<UserVO>&) {}

void PaidBan::buyProtection() {}

void PaidBan::showProtection(const std::shared_ptr<UserVO>&) {}

void PaidBan::showMyBans() {}

void PaidBan::getBanFullData(double) {}

void PaidBan::checkBanStatus(const std::shared_ptr<UserBanRavloVO>&) {}

void PaidBan::checkProtectionStatus(const std::shared_ptr<UserVO>&) {}
