#pragma once

#include "data/SelectorItemData.h"
#include "langs/LangText.h"
#include "platform/Sprite.h"

#include <vector>

class DDFieldButton;
class TextField;

// A question of the questionnaire, answered by one of its ranges.
class QBoxItem : public Sprite {
public:
    struct Question {
        LangText label;
        LangText shortLabel; // of its list
        std::vector<std::shared_ptr<SelectorItemData>> answers {};
    };
    explicit QBoxItem(const Question& question)
        : m_question(question)
    {
    }

    const Question& question() const { return m_question; }
    // Null until one was chosen; it can be replaced, never taken back.
    const std::shared_ptr<SelectorItemData>& answer() const { return m_answer; }

    void draw(int screenWidth, int left, bool isLast);
    double height() const override { return m_height; }
    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    void choose();
    void onChosen(const std::shared_ptr<SelectorItemData>& answer);

    Question m_question;
    std::shared_ptr<SelectorItemData> m_answer {};
    std::shared_ptr<TextField> m_label {};
    std::shared_ptr<DDFieldButton> m_field {};
    double m_height = 0;
};
