#pragma once

#include "vo/screen/ScreenData.h"

class GiftData;
class UserVO;

// A gift to make or to show.
class GiftScreenData : public ScreenData {
public:
    std::shared_ptr<UserVO> user {};
    int giftType = 0;
    std::shared_ptr<GiftData> gift {};
    bool receiverSecret = false;
    QString amount {}; // as it was typed
    bool isSent = false; // a call brings it back no more
};
