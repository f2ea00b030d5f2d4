#pragma once

#include "gui/components/PayMessagePreviewBox.h"
#include "langs/Lang.h"

class TextComposer;

// The message that goes with a payment, to look at and, after a tap, to write.
class PayMessageField : public PayMessagePreviewBox {
public:
    // Told at the begin and the end of writing: the composer covers the stage, and who lies below it takes no input.
    // At the end the height may have changed.
    explicit PayMessageField(const Callback<bool>& onComposing)
        : m_onComposing(onComposing)
    {
    }

    LangText composerTitle = Lang::TEXT_COMPOSE_MESSAGE;
    bool isComposing() const { return m_isComposing; }
    void cancelComposing();

    void activate();
    void deactivate();
    void dispose();

private:
    void onTap();
    void onComposed(bool ok, const QString& text);
    void setComposing(bool composing);

    Callback<bool> m_onComposing;
    std::shared_ptr<TextComposer> m_composer {}; // from its first use on
    bool m_isComposing = false;
};
