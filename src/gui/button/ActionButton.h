#pragma once

#include "data/screenAction/IScreenAction.h"
#include "gui/button/BitmapButton.h"

// Runs an action and shows its icon in white. The action belongs to somebody else.
class ActionButton : public BitmapButton {
public:
    explicit ActionButton(const std::shared_ptr<IScreenAction>& action)
        : m_action(action)
    {
    }

    // The icon fills 60 % of the cell, a tap anywhere in the cell counts. The cell begins LEFT_OVERFLOW before the
    // button and is fullWidth() wide.
    void build(double itemWidth, double itemHeight, double iconScale = 1);
    void dispose() override;

protected:
    void construct() override;

private:
    void execute();

    std::shared_ptr<IScreenAction> m_action;
};
