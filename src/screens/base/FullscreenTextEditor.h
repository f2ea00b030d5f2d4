#pragma once

#include "platform/Callback.h"

class ScreenData;
class TextComposer;

// Edits one longer text over the whole stage.
class FullscreenTextEditor : public Object {
public:
    static constexpr int MAX_CHARS = 512;

    // Gets true and the text, or false alone. Its owner may dispose the editor from there.
    using Edited = Callback<bool, QString>;
    // For the screen see TextComposer::setScreen().
    void editText(const QString& value, const Edited& callback, const std::shared_ptr<ScreenData>& screen = nullptr);

    void dispose();

private:
    void onComposed(bool ok, const QString& text);

    std::shared_ptr<TextComposer> m_composer {};
    Edited m_callback {};
};
