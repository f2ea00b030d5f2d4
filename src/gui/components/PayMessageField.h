#pragma once

#include "gui/components/PayMessagePreviewBox.h"
#include "langs/Lang.h"

class TextComposer;

// The message that goes with a payment, to look at and, after a tap, to write.
class PayMessageField : public PayMessagePreviewBox {
public:
    // Told when something was written: the height may have changed.
    explicit PayMessageField(const Callback<>& onChange)
        : m_onChange(onChange)
    {
    }

    LangText composerTitle = Lang::TEXT_COMPOSE_MESSAGE;

    void activate();
    void deactivate();
    void dispose();

private:
    void onTap();
    void onComposed(bool ok, const QString& text);

    Callback<> m_onChange;
    std::shared_ptr<TextComposer> m_composer {}; // from its first use on
};
