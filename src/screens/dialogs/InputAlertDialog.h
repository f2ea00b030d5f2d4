#pragma once

#include "screens/dialogs/ScreenAlertDialog.h"

class Input;

// An alert with a line to type into, below its text. The first button waits until something stands there; every answer
// brings what was typed.
class InputAlertDialog : public ScreenAlertDialog {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    void recreateContent(double padding) override;
    void updateScrollArea() override;
    void fireCallbackFunctionWithValue(int value) override;
    // What stands below the line begins at y.
    virtual void recreateFooter(double y);

    // Whether the first button may be used.
    virtual bool isReady() const;

    std::shared_ptr<Input> input {};

private:
    void updateFirstButton();
    std::shared_ptr<Sprite> m_line {};
};
