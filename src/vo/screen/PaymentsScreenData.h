#pragma once

#include "vo/screen/ScreenData.h"

class PaymentsScreenData : public ScreenData {
public:
    QString destinationAPI {}; // the payments server to show; empty = the one in use
    QString destinationPhone {};
    std::shared_ptr<Object> cachedData {};
    std::shared_ptr<Object> autofillData {};
    std::shared_ptr<Object> destinationUserData {};
};
