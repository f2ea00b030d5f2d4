#pragma once

#include "platform/Callback.h"
#include "vo/screen/ScreenData.h"

class PayTaskVO;

// For the questionnaire about the use of an account that is not verified yet.
class QENLimitsScreenData : public ScreenData {
public:
    std::shared_ptr<PayTaskVO> unfinishedTask {}; // what its chat may start again afterwards
    Answer<> composition {}; // opens the gift that has met the limit
};
