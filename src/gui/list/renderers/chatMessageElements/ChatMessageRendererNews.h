#pragma once

#include "gui/list/renderers/chatMessageElements/ChatMessageRendererCard.h"

class ImageBitmapData;
class NewsMessageVO;

// A piece of news of the bank: a title, perhaps over a picture, some lines of text, and the page that has more.
class ChatMessageRendererNews : public ChatMessageRendererCard {
protected:
    QSize layOut(const Message& message, int maxWidth, ListItem* item) override;

private:
    struct Post; // what is being laid out

    void layOutTitle(Post& post);
    void layOutText(Post& post);
    void layOutLink(Post& post);
    static std::shared_ptr<TextField> makeText(const Post& post, const QString& text, const Line& look);
    std::shared_ptr<Sprite> drawGround(const Post& post, int height) const;
    std::shared_ptr<Sprite> drawPicture(const Post& post, const std::shared_ptr<ImageBitmapData>& picture) const;
};
