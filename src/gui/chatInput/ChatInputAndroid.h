#pragma once

#include "sys/signals/Signal.h"

// The composer of the chat screen.
class ChatInputAndroid {
public:
    static constexpr const char* ATTACH_VOICE_MESSAGE = "attachVoiceMessage";
    static constexpr const char* ATTACH_GIFT = "attachGift";
    static constexpr const char* ATTACH_CAMERA = "attachCamera";
    // Opens one of these panels below the text field.
    static inline constinit Signal<QString> S_ATTACH {"ChatInput.S_ATTACH"};
};
