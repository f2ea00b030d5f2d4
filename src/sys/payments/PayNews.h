#pragma once

// Notices of the payments server, shown one by one while a payments screen is on show.
class PayNews {
public:
    static void poll(); // now, and then from time to time
    static void onServerChosen(); // until then none come: they would cover the choice
    static void stop();
};
