#pragma once

#include "sys/questionsManager/QuestionsManager.h"

#include <QSet>

#include <limits>
#include <optional>

// The question being written, as the composer fills it. QuestionsManager is its face, QuestionPublishing sends it.
struct QuestionDraft {
    using Use = std::shared_ptr<QuestionDraft>;

    // The connection broke before the server's reply: it may have the question all the same.
    struct Doubt {
        QString text {};
        QSet<QString> known {}; // own questions of that time
    };

    QuestionsManager::Question question {}; // as it is published; null while a new one is written
    double tips = std::numeric_limits<double>::quiet_NaN();
    QString currency {};
    bool areTipsConfirmed = false; // also to be none
    std::vector<int> categories {};
    QuestionsManager::Items languages {};
    bool isSecret = false;
    int type = 0; // of the two

    QString typed {}; // half-written, while the composer is not on the screen
    QString text {}; // until it is published
    bool isSending = false;
    std::optional<Doubt> doubt {};

    void setType(int index);
    const char* typeName() const;
    void showPublished(const QuestionVO& published);

    static Use& open(); // the composer's
    static std::vector<Use>& begun(); // what the next composers go on with
    static void init();
};
