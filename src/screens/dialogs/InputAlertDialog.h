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
    bool takesEnter() const override { return isReady(); }
    // What stands between the text and the line, from the top of the content when there is no text.
    virtual void recreateHeader(int) {} // width
    // What stands below the line begins at y.
    virtual void recreateFooter(double y);
    void updateFirstButton();

    // Whether the first button may be used.
    virtual bool isReady() const;

    std::shared_ptr<Input> input {};

private:
    std::shared_ptr<Sprite> m_line {};
};
