#pragma once

// Notices of the payments server, shown one by one while a payments screen is on show.
class PayNews {
public:
    static void poll(); // now, and then from time to time
    static void onServerChosen(); // before it, nothing covers the choice
    static void stop();
};
