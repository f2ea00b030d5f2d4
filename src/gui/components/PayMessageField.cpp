#include "gui/components/PayMessageField.h"

#include "gui/input/TextComposer.h"
#include "sys/pointerManager/PointerManager.h"

namespace {
constexpr int maxMessage = 256;
}

void PayMessageField::onTap()
{
    setComposing(true);
    if (!m_composer) {
        m_composer = make<TextComposer>();
        m_composer->setMaxChars(maxMessage);
    }
    m_composer->open(bind<&PayMessageField::onComposed>(this), composerTitle, textValue());
}

void PayMessageField::onComposed(bool ok, const QString& text)
{
    m_composer->hide(ok);
    if (ok)
        setTextValue(text);
    setComposing(false);
}

void PayMessageField::cancelComposing()
{
    if (!m_isComposing)
        return;
    m_composer->hide();
    setComposing(false);
}

void PayMessageField::setComposing(bool composing)
{
    m_isComposing = composing;
    m_onComposing(composing);
}

void PayMessageField::activate() { PointerManager::addTap(this, bind<&PayMessageField::onTap>(this)); }

void PayMessageField::deactivate() { PointerManager::removeTap(this, bind<&PayMessageField::onTap>(this)); }

void PayMessageField::dispose()
{
    deactivate();
    PayMessagePreviewBox::dispose();
    if (m_composer) {
        m_composer->dispose();
        m_composer->removeFromParent();
    }
}
