/*
 * Waits for the account and the system options and tells one listener whenever the combined state
 * changes. begin() subscribes to the signals of PayManager and reports Loading, ask() requests
 * what is missing once the configuration has come, and answers lead through updateSoon() and
 * update() to state() and tell(). m_told links it all: while it is null, nothing is asked for and
 * no update is scheduled.
 */
#include "sys/payments/PayReadiness.h"

#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"
#include "sys/toastMessage/ToastMessage.h"

void PayReadiness::construct()
{
    Object::construct();
    m_account = make<PayWait>(bind<&PayReadiness::updateSoon>(this), "_account");
    m_options = make<PayWait>(bind<&PayReadiness::updateSoon>(this), "_options");
}

bool PayReadiness::isReady() { return PayManager::accountInfo() && PayManager::systemOptions(); }

bool PayReadiness::checkOptions()
{
    if (PayManager::systemOptions())
        return true;
    PayManager::callGetSystemOptions();
    ToastMessage::display(Lang::connectionError);
    return false;
}

void PayReadiness::begin()
{
    // Read before init(), because ask() logs in on the first run even when a session exists.
    const bool isFirst = !PayManager::isInitialized();
    if (isFirst)
        PayManager::init();
    PayManager::S_ACCOUNT.add(bind<&PayReadiness::onAccount>(this));
    PayManager::S_LOGGED_IN.add(bind<&PayReadiness::onLoggedIn>(this));
    PayManager::S_SYSTEM_OPTIONS_READY.add(bind<&PayReadiness::updateSoon>(this));
    m_hasAccount = false;
    m_awaitsConfig = true;
    // Without this reset, a second begin() during Loading would be swallowed by the comparison in
    // tell().
    m_told.reset();
    tell(State::Loading);
    // The lambda keeps the object alive until the configuration comes; if stop() was called
    // meanwhile, ask() finds m_told null and returns.
    PayManager::getConfig([keep = shared(this), isFirst] { keep->ask(isFirst); });
}

void PayReadiness::stop()
{
    PayManager::S_ACCOUNT.remove(bind<&PayReadiness::onAccount>(this));
    PayManager::S_LOGGED_IN.remove(bind<&PayReadiness::onLoggedIn>(this));
    PayManager::S_SYSTEM_OPTIONS_READY.remove(bind<&PayReadiness::updateSoon>(this));
    m_told.reset();
    m_account->forget();
    m_options->forget();
    Delayed::cancel(bind<&PayReadiness::update>(this));
}

void PayReadiness::ask(bool isFirst)
{
    // Two quick calls of begin() may bring two answers: the first clears the flag, the second
    // finds it false and leaves.
    if (!m_told || !std::exchange(m_awaitsConfig, false))
        return;
    // What is on its way may come from the server that was current before.
    m_account->forget();
    m_options->forget();
    askForMissing();
    const bool mustLogIn = (isFirst || !PayManager::hasSession()) && !PayManager::isWaitingForLoggedIn();
    if (m_wants == Wants::AccountAndOptions && mustLogIn)
        PayManager::callLogin();
}

void PayReadiness::askForMissing()
{
    if (!PayManager::systemOptions() && !m_options->isRunning())
        m_options->start([](const QString& callID) { return PayManager::callGetSystemOptions(callID); });
    if (m_wants == Wants::AccountAndOptions && !m_hasAccount && !m_account->isRunning())
        m_account->start([](const QString& callID) { return PayManager::callGetAccountInfo(callID); });
    updateSoon();
}

// It may end well after the first questions have failed.
void PayReadiness::onLoggedIn() { PayManager::isLoggedIn() ? askForMissing() : updateSoon(); }

void PayReadiness::onAccount()
{
    // Set before asking, or the account that has just come would be requested again.
    m_hasAccount = true;
    askForMissing();
}

// An answer ends its request before the core has made anything of it.
void PayReadiness::updateSoon()
{
    // Cancelling first merges several signals within a frame into one update.
    Delayed::cancel(bind<&PayReadiness::update>(this));
    if (m_told)
        Delayed::frames(1, bind<&PayReadiness::update>(this));
}

void PayReadiness::update()
{
    if (m_told)
        tell(state());
}

PayReadiness::State PayReadiness::state() const
{
    const bool needsAccount = m_wants == Wants::AccountAndOptions;
    // Anything still running outranks what is known: with the options there and the account on its
    // way, the state is Loading.
    if (m_awaitsConfig || m_account->isRunning() || m_options->isRunning())
        return State::Loading;
    if (PayManager::systemOptions() && (m_hasAccount || !needsAccount))
        return State::Ready;
    return needsAccount && PayManager::needRegistration() ? State::NoAccount : State::Failed;
}

void PayReadiness::tell(State state)
{
    if (m_told == state)
        return;
    // Stored before the callback, so that a listener calling stop() or begin() does not have its
    // change overwritten.
    m_told = state;
    m_onChange(state);
}
