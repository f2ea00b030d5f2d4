#include "sys/promocodes/ReferralProgram.h"

void ReferralProgram::init() {}

void ReferralProgram::disable() {}

bool ReferralProgram::isAvaliable() { return false; }

void ReferralProgram::setRefCodes(const QString&) {}

void ReferralProgram::promptEnterCode() {}

void ReferralProgram::enterCode() {}

void ReferralProgram::checkEnterCodeAvaliability() {}

bool ReferralProgram::canEnterCode() { return false; }

void ReferralProgram::sendCode(const QString&) {}

void ReferralProgram::update() {}
