#pragma once

#include "vo/screen/ScreenData.h"

class PaidBanProtectionData;
class UserVO;

// Who is to be banned, freed or protected.
class PaidBanScreenData : public ScreenData {
public:
    std::shared_ptr<UserVO> user {};
    std::shared_ptr<PaidBanProtectionData> protectionData {};
};
