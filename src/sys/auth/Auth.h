#pragma once

#include "sys/auth/ChannelBans.h"
#include "sys/auth/OwnProfile.h"

#include <optional>

// The session: login, logout and what the device keeps of it.
class Auth : public OwnProfile, public ChannelBans {
public:
    static inline constinit Signal<> S_AUTHORIZED {"Auth.S_AUTHORIZED"}; // a session is ready: managers start
    static inline constinit Signal<> S_NEED_AUTHORIZATION {
        "Auth.S_NEED_AUTHORIZATION"}; // there is none: managers drop their state
    static inline constinit Signal<> S_LOGOUT {"Auth.S_LOGOUT"}; // the user's own wish, before anything is cleared
    static inline constinit Signal<bool> S_GET_SMS_CODE_RESPOND {"Auth.S_GET_SMS_CODE_RESPOND"}; // error
    static inline constinit Signal<bool> S_SMS_CODE_VERIFICATION_RESPOND {
        "Auth.S_SMS_CODE_VERIFICATION_RESPOND"}; // error
    static inline constinit Signal<> S_SYS_ERROR_DEVICE_NOT_SUPPORTED {"Auth.S_SYS_ERROR_DEVICE_NOT_SUPPORTED"};
    static inline constinit Signal<> S_FIRST_INSTALL {"Auth.S_FIRST_INSTALL"}; // the first login after an install

    // Restores the stored session or raises S_NEED_AUTHORIZATION. Once a run.
    static void init();

    // Session
    static QString key(); // NO_SESSION without one
    static constexpr const char* NO_SESSION = "web"; // opens what everybody may see
    static bool hasSession() { return key() != NO_SESSION; }
    static void not_recomendet_setAuth(const QString& key);
    static QString devID();
    static bool isExpired();
    static void setExpired(bool expired);
    // With an error text, "" included, the logout is not the user's own.
    static void clearAuthorization(const std::optional<QString>& error = {});

    // Login: a code comes by message or call; the phone is given with its calling code, digits only.
    static void authorize_requestCode(const QString& phone, int attempt = 0);
    static void authorize_requestCall(const QString& phone);
    static void authorize_sendCode(const QString& phone, const QString& code, int attempt = 0);
    static bool isCallableToObtainLoginCode();
    static bool newUser();
    static bool needToAskFirstQuestion;
    static QString getMyPhone(); // without the calling code, as typed last
    static void setMyPhone(const QString& phone);

    // Texts in the encrypted key store; a null text = no such item.
    static QString getItem(const QString& key);
    static void setItem(const QString& key, const QString& value);
    static void removeItem(const QString& key);
};
