#pragma once

// The question being written; QuestionsManager is its face.
class QuestionDraft {
public:
    static void init();
    static void clear();
};
