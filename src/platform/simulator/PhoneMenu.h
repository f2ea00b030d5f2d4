#pragma once

#include "platform/Sprite.h"

#include <vector>

// Something to choose from, in a view of the phone's own above everything that the app draws.
class PhoneMenu : public Sprite {
public:
    struct Row {
        QString text {};
        QString picture {}; // its file
    };
    struct Menu {
        QString title {};
        std::vector<Row> rows {};
        QString wayOut = QStringLiteral("Cancel");
        Answer<int> answer {}; // the row; none = the way out
    };
    static constexpr int none = -1;
    // Off the stage, it is closed without an answer.
    static std::shared_ptr<PhoneMenu> open(const Menu& menu);

    explicit PhoneMenu(const Menu& menu)
        : m_menu(menu)
    {
    }

protected:
    void construct() override;

private:
    void layOut();
    void addLine(const Row& row, int choice);
    void onPress(PointerEvent& event);
    void onRelease(PointerEvent& event);

    const Menu m_menu;
    bool m_isPressed = false;
    std::size_t m_first = 0; // of those on this page
    std::vector<int> m_choices {}; // of each line
};
