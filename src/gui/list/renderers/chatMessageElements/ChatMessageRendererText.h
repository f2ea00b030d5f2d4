#pragma once

#include "gui/list/renderers/chatMessageElements/ChatMessageRendererBase.h"

class MegaText;
class Picture;

// A text in its bubble, with smiles, with a lock when it is behind a PIN, and with the frame of a forwarded one.
class ChatMessageRendererText : public ChatMessageRendererBase {
public:
    int getHeight(const Message& message, int maxWidth, ListItem& item) override;
    void draw(const Message& message, int maxWidth, ListItem* item) override;
    void updateHitzones(std::vector<HitZoneData>& zones) const override;
    int measure(const Message& message, int maxWidth); // gives the height

protected:
    void construct() override;

private:
    int layOutText(ChatMessageVO& shown, int width);

    std::shared_ptr<MegaText> m_text {};
    std::shared_ptr<Picture> m_lock {};
    int m_wrapWidth = 0;
    int m_textHeight = 0;
};
