#pragma once

// The payments servers, of which one is current.
class PayAPIManager {
public:
    static void selectMainAPI();
};
