#pragma once

// What the question service makes of its users: toads for a while, and pay ratings.
class QuestionMarks {
public:
    static void init();
};
