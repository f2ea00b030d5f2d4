#pragma once

// The payments session.
class PayManager {
public:
    // True while the main screen is one of the payments screens.
    static bool isInsidePaymentsScreenNow;
};
