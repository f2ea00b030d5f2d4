#pragma once

#include "langs/LangText.h"
#include "platform/Sprite.h"

class IconButton;
class Input;
class Picture;

// A password to type, and an eye that shows it.
class FieldInputComponent : public Sprite {
public:
    explicit FieldInputComponent(LangText label)
        : m_label(label)
    {
    }

    Callback<> onChange {};
    Callback<bool> onMasked {}; // the eye was tapped

    QString value() const;
    void setMasked(bool masked);
    void setFocus();

    void draw(int width); // also after a change of language
    double height() const override;
    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    void onEye();
    void onEdit() { onChange(); }

    LangText m_label;
    bool m_isMasked = true;
    std::shared_ptr<Picture> m_caption {};
    std::shared_ptr<Input> m_input {};
    std::shared_ptr<IconButton> m_eye {};
};
