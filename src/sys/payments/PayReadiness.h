#pragma once

#include "platform/Callback.h"

#include <optional>

class PayWait;

// Brings the account and what the server offers. Asks for whatever is missing, each time.
//
//     m_readiness = make<PayReadiness>(bind<&LimitsScreen::onReadiness>(this)); // hides the spinner, offers to retry
//     m_readiness->begin();
class PayReadiness : public Object {
public:
    enum class State {
        Loading, // also while a login, or the user with his password, is being waited for
        Ready,
        NoAccount, // on this server
        Failed, // the core has told why
    };
    enum class Wants {
        AccountAndOptions,
        Options, // a price needs no account
    };

    // Told of each begin within the call, of its end and later changes after it.
    explicit PayReadiness(const Callback<State>& onChange, Wants wants = Wants::AccountAndOptions)
        : m_onChange(onChange)
        , m_wants(wants)
    {
    }

    // Both are known already: nobody has to wait.
    static bool isReady();
    // For a tap that needs what the server offers. False = it is asked for again, and the user has been told to retry.
    static bool checkOptions();

    // The account is read anew even when it is known. Also for the buttons "retry" and "sync".
    void begin();
    void stop();

protected:
    void construct() override;

private:
    void ask(bool isFirst);
    void askForMissing();
    void onLoggedIn();
    void onAccount();
    void updateSoon();
    void update();
    State state() const;
    void tell(State state);

    Callback<State> m_onChange;
    Wants m_wants;
    std::shared_ptr<PayWait> m_account {};
    std::shared_ptr<PayWait> m_options {};
    std::optional<State> m_told {}; // null while nobody waits
    bool m_awaitsConfig = false;
    bool m_hasAccount = false; // read since the begin: an older one may want the password by now
};
