#pragma once

#include "sys/payments/vo/PayRecord.h"

// What a payments tab begins with: an operation to repeat, or a card to use.
class PaymentsAutofill : public Object {
public:
    QString tabID {}; // of the payments screen, or within the tab
    std::shared_ptr<PayRecord> operation {};
    std::shared_ptr<PayRecord> card {};
};

class PaymentsScreenData : public ScreenData {
public:
    QString destinationAPI {}; // the payments server to show; empty = the one in use
    const ScreenClass* destinationScreen = nullptr; // the tab, one of PayManager's SCREEN_...; null = the last one
    QString destinationPhone {};
    std::shared_ptr<Object> cachedData {};
    std::shared_ptr<PaymentsAutofill> autofillData {};
    std::shared_ptr<Object> destinationUserData {}; // a UserVO who is to get money
};
