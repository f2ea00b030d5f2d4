#pragma once

class Stage;

// The order in which the static managers start.
class StartUp {
public:
    static void startManagers(Stage* stage);
    // What needs a session, each time there is one.
    static void startSession();
};
