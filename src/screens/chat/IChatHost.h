#pragma once

#include <memory>

class ChatScreenData;

// The chat screen, as its parts see it. They end with it, so whatever may answer them later holds them weakly.
class IChatHost {
public:
    virtual ~IChatHost() = default;
    virtual std::shared_ptr<ChatScreenData> chatData() const = 0;
    virtual bool isActive() const = 0;
    virtual void layOut() = 0; // the height of a part has changed
    virtual void resume() = 0; // what lay over the screen has gone
    virtual void onBack() = 0;
};
