#pragma once

// How answers and questions end; QuestionsManager is its face.
class QuestionClosings {
public:
    static void init();
    static void clear();
};
