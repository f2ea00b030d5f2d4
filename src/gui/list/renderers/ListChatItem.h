#pragma once

#include "gui/list/renderers/IListRenderer.h"
#include "gui/list/renderers/chatMessageElements/MessageType.h"
#include "platform/Sprite.h"

#include <QPointF>

#include <array>

class ChatMessageVO;
class ChatVO;
class DayRow;
class IMessageRenderer;
class MessageStatusClip;

// A row of a chat: a message drawn by the element of its kind, and around it the sender's name and face, the
// bubble's tail, likes, delivery mark and time; or the plate of a new day (DayRow).
class ListChatItem : public IListRenderer {
public:
    int getHeight(ListItem& item, int width) override;
    std::optional<std::size_t> heightKey(const ListItem& item) const override;
    std::shared_ptr<Node> getView(ListItem& item, int height, int width, bool highlight = false) override;
    bool isTransparent() const override { return true; }
    void dispose() override;

protected:
    void construct() override;

private:
    struct MessageRow; // what is being drawn

    IMessageRenderer& element(MessageType type);
    void drawDay(const DayRow& row, int top, int height, int width);
    void drawMessage(MessageRow& row);
    double addName(const MessageRow& row);
    void addLikes(MessageRow& row);
    void addFace(MessageRow& row);
    void addTail(MessageRow& row, bool own, double x, double y);
    void addStatus(MessageRow& row);
    void addTime(MessageRow& row);
    void addAnimatedZone(const MessageRow& row);
    void addAt(const std::shared_ptr<Node>& node, QPointF place);

    std::shared_ptr<Sprite> m_view {};
    std::array<std::shared_ptr<IMessageRenderer>, messageTypes> m_elements {};
    std::shared_ptr<MessageStatusClip> m_status {};
};
