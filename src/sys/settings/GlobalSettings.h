#pragma once

// The user's two sound switches; both are on until he says otherwise, and again for the next user.
class GlobalSettings {
public:
    static constexpr const char* SETTING_USE_MESSAGE_SOUND = "settings_message_sound";
    static constexpr const char* SETTING_USE_CALL_SOUND = "settings_call_sound";

    static void initSettings();
    static bool soundOnMessages();
    static void setSoundOnMessages(bool on);
    static bool soundOnCalls();
    static void setSoundOnCalls(bool on);
    static void reset();
};
