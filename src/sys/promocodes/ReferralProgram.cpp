/*
 * Runs the user's own referral code and the entry of somebody else's. An update looks for a stored
 * code, asks the server for one if there is none, shows the stored programme data and then
 * replaces it by the server's; S_UPDATED tells the screens at each stage. Apart from that, a first
 * installation stores its time and leads to a prompt, which waits until no dialog or call is in
 * its way. Whether a code may be entered depends on that time and on the server's word. Progress
 * is kept by session, but the switch isOffered and the special codes are not.
 */
#include "sys/promocodes/ReferralProgram.h"

#include "langs/Lang.h"
#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatNeighbours.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/errors/ErrorLocalizer.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/php/PHP.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/store/Store.h"
#include "type/Screens.h"
#include "utils/Convert.h"

#include <QRegularExpression>

namespace {
// In milliseconds, like the clock: 10 hours are 36,000,000.
constexpr qint64 entryWindow = 10 * 60 * 60 * 1000;
constexpr int rewardPerFriend = 5;
constexpr double popupDelay = 2; // seconds after another screen has closed

struct ReferralState {
    ReferralProgramData data {};

    bool isUpdating = false;
    bool hasNewCode = false; // the running update has asked for one

    qint64 firstInstallTime = 0; // 0: unknown, or no first installation
    bool isEntryChecked = false; // the server has said whether a code may be entered
    bool mayEnterCode = false;
};

constinit OfSession<ReferralState> state;

// Of the server's configuration
bool isOffered = true;

QStringList& specialCodes()
{
    static auto& codes = *new QStringList;
    return codes;
}

// --- The own code and its invitations ---

void loadData();

// The way out of a running update, be it success or failure. A path that missed it would leave
// isUpdating set, and each later update() would be turned away.
void endUpdate(bool success, const QString& error = {})
{
    state().isUpdating = false;
    ReferralProgram::S_UPDATED.invoke(success, error);
}

void askForCode()
{
    // Lets an update ask for a code once. If the server still has no data after giving one,
    // loadData() leads back here, exchange returns true and the update fails instead of going
    // round in circles.
    if (std::exchange(state().hasNewCode, true))
        return endUpdate(false);
    PHP::referral_getCode([](const PHPRespond& respond) {
        if (respond.error)
            return endUpdate(false, ErrorLocalizer::getText(respond.errorMsg));
        // Once stored, the code spares the next update this request.
        Store::save(Store::MY_REFERRAL_CODE, respond.data);
        loadData();
    });
}

void fill(const QJsonObject& reply)
{
    // Serves stored and fresh data alike; without a code the reply changes nothing.
    if (!reply.contains("code"))
        return;
    ReferralProgramData& data = state().data;
    data.code = Convert::toText(reply["code"]);
    // The time of filling, even when the data comes from the store and is older.
    data.lastLoadTime = Clock::unixMilliseconds();
    // An empty or missing list leaves the former invites in place, though the totals below are
    // still replaced.
    if (const QJsonArray invites = Convert::toList(reply["invites"]); !invites.isEmpty()) {
        data.invites.clear();
        for (const QJsonValue& invite : invites)
            data.invites.push_back(make<ReferralProgramInviteData>(invite.toObject()));
        // Turns the order of the reply round, as the list is kept with the latest first.
        std::reverse(data.invites.begin(), data.invites.end());
    }
    data.totalCompleted = Convert::toInt32(reply["completed"]);
    data.totalInvites = Convert::toInt32(reply["total"]);
    // Worked out here and not taken from the reply: 3 completed invites give 3 * 5 = 15.
    data.money = data.totalCompleted * rewardPerFriend;
}

void onData(const PHPRespond& respond)
{
    if (respond.error)
        return endUpdate(false, ErrorLocalizer::getText(respond.errorMsg));
    // An array in place of the object is taken as having no code yet.
    if (respond.data.isArray())
        return askForCode();
    state().data.loaded = true;
    fill(respond.data.toObject());
    Store::save(Store::REFERRAL_PROGRAM_DATA, respond.data);
    endUpdate(true);
}

void loadData()
{
    // Stored data is shown at once and the server is asked in any case, so one update may invoke
    // S_UPDATED twice, the first time while it is still running.
    Store::load(Store::REFERRAL_PROGRAM_DATA, inThisSession([](const QJsonValue& stored, bool error) {
        if (!error && stored.isObject()) {
            fill(stored.toObject());
            ReferralProgram::S_UPDATED.invoke(true, {});
        }
        PHP::referral_getReferralProgramData(&onData);
    }));
}

void onConnectionChanged()
{
    if (NetworkManager::isConnected() && Auth::hasSession())
        ReferralProgram::update();
}

// --- The prompt after a first installation ---

void onOtherScreenClosed();

// It would push aside what is open: the introduction, or what the user has begun since.
void showPopup()
{
    // Asked again at each attempt, since the session may have ended or the programme been switched
    // off during the wait.
    if (!isOffered || !Auth::hasSession())
        return;
    // A dialog announces its end and is waited for by signal; a call is looked at again every 2
    // seconds.
    if (ServiceScreenManager::hasOpenedDialog)
        ServiceScreenManager::S_CLOSE_DIALOG.add(&onOtherScreenClosed);
    else if (ChatNeighbours::isCallActive())
        Delayed::seconds(popupDelay, &showPopup);
    else
        ServiceScreenManager::showScreen(ServiceScreenManager::TYPE_SCREEN, Screens::EnterPromocodePopup);
}

void onOtherScreenClosed()
{
    // Listens for one closing only. After the delay showPopup() checks everything afresh, as
    // another dialog may have opened by then.
    ServiceScreenManager::S_CLOSE_DIALOG.remove(&onOtherScreenClosed);
    Delayed::seconds(popupDelay, &showPopup);
}

// Runs once for each prompt, and shows it only to a user without a Swiss account.
void onAccountChecked()
{
    PayAPIManager::S_SWISS_API_CHECKED.remove(&onAccountChecked);
    if (!PayAPIManager::hasSwissAccount())
        showPopup();
}

// --- Whether a code may be entered ---

bool isWithinWindow()
{
    const qint64 since = state().firstInstallTime;
    // An unknown time is never within the window. Installed 9 hours ago, 32,400,000 is below the
    // limit; at exactly 10 hours it is over.
    return since != 0 && Clock::unixMilliseconds() - since < entryWindow;
}

void askWhetherCodeMayBeEntered()
{
    PHP::referral_getInvite([](const PHPRespond& respond) {
        // The question stays unchecked after an error, so the next check may ask again.
        if (respond.error)
            return;
        state().isEntryChecked = true;
        // Only a plain false allows entry; null, an object or anything else forbids it.
        state().mayEnterCode = respond.data == false;
        ReferralProgram::S_UPDATED.invoke(true, {});
    });
}

void onInstallTime(const QJsonValue& time, bool error)
{
    // Anything but a number leaves the time at 0, and the next check reads the store again.
    const bool isKnown = !error && time.isDouble();
    if (isKnown)
        state().firstInstallTime = qint64(time.toDouble());
    if (!isKnown || isWithinWindow())
        askWhetherCodeMayBeEntered();
}

// --- Sessions ---

// The prompt may be waiting for another screen's end.
void clean()
{
    // A plain static and not part of the session's state, so it has to be reset by hand. The
    // waiting prompt is called off below for the same reason: it would come up in the next user's
    // session.
    ReferralProgram::agreementAccepted = false;
    PayAPIManager::S_SWISS_API_CHECKED.remove(&onAccountChecked);
    ServiceScreenManager::S_CLOSE_DIALOG.remove(&onOtherScreenClosed);
    Delayed::cancel(&showPopup);
}
}

void ReferralProgram::init()
{
    Auth::S_NEED_AUTHORIZATION.add(&clean);
    Auth::S_FIRST_INSTALL.add(&promptEnterCode);
    NetworkManager::S_CONNECTION_CHANGED.add(&onConnectionChanged);
}

void ReferralProgram::disable() { isOffered = false; }

bool ReferralProgram::isAvaliable() { return isOffered; }

void ReferralProgram::setRefCodes(const QString& codes)
{
    // Blanks and hyphens go before the split: "AB-1, CD 2" becomes the codes AB1 and CD2.
    // getPromocodeDescription() compares exactly, so it finds a code in that form alone.
    static const QRegularExpression separators(QStringLiteral("[\\s-]"));
    specialCodes() = QString(codes).remove(separators).split(QLatin1Char(','));
}

const ReferralProgramData& ReferralProgram::myPromoData() { return state().data; }

void ReferralProgram::update()
{
    if (!isOffered)
        return;
    // Whoever asks during a running update gets a failure without text at once, and the running
    // one goes on to its own end.
    if (state().isUpdating) {
        S_UPDATED.invoke(false, {});
        return;
    }
    state().isUpdating = true;
    // Each update has its own single try at getting a code.
    state().hasNewCode = false;
    Store::load(Store::MY_REFERRAL_CODE, inThisSession([](const QJsonValue& code, bool error) {
        // What counts is that a code is stored; its value is not used here, as the programme data
        // brings the code along.
        if (error || code.isNull())
            askForCode();
        else
            loadData();
    }));
}

void ReferralProgram::acceptAgreement()
{
    agreementAccepted = true;
    Store::save(Store::REFERRAL_PROGRAM_AGREEMENT_ACCEPTED, true);
}

void ReferralProgram::promptEnterCode()
{
    if (!isOffered)
        return;
    // Goes to the store and not into the state; checkEnterCodeAvaliability() reads it from there.
    // A double holds milliseconds exactly.
    Store::save(Store::FIRST_INSTALL_TIME, double(Clock::unixMilliseconds()));
    PayAPIManager::S_SWISS_API_CHECKED.add(&onAccountChecked);
}

void ReferralProgram::enterCode()
{
    if (isOffered)
        ServiceScreenManager::showScreen(ServiceScreenManager::TYPE_SCREEN, Screens::EnterPromocodeScreen);
}

void ReferralProgram::checkEnterCodeAvaliability()
{
    if (!isOffered)
        return;
    // With no time known, the store is read first and onInstallTime() goes on from there. With a
    // time, the server is asked once, and later checks are answered from the state. Once the
    // window is over nothing is invoked.
    if (state().firstInstallTime == 0)
        Store::load(Store::FIRST_INSTALL_TIME, inThisSession(&onInstallTime));
    else if (isWithinWindow() && !state().isEntryChecked)
        askWhetherCodeMayBeEntered();
    else if (isWithinWindow())
        S_UPDATED.invoke(true, {});
}

bool ReferralProgram::canEnterCode()
{
    return isOffered && isWithinWindow() && state().isEntryChecked && state().mayEnterCode;
}

void ReferralProgram::sendCode(const QString& code)
{
    if (!isOffered)
        return;
    PHP::referral_enterCode(
        [](const PHPRespond& respond) {
            if (respond.error) {
                S_CODE_SEND_RESULT.invoke(
                    false, ErrorLocalizer::getText(respond.errorMsg, ErrorLocalizer::ENTER_PROMOCODE_TARGET));
                return;
            }
            // An accepted code rules out a second one, and marking the matter as checked saves
            // asking the server about it again.
            state().mayEnterCode = false;
            state().isEntryChecked = true;
            S_CODE_SEND_RESULT.invoke(true, {});
        },
        code, Auth::devID());
}

QString ReferralProgram::getPromocodeDescription(const QString& code)
{
    // The key's spelling must match that of the language texts: the special code AB1 is looked up
    // as REFERAL_AB1. An empty or ordinary code, and a special one without a text, get the general
    // invitation below.
    const QString special
        = code.isEmpty() || !specialCodes().contains(code) ? QString() : Lang::refCodesText().value("REFERAL_" + code);
    return special.isEmpty() ? Lang::enterInviteCode : special;
}
