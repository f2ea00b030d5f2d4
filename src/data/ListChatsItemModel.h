/*
 * Shows a chat as a row of the addressee picker by passing each question on to the chat.
 */
#pragma once

#include "data/IContactsChatsSelectionListItem.h"
#include "vo/ChatVO.h"

class ListChatsItemModel : public IContactsChatsSelectionListItem {
public:
    /* The chat must not be null, as the methods below use it unchecked. */
    explicit ListChatsItemModel(std::shared_ptr<ChatVO> chat)
        : chatVO(std::move(chat))
    {
    }
    const std::shared_ptr<ChatVO> chatVO;

    QString uid() const override { return chatVO->uid(); }
    QString avatarURL() const override { return chatVO->avatarURL(); }
    QString title() const override { return chatVO->title(); }
};
