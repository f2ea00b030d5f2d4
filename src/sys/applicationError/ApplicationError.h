#pragma once

#include <QString>
#include <stdexcept>

// A programming error. Nobody catches it but the handler of uncaught errors.
class ApplicationError : public std::runtime_error {
public:
    explicit ApplicationError(const QString& message)
        : std::runtime_error(message.toStdString())
    {
    }

    static constexpr const char* MESSAGE_CONTROLLER_NOT_INITIALIZED
        = "MessageController: call to class before initialization";
    static constexpr const char* USER_DATA_MANAGER_WRONG_DATA
        = "UserProfileManager.getUserData(): call with incompatible data type";
    static constexpr const char* SELECTOR_COMPONENT_WRONG_RENDERER = "selectorComponentWrongRenderer";
    static constexpr const char* USER_POPUP_WRONG_DATA = "userPopupWrongData";
    static constexpr const char* BAN_INFO_POPUP_WRONG_DATA = "banInfoPopupWrongData";
    static constexpr const char* SEND_VOICE_ACTION_WRONG_DATA = "sendVoiceActionWrongData";
};
