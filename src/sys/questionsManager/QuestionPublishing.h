#pragma once

#include "sys/questionsManager/QuestionDraft.h"

// Sends a new question, and what is changed of a published one. It is asked once, though a reply got lost or the run
// ended before it came.
class QuestionPublishing {
public:
    static void init();

    static void publish(const QuestionDraft::Use& draft);
    static void updateProperties(const QuestionDraft::Use& draft); // of a published one, without its text
    static void fail(const QuestionDraft::Use& draft, const QString& title = {}, const QString& text = {});

    // What was published although its reply was lost is no draft any more.
    static void settle(const QuestionDraft::Use& draft);
    static void forgetSent(); // the next run does not begin with it
};
