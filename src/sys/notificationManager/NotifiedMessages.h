#pragma once

// The messages that came as notifications while the app was away: the phone keeps them until they are taken into the
// database.
class NotifiedMessages {
public:
    // False when the phone has no new ones. Their chat is opened once they are saved, or none.
    static bool take(bool opensChat);
    static void openNoChat(); // the user was led elsewhere
};
