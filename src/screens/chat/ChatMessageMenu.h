#pragma once

#include "platform/Object.h"

#include <QStringList>

class ChatMessageVO;
class ChatVO;
class IChatHost;
class LangText;
class LinkRow;

// The menu of a message that is held: copy, edit, remove and the like, as far as the user may.
class ChatMessageMenu : public Object {
public:
    using Message = std::shared_ptr<ChatMessageVO>;

    explicit ChatMessageMenu(IChatHost& host)
        : m_host(host)
    {
    }

    void open(const Message& message);

    // Values of ChatItemContextMenuItemType, in the order of the menu.
    static QStringList itemsFor(const ChatMessageVO& message, const ChatVO& chat);
    // The user may still change or take back what he wrote.
    static bool isInEditWindow(const ChatMessageVO& message);

private:
    struct Item {
        const char* name;
        const LangText& label;
        void (ChatMessageMenu::*act)(const Message& message);
    };
    static const Item items[];

    void edit(const Message& message);
    void remove(const Message& message);
    void resend(const Message& message);
    void sendGift(const Message& message);
    void forward(const Message& message);

    IChatHost& m_host;
};
