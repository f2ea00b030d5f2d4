#pragma once

// Greets others in the name of who is new, some time after his login, unless he has written something by then.
// QuestionsManager is its face.
class FirstQuestion {
public:
    static void onOwnQuestion();
    static void cancel(); // the session has ended
};
