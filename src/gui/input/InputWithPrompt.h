#pragma once

#include "gui/input/Input.h"

class LongClick;

// An input with a grey prompt that stays until something is typed, also while the field has the focus. Owners paste
// the clipboard on a long press.
class InputWithPrompt : public Input {
public:
    Signal<> S_LONG_TAPPED {"InputWithPrompt.S_LONG_TAPPED"};

    // Both raise S_CHANGED as well.
    void setLabelText(const QString& prompt, std::optional<Rgb> colour = {}) override;
    void setValue(const QString& value) override;

    void activate() override;
    void deactivate() override;
    void dispose() override;
    bool paste() override;

protected:
    void construct() override;
    void drawView() override;
    void showLabel() override;

private:
    void onKey();
    void onTextInput();
    void onLongTap();

    QString m_prompt {};
    std::shared_ptr<LongClick> m_longClick {};
};
