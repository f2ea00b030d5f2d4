#pragma once

#include "vo/screen/TitledScreenData.h"

class QuestionVO;
struct QuestionDraft;

// For the composer of questions.
class QuestionScreenData : public TitledScreenData {
public:
    explicit QuestionScreenData(const QString& title, std::shared_ptr<QuestionVO> question = nullptr)
        : TitledScreenData(title)
        , question(std::move(question))
    {
    }
    std::shared_ptr<QuestionVO> question; // null: a new one

    // What the composer goes on with when another screen, such as a call's, gives its place back.
    std::shared_ptr<QuestionDraft> draft {};
};
