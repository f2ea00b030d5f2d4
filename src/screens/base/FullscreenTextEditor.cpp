/*
 * Passes a text to a composer, made at first use and kept for later edits, and returns the outcome
 * through the callback of the latest editText().
 */
#include "screens/base/FullscreenTextEditor.h"

#include "gui/input/TextComposer.h"
#include "langs/Lang.h"

void FullscreenTextEditor::editText(
    const QString& value, const Edited& callback, const std::shared_ptr<ScreenData>& screen)
{
    m_callback = callback;
    if (!m_composer)
        m_composer = make<TextComposer>();
    m_composer->setMaxChars(MAX_CHARS);
    m_composer->setScreen(screen);
    m_composer->show(bind<&FullscreenTextEditor::onComposed>(this), Lang::TEXT_COMPOSE_MESSAGE, value);
}

void FullscreenTextEditor::onComposed(bool ok, const QString& text)
{
    // Hiding comes first: the callback may dispose the editor, which leaves m_composer null.
    m_composer->hide(ok);
    // A cancelled edit reports a null text, whatever was typed.
    m_callback(ok, ok ? text : QString());
}

void FullscreenTextEditor::dispose()
{
    m_callback = nullptr;
    if (const auto composer = std::exchange(m_composer, nullptr))
        composer->dispose();
}
