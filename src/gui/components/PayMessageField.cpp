/*
 * Opens a text composer on a tap and takes over what was written there. onTap() makes the composer
 * once and shows it with the present text; onComposed() hides it and stores an accepted text.
 */
#include "gui/components/PayMessageField.h"

#include "gui/input/TextComposer.h"
#include "sys/pointerManager/PointerManager.h"

namespace {
constexpr int maxMessage = 256;
}

void PayMessageField::onTap()
{
    if (!m_composer) {
        m_composer = make<TextComposer>();
        m_composer->setMaxChars(maxMessage);
    }
    m_composer->show(bind<&PayMessageField::onComposed>(this), composerTitle, textValue());
}

void PayMessageField::onComposed(bool ok, const QString& text)
{
    m_composer->hide(ok);
    if (!ok)
        return;
    // Stored first, so that the listener finds the field already redrawn.
    setTextValue(text);
    m_onChange();
}

void PayMessageField::activate() { PointerManager::addTap(this, bind<&PayMessageField::onTap>(this)); }

void PayMessageField::deactivate() { PointerManager::removeTap(this, bind<&PayMessageField::onTap>(this)); }

void PayMessageField::dispose()
{
    deactivate();
    PayMessagePreviewBox::dispose();
    if (m_composer)
        m_composer->dispose();
}
