#pragma once

#include "screens/payments/questionnaire/QBoxItem.h"

class BitmapButton;

// One use of the account: while it is ticked, its questions show. A closed one keeps its answers, and they count.
class QBox : public Sprite {
public:
    QBox(LangText label, const std::vector<QBoxItem::Question>& questions, const Callback<>& onToggled)
        : m_label(label)
        , m_questions(questions)
        , m_onToggled(onToggled)
    {
    }

    LangText label() const { return m_label; }
    const std::vector<std::shared_ptr<QBoxItem>>& items() const { return m_items; }
    bool isFull() const;
    bool isHalfFilled() const;

    void draw(int width);
    double height() const override { return m_height; }
    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    void toggle();
    void drawMark();
    int answered() const;

    LangText m_label;
    std::vector<QBoxItem::Question> m_questions;
    Callback<> m_onToggled;
    std::vector<std::shared_ptr<QBoxItem>> m_items {};
    std::shared_ptr<Sprite> m_box {}; // of the questions; a child while ticked
    std::shared_ptr<TextField> m_text {};
    std::shared_ptr<BitmapButton> m_mark {};
    bool m_isOpen = false;
    bool m_isActive = false;
    int m_width = 0;
    double m_height = 0;
};
