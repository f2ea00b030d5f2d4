#pragma once

#include "platform/Sprite.h"

class Picture;

// The message that goes with a payment: at most three lines of it, or a prompt, above a line. Takes no input itself:
// the screen opens the composer on a tap.
class PayMessagePreviewBox : public Sprite {
public:
    const QString& textValue() const { return m_text; }
    void setTextValue(const QString& text);
    const QString& emptyLabelText() const { return m_prompt; }
    void setEmptyLabelText(const QString& prompt);
    int viewWidth() const { return m_width; }
    void setViewWidth(int width);
    // The height may have changed.
    Callback<> updateCallback {};
    void dispose();

protected:
    void construct() override;

private:
    void redraw();
    void render();
    void renderText(const QString& text, double width);

    QString m_text = QStringLiteral("");
    QString m_prompt = QStringLiteral("");
    int m_width = 100;
    std::shared_ptr<Picture> m_description {};
    std::shared_ptr<Picture> m_underline {};
    std::shared_ptr<Picture> m_icon {};
};
