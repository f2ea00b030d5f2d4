#pragma once

#include "data/screenAction/IAction.h"
#include "platform/Colour.h"

// A button of a notice in a chat.
class ButtonActionData : public Object {
public:
    QString text {};
    std::shared_ptr<IAction> action {}; // what a tap does
    Rgb backColor = 0xFFC600;
    Rgb textColor = 0xFFFFFF;
    Rgb outlineColor = 0xFFC600;

    void dispose()
    {
        text = QString();
        if (const auto ended = std::exchange(action, nullptr))
            ended->dispose();
    }
};
