#pragma once

// The chat screen, to who only wants its question's panel.
class IChatInfo {
public:
    virtual ~IChatInfo() = default;
    virtual void showInfo() = 0;
};
