#pragma once

#include "sys/signals/Signal.h"

struct Smile;

// The composer of the chat screen.
class ChatInputAndroid {
public:
    static constexpr const char* ATTACH_VOICE_MESSAGE = "attachVoiceMessage";
    static constexpr const char* ATTACH_GIFT = "attachGift";
    static constexpr const char* ATTACH_CAMERA = "attachCamera";
    // Opens one of these panels below the text field.
    static inline constinit Signal<QString> S_ATTACH {"ChatInput.S_ATTACH"};
    // Puts the emoji into the text; null deletes the character before the caret.
    static inline constinit Signal<std::shared_ptr<Smile>> S_SMILE_SELECTED {"ChatInput.S_SMILE_SELECTED"};
    static inline constinit Signal<> S_CLOSE_MEDIA_KEYBOARD {"ChatInputAndroid.S_CLOSE_MEDIA_KEYBOARD"};
};
