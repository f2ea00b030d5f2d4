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

    std::shared_ptr<QuestionDraft> draft {}; // the composer's, once it has opened
};
