#include "screens/base/FullscreenTextEditor.h"

#include "MobileGui.h"
#include "gui/input/TextComposer.h"
#include "langs/Lang.h"
#include "screens/base/ScreenManager.h"

namespace {
bool showsScreen(const std::shared_ptr<ScreenManager>& manager) { return manager && manager->currentScreen(); }
}

void FullscreenTextEditor::editText(const QString& value, const Edited& callback)
{
    m_callback = callback;
    if (showsScreen(MobileGui::centerScreen))
        MobileGui::centerScreen->deactivate();
    if (!m_composer)
        m_composer = make<TextComposer>();
    m_composer->setMaxChars(MAX_CHARS);
    m_composer->open(bind<&FullscreenTextEditor::onComposed>(this), Lang::TEXT_COMPOSE_MESSAGE, value);
}

void FullscreenTextEditor::onComposed(bool ok, const QString& text)
{
    m_composer->hide(ok);
    m_callback(ok, ok ? text : QString());
    if (showsScreen(MobileGui::centerScreen))
        (showsScreen(MobileGui::serviceScreen) ? MobileGui::serviceScreen : MobileGui::centerScreen)->activate();
}

void FullscreenTextEditor::setSize(int width, int height)
{
    if (m_composer)
        m_composer->setSize(width, height);
}

void FullscreenTextEditor::dispose()
{
    m_callback = nullptr;
    if (!m_composer)
        return;
    m_composer->dispose();
    m_composer->removeFromParent();
    m_composer = nullptr;
}
