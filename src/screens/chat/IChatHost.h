#pragma once

#include <QString>

#include <memory>

class ChatMessageVO;
class ChatScreenData;

// The chat screen, as its parts see it. They end with it, so whatever may answer them later holds them weakly.
class IChatHost {
public:
    virtual ~IChatHost() = default;
    virtual std::shared_ptr<ChatScreenData> chatData() const = 0;
    virtual QString getTitleValue() const = 0;
    virtual bool isActive() const = 0;
    virtual bool isTypedInto() const = 0; // a tap only closes the keyboard, or the panel in its place

    virtual void layOut() = 0; // the height of a part has changed
    virtual void resume() = 0; // what lay over the screen has gone
    virtual void leave() = 0;
    virtual void edit(const ChatMessageVO& message) = 0; // the next text replaces its own
    virtual void askForPin() = 0;
    virtual void showInfo() = 0; // of the question
};
