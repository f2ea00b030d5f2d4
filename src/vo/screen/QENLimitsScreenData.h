#pragma once

#include "vo/screen/ScreenData.h"

class PayTaskVO;

// For the questionnaire about the use of an account that is not verified yet.
class QENLimitsScreenData : public ScreenData {
public:
    std::shared_ptr<PayTaskVO> unfinishedTask {}; // what its chat may start again afterwards
};
