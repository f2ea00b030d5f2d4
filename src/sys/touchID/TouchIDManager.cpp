/*
 * Keeps the accepted payment password of each payments server and lets a finger bring it back. The
 * password is stored through Auth; to unlock, it is copied into the phone's key store and asked
 * for there, and the result comes later as a status event for the one waiting caller. A password
 * fetched this way pauses further finger requests for ten seconds. Saving an accepted password
 * either switches unlocking on or may lead to an offer, which waits while an invoice is processed.
 */
#include "sys/touchID/TouchIDManager.h"

#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/PayAPIManager.h"
#include "utils/Json.h"

#include <QJsonObject>

namespace {
constexpr double pauseAfterFinger = 10; // seconds

// The user's choice, as it is stored
constexpr const char* notAsked = "-1";
constexpr const char* unlocks = "0";
constexpr const char* declined = "1";

QString passwordKey(const QString& server = PayAPIManager::getCurrentAPI()) { return "touch_id_info" + server; }
QString choiceKey() { return "ask_touch_id" + PayAPIManager::getCurrentAPI(); }
QString account() { return QString::number(Auth::phone()); }
QString secretOf(const QString& server)
{
    // Looked up by account, so a password stored for another phone number gives an empty text.
    return Json::parse(Auth::getItem(passwordKey(server)))[account()].toString();
}

// Nothing stored yet counts as undecided, just like notAsked.
bool isUndecided()
{
    const QString choice = Auth::getItem(choiceKey());
    return choice != QLatin1String(unlocks) && choice != QLatin1String(declined);
}

void choose(const char* choice)
{
    Auth::setItem(choiceKey(), QLatin1String(choice));
    TouchIDManager::S_NO_ASK_TOUCH_ID.invoke();
}
}

void TouchIDManager::construct()
{
    m_isAvailable = MobileGui::mte && MobileGui::mte->isTouchIDAvailable();
    if (m_isAvailable)
        Auth::S_NEED_AUTHORIZATION.add(bind<&TouchIDManager::clear>(this)); // the key store, too
}

bool TouchIDManager::useTouchID() const
{
    return m_isAvailable && Auth::getItem(choiceKey()) == QLatin1String(unlocks);
}

QString TouchIDManager::secret() const { return m_isAvailable ? secretOf(PayAPIManager::getCurrentAPI()) : QString(); }

// --- Unlocking ---

bool TouchIDManager::getSecretFrom(const Answer<int, QString>& caller)
{
    const QString known = secret();
    if (!useTouchID() || m_isPaused || known.isEmpty())
        return false;
    m_caller = caller;
    m_mayAddAgain = true;
    m_item.update({{"account", account()}, {"secret", known}});
    putIntoKeyStore();
    MobileGui::mte->getTouchIDItem(m_item.account, Lang::touchIdPressCansel);
    return true;
}

void TouchIDManager::putIntoKeyStore()
{
    // An item left under this account goes first, so that the key store gives back the present
    // password and not an older one.
    MobileGui::mte->removeTouchIDItem(m_item.account);
    MobileGui::mte->addTouchIDItem(m_item.account, m_item.secret);
}

void TouchIDManager::doPayPass()
{
    // secret() is empty without touch ID, which also keeps a null `mte` from being used. No caller
    // is set here, and without one the handler passes over the fetched password.
    if (!secret().isEmpty())
        MobileGui::mte->getTouchIDItem(account(), Lang::touchIdPaymentAuth);
}

// The caller is taken out before it is called, so it hears one answer and may ask again from
// within it.
void TouchIDManager::answer(int code, const QString& secret) { std::exchange(m_caller, {})(code, secret); }

void TouchIDManager::extensionStatusHandler(StatusEvent& event)
{
    if (event.code == "didFetchTouchIDItem" && m_caller) {
        const QString fetched = Json::parse(event.level)["item"].toString();
        m_isPaused = !fetched.isEmpty();
        // The ten seconds count from the latest fetch, not from an earlier one.
        Delayed::cancel(bind<&TouchIDManager::endPause>(this));
        Delayed::seconds(pauseAfterFinger, bind<&TouchIDManager::endPause>(this));
        answer(fetched.isEmpty() ? 0 : 1, fetched);
    } else if (event.code == "didFailFetchTouchID") {
        answer(0);
    } else if (event.code == "didFailAddTouchIDItem" && std::exchange(m_mayAddAgain, false)) {
        // Tried once more only: the flag is used up by now, so a key store that keeps refusing
        // causes no endless loop.
        putIntoKeyStore();
    }
}

// --- Accepted passwords ---

void TouchIDManager::changePassTouchID(const QString& accepted, const QString& server)
{
    // The stored object is replaced, not extended: one server keeps the password of one account,
    // the latest.
    if (m_isAvailable && accepted != secretOf(server))
        Auth::setItem(passwordKey(server), Json::write(QJsonObject {{account(), accepted}}));
}

void TouchIDManager::saveTouchID(const QString& accepted, bool mayAsk)
{
    // The switcher's flag is used up by this call even if nothing gets saved.
    const bool isWanted = std::exchange(waite_on_switcher, false) || !mayAsk;
    if (!m_isAvailable || (!isWanted && (m_isPaused || useTouchID())))
        return;
    changePassTouchID(accepted, PayAPIManager::getCurrentAPI());
    if (isWanted)
        choose(unlocks);
    else if (isUndecided())
        offer();
}

// Not in the way of a payment that goes on now.
void TouchIDManager::offer()
{
    if (InvoiceManager::isProcessingInvoice()) {
        InvoiceManager::S_STOP_PROCESS_INVOICE.add(bind<&TouchIDManager::offerSoon>(this));
        return;
    }
    showWhenFree(
        [self = shared(this)] { DialogManager::showUseTouchID(bind<&TouchIDManager::onOfferAnswered>(self.get())); });
}

// Runs once for each wait. After the two frames offer() looks again, so another invoice started
// meanwhile puts the question off once more.
void TouchIDManager::offerSoon()
{
    InvoiceManager::S_STOP_PROCESS_INVOICE.remove(bind<&TouchIDManager::offerSoon>(this));
    if (Auth::hasSession())
        Delayed::frames(2, bind<&TouchIDManager::offer>(this));
}

// Any other button leaves the choice open, and a later accepted password may bring the question
// again.
void TouchIDManager::onOfferAnswered(int button) { choose(button == 1 ? unlocks : button == 2 ? declined : notAsked); }

void TouchIDManager::switchOnOff(bool isOn)
{
    if (m_isAvailable)
        Auth::setItem(choiceKey(), QLatin1String(isOn ? unlocks : declined));
}

void TouchIDManager::clear()
{
    // Dropped without an answer; an event that still comes with a fetched password finds nobody to
    // give it to.
    m_caller = {};
    m_item.clear();
    m_mayAddAgain = false;
    m_isPaused = false;
    waite_on_switcher = false;
    InvoiceManager::S_STOP_PROCESS_INVOICE.remove(bind<&TouchIDManager::offerSoon>(this));
    // An offer already on its way must not appear after the choice was wiped.
    Delayed::cancel(bind<&TouchIDManager::offer>(this));
    Auth::setItem(passwordKey(), "");
    Auth::setItem(choiceKey(), notAsked);
}
