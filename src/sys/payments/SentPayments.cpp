#include "sys/payments/SentPayments.h"

#include "langs/Lang.h"
#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/LostPayment.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayAuthManager.h"
#include "sys/payments/PayConfig.h"
#include "sys/payments/PayManager.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/store/KeptRecords.h"
#include "sys/toastMessage/ToastMessage.h"
#include "utils/Convert.h"

#include <QJsonArray>
#include <QSet>

namespace {
constexpr const char* searchDependency = "dependencyLostPayment";
constexpr double mostDelay = 24 * 60 * 60 * 1000.0; // of an answer, also where a clock was wrong
constexpr double clockTolerance = 5; // seconds
constexpr double sequelTime = 1; // seconds in which whoever paid stores what follows

class PaymentSearch;

struct SentState {
    bool isResumed = false;
    QHash<QString, SentPayments::Announcement> announced {}; // by call id, until the last answer
    QHash<QString, SentPayment::Trace> ordered {}; // likewise; they may wait for login or password
    QSet<QString> ofThisRun {};
    QHash<QString, std::shared_ptr<PaymentSearch>> searches {};
    QStringList done {};
};

constinit OfSession<SentState> sent;

// By call id, as the next one.
KeptRecords& payments()
{
    static auto* records = new KeptRecords("sentPayments", KeptRecords::End::WhenSettled);
    return *records;
}

KeptRecords& notMade()
{
    static auto* records = new KeptRecords("notMadePayments", KeptRecords::End::WhenSettled);
    return *records;
}

// By transaction, or by call id where the bank has named none
KeptRecords& answered()
{
    static auto* records = new KeptRecords("answeredPayments", KeptRecords::End::WhenSettled);
    return *records;
}

SentPayment stored(const QString& callID) { return SentPayment::read(payments().value(callID)); }

QString describe(const SentPayment& payment)
{
    const SentPayment::Trace& trace = payment.trace;
    return trace.hasSum() ? Convert::numberText(trace.amount) + ' ' + trace.currency
                          : Lang::TEXT_PREPAID_CARD_ORDER.text();
}

void forgetDone()
{
    for (const QString& callID : std::exchange(sent().done, {}))
        SentPayments::forget(callID);
}

void forgetSoon(const QString& callID)
{
    sent().done += callID;
    Delayed::cancel(&forgetDone);
    Delayed::seconds(sequelTime, &forgetDone);
}

void goOn(const QString& callID, const SentPayment& payment)
{
    const SentPayment::Sequel& sequel = payment.sequel;
    if (!sequel.question.isEmpty())
        QuestionsManager::onTipsPaid(sequel.question);
    if (const auto& message = sequel.message)
        ChatManager::updateInvoce(
            message->text, {.messageId = message->id, .chatUID = message->chatUID, .untilItLeft = true});
    SentPayments::S_FOUND.invoke(callID, payment);
    if (!sequel.isKept)
        forgetSoon(callID);
}

// Others know its transaction only once the payment itself does: after a sudden end in between, the user would hear
// that he has not paid.
void keep(const QString& callID, const SentPayment& payment)
{
    payments().set(callID, payment.write(),
        inThisSession([transaction = payment.transaction] { SentPayments::note(transaction); }));
}

void onFound(const QString& callID, const SentPayment& found)
{
    keep(callID, found);
    alertWhenFree({.title = Lang::moneyTransferedTitle, .text = describe(found)});
    if (!InvoiceManager::onFound(callID))
        goOn(callID, found);
    else if (!found.sequel.isKept)
        forgetSoon(callID);
}

// --- Looking for one ---

class PaymentSearch : public Object {
public:
    explicit PaymentSearch(QString callID)
        : m_callID(std::move(callID))
    {
    }

    void look()
    {
        if (!m_lost->isLooking())
            m_lost->look();
    }

    // Nobody would understand why the password is wanted without having been told.
    void tellPending()
    {
        alertWhenFree({.title = Lang::pendingPayment,
            .text = (describe(stored(m_callID)) + '\n' + whatItNeeds()).trimmed(),
            .callback = inThisSession(answerTo<&PaymentSearch::onTold>(this))});
    }

protected:
    void construct() override
    {
        m_lost = make<LostPayment>(stored(m_callID).trace, bind<&PaymentSearch::onOutcome>(this));
    }

private:
    QString dependency() const { return searchDependency + m_callID; }
    bool isHere() const { return stored(m_callID).trace.server == PayConfig::PAY_API_URL(); }

    // Of the user. At the other bank it goes on once he is there.
    QString whatItNeeds() const
    {
        if (isHere())
            return m_lost->isLooking() ? QString() : Lang::pleaseEnterPassword.text();
        const bool isSwiss = PayAPIManager::nameOf(stored(m_callID).trace.server) == PayAPIManager::SWISS_API_NAME;
        return isSwiss ? Lang::loginToSwissButton : Lang::loginToEuropeButton;
    }

    // It has been found meanwhile, or is looked for without the password.
    void onTold()
    {
        if (!sent().searches.contains(m_callID) || m_lost->isLooking())
            return;
        m_mayAsk = isHere();
        if (m_mayAsk)
            PayAuthManager::activate(dependency());
        m_lost->look();
    }

    void onOutcome(LostPayment::Outcome outcome)
    {
        const bool mightAsk = std::exchange(m_mayAsk, false);
        PayAuthManager::deactivate(dependency());
        if (outcome == LostPayment::Outcome::Unknown) {
            const bool isTold = m_lost->isLooking() && sent().ofThisRun.contains(m_callID);
            if (!mightAsk && !isTold) // else he does not give it now
                tellPending();
            return;
        }
        sent().searches.remove(m_callID);
        SentPayment payment = stored(m_callID);
        payment.transaction = m_lost->transaction();
        if (outcome == LostPayment::Outcome::Made)
            return onFound(m_callID, payment);
        alertWhenFree({.title = Lang::textError, .text = describe(payment)});
        SentPayments::onNotMade(m_callID);
    }

    const QString m_callID;
    bool m_mayAsk = false;
    std::shared_ptr<LostPayment> m_lost {};
};

std::shared_ptr<PaymentSearch> searchFor(const QString& callID)
{
    const auto search = make<PaymentSearch>(callID);
    sent().searches[callID] = search;
    return search;
}

// The call id of the first one that fits.
template <class Condition> QString findStored(Condition fits)
{
    const QJsonObject all = payments().all();
    for (auto each = all.begin(); each != all.end(); ++each)
        if (fits(each.key(), SentPayment::read(each.value().toObject())))
            return each.key();
    return {};
}

// Nobody knows yet which operation of the history is its own.
bool isOneOnItsWayLike(const SentPayment::Trace& trace)
{
    return !findStored([&](const QString&, const SentPayment& payment) {
        const SentPayment::Trace& other = payment.trace;
        return payment.transaction.isEmpty() && other.from == trace.from && other.currency == trace.currency
            && other.amount == trace.amount;
    }).isEmpty();
}

// When the first of those left that are not over: perhaps days ago. No later one may be taken for it.
double firstLeft()
{
    double first = std::numeric_limits<double>::infinity();
    const QJsonObject all = payments().all();
    for (const QJsonValue& payment : all)
        first = std::min(first, SentPayment::read(payment.toObject()).trace.time * 1000);
    return first;
}

void keepAnswered(const QString& key, QJsonObject record = {})
{
    const double now = double(Clock::unixMilliseconds());
    const double needed = std::min(now, firstLeft()) - mostDelay;
    const QJsonObject old = answered().all();
    for (auto each = old.begin(); each != old.end(); ++each)
        if (each.value().toObject()["time"].toDouble() < needed)
            answered().remove(each.key());
    record["time"] = now;
    answered().set(key, record);
}

// Between the payment and its answer, which has not said which operation it is.
bool madeMeanwhile(const QJsonObject& answer, const QJsonValue& operation)
{
    const SentPayment::Trace trace = SentPayment::read(answer).trace;
    const double time = Convert::toNumber(operation["CREATED_TS"]);
    return trace.fits(operation) && time >= trace.time - clockTolerance
        && time <= answer["until"].toDouble() + clockTolerance;
}

void tellPending(const QString& callID)
{
    const auto search = sent().searches.value(callID);
    if (!search)
        return ToastMessage::display(Lang::pendingPayment);
    // The user may have gone on to the other server, and the search waits for its own. But while he sees an account, in
    // the payments or in a popup, the next payment must go to its bank.
    if (!PayManager::isInsidePaymentsScreenNow() && !InvoiceManager::isProcessingInvoice())
        PayAPIManager::selectAPIOf(stored(callID).trace.server);
    search->tellPending();
}

// --- Of the last run ---

void resume()
{
    if (!PayManager::isInitialized())
        PayManager::init();
    const QJsonObject left = payments().all();
    for (auto each = left.begin(); each != left.end(); ++each) {
        const SentPayment payment = SentPayment::read(each.value().toObject());
        if (sent().ofThisRun.contains(each.key())) // whoever paid was quicker than the check of the servers
            continue;
        if (!payment.transaction.isEmpty()) {
            SentPayments::note(payment.transaction);
            goOn(each.key(), payment);
        } else {
            searchFor(each.key())->look();
        }
    }
}

void onServersChecked()
{
    if (!std::exchange(sent().isResumed, true))
        answered().whenLoaded([] { payments().whenLoaded(&resume); });
}
}

void SentPayments::init()
{
    Auth::S_AUTHORIZED.add(+[] {
        payments().whenLoaded({});
        answered().whenLoaded({});
        notMade().whenLoaded({});
    });
    PayAPIManager::S_MAIN_API_CHECKED.add(&onServersChecked);
    PayManager::S_ANSWERED.add(&SentPayments::withdraw);
    PayManager::S_GIVEN_UP.add(&SentPayments::withdraw);
}

void SentPayments::announce(const QString& callID, const Announcement& payment) { sent().announced[callID] = payment; }

void SentPayments::withdraw(const QString& callID)
{
    sent().announced.remove(callID);
    sent().ordered.remove(callID);
}

void SentPayments::forget(const QString& callID) { payments().remove(callID); }

bool SentPayments::isUnderWay(const QString& subject)
{
    if (subject.isEmpty())
        return false;
    const auto isAbout = [&](const Announcement& each) { return each.subject == subject; };
    return !payments().isLoaded() || std::ranges::any_of(sent().announced, isAbout)
        || !findStored([&](const QString& callID, const SentPayment& payment) {
               // What is done, whoever paid has stored already.
               return payment.subject == subject && !sent().done.contains(callID);
           }).isEmpty();
}

bool SentPayments::hasLeft(const QString& callID) { return payments().contains(callID); }

void SentPayments::tellUnderWay(const QString& subject)
{
    tellPending(findStored([&](const QString&, const SentPayment& payment) { return payment.subject == subject; }));
}

void SentPayments::note(const QString& transaction) { keepAnswered(transaction); }

bool SentPayments::isKnown(const QJsonValue& operation)
{
    const QString transaction = Convert::toText(operation["UID"]);
    const QJsonObject kept = payments().all();
    const QJsonObject known = answered().all();
    return known.contains(transaction) || std::any_of(kept.begin(), kept.end(), [&](const QJsonValue& each) {
        return each["transaction"] == transaction;
    }) || std::any_of(known.begin(), known.end(), [&](const QJsonValue& each) {
        return each["until"].isDouble() && madeMeanwhile(each.toObject(), operation);
    });
}

bool SentPayments::concerns(const PayRequest& request)
{
    const bool movesMoney = request.data.contains("from") || request.data.contains("card_uid");
    const bool isOrder = request.url.endsWith("/account/cards");
    return request.method == "PUT" && (request.url.contains("/money/") || isOrder) && movesMoney;
}

bool SentPayments::holdBack(const PayRequest& request)
{
    if (!concerns(request))
        return false;
    const SentPayment::Trace trace = LostPayment::traceOf(request);
    if (sent().announced.value(request.callID).subject.isEmpty()) {
        const QString lost = findStored([&](const QString&, const SentPayment& payment) {
            return payment.transaction.isEmpty() && payment.trace.isLike(trace);
        });
        const auto isLike = [&](const SentPayment::Trace& other) { return other.isLike(trace); };
        if (!lost.isEmpty() || std::ranges::any_of(sent().ordered, isLike)) {
            tellPending(lost);
            return true;
        }
    }
    if (!request.callID.isEmpty()) // else nobody hears of its end
        sent().ordered[request.callID] = trace;
    return false;
}

void SentPayments::store(const PayRequest& request, const Answer<bool>& then)
{
    const Announcement announced = sent().announced.value(request.callID);
    sent().ofThisRun.insert(request.callID);
    payments().set(
        request.callID, SentPayment {LostPayment::traceOf(request), announced.subject, announced.sequel}.write(), then);
}

void SentPayments::onAnswer(const PayRespond& respond)
{
    const QString& callID = respond.callID();
    const auto announced = sent().announced.constFind(callID);
    const bool isOfScreen = announced == sent().announced.constEnd();
    if (respond.hasNoAnswer && !isOfScreen && announced->isLookedForByBuyer)
        return;
    // Who pays on a payments screen sees the history, but a slow bank may make the payment later.
    if (respond.hasNoAnswer)
        return searchFor(callID)->look();
    const QString transaction = respond.error ? QString() : Convert::toText(respond.data[0]);
    if (!transaction.isEmpty() && !isOfScreen)
        return onTransaction(callID, transaction);
    if (!transaction.isEmpty())
        note(transaction);
    else if (!respond.error)
        keepAnswered(callID, {{"trace", payments().value(callID)["trace"]}, {"until", LostPayment::bankTime()}});
    forget(callID);
}

// The bank may have made it all the same.
void SentPayments::onHistory(const PayRespond& respond)
{
    const QJsonArray operations = Convert::toList(respond.data["data"]);
    const QJsonObject all = notMade().all();
    for (auto each = all.begin(); each != all.end(); ++each) {
        SentPayment payment = SentPayment::read(each.value().toObject());
        const SentPayment::Trace& trace = payment.trace;
        const bool isOld = (LostPayment::bankTime() - trace.time) * 1000 > mostDelay;
        if (!isOld && respond.savedRequestData.url.startsWith(trace.server) && !isOneOnItsWayLike(trace))
            payment.transaction = LostPayment::findIn(operations, trace);
        if (!payment.transaction.isEmpty())
            onFound(each.key(), payment);
        if (isOld || !payment.transaction.isEmpty())
            notMade().remove(each.key());
    }
    // Their user did not give his password then.
    const auto searches = sent().searches;
    for (const auto& search : searches)
        search->look();
}

SentPayment::Trace SentPayments::traceOf(const QString& callID) { return stored(callID).trace; }

void SentPayments::onTransaction(const QString& callID, const QString& transaction)
{
    SentPayment payment = stored(callID);
    payment.transaction = transaction;
    keep(callID, payment);
    if (!payment.sequel.isKept)
        forgetSoon(callID);
}

void SentPayments::onNotMade(const QString& callID)
{
    notMade().set(callID, payments().value(callID));
    forget(callID);
}
