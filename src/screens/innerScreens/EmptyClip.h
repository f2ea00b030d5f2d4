#pragma once

#include "langs/LangText.h"
#include "platform/Sprite.h"
#include "sys/assets/IconId.h"

class Picture;
class TextField;

// What a tab shows in place of a list without rows.
class EmptyClip : public Sprite {
public:
    EmptyClip(LangText text, IconId illustration)
        : m_text(text)
        , m_illustration(illustration)
    {
    }
    void setSize(int width, int height);
    void hide();

protected:
    void construct() override;

private:
    LangText m_text;
    IconId m_illustration;
    std::shared_ptr<TextField> m_label {};
    std::shared_ptr<Picture> m_picture {};
    QSize m_size {};
};
