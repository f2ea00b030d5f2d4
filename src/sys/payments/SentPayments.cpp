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
#include "sys/payments/PayManager.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/store/KeptRecords.h"
#include "sys/toastMessage/ToastMessage.h"
#include "utils/Convert.h"

#include <QSet>

namespace {
constexpr const char* searchDependency = "dependencyLostPayment";
constexpr double mostDelay = 24 * 60 * 60 * 1000.0; // of an answer, also where a clock was wrong
constexpr double sequelTime = 1; // seconds in which whoever paid stores what follows

class PaymentSearch;

struct Announced {
    QString subject {};
    QJsonObject sequel {};
};

struct SentState {
    bool isResumed = false;
    QHash<QString, Announced> announced {}; // by call id, until the last answer
    QSet<QString> ofThisRun {};
    QHash<QString, std::shared_ptr<PaymentSearch>> searches {};
    QStringList done {};
};

constinit OfSession<SentState> sent;

// By call id: {trace, subject, sequel, transaction}
KeptRecords& payments()
{
    static auto* records = new KeptRecords("sentPayments", KeptRecords::End::WhenSettled);
    return *records;
}

// By transaction
KeptRecords& answered()
{
    static auto* records = new KeptRecords("answeredPayments", KeptRecords::End::WhenSettled);
    return *records;
}

QString describe(const QJsonObject& payment)
{
    const QJsonValue trace = payment["trace"];
    return Convert::numberText(trace["amount"].toDouble()) + ' ' + trace["currency"].toString();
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

void goOn(const QString& callID, const QJsonObject& payment)
{
    const QJsonObject sequel = payment["sequel"].toObject();
    if (const QString question = sequel["question"].toString(); !question.isEmpty())
        QuestionsManager::onTipsPaid(question);
    if (const QJsonValue message = sequel["message"]; message.isObject())
        ChatManager::updateInvoce(message["text"].toString(),
            {.messageId = message["id"].toDouble(), .chatUID = message["chatUID"].toString(), .untilItLeft = true});
    SentPayments::S_FOUND.invoke(callID, sequel, payment["transaction"].toString());
    if (sequel["isKept"] != true)
        forgetSoon(callID);
}

// Others know its transaction only once the payment itself does: after a sudden end in between, the user would hear
// that he has not paid.
void keep(const QString& callID, const QJsonObject& payment)
{
    payments().set(callID, payment,
        inThisSession([transaction = payment["transaction"].toString()] { SentPayments::note(transaction); }));
}

// --- Looking for one ---

class PaymentSearch : public Object {
public:
    explicit PaymentSearch(QString callID)
        : m_callID(std::move(callID))
    {
    }

    void look() { m_lost->look(); }

    // Nobody would understand why the password is wanted without having been told.
    void tellPending()
    {
        const QString next = m_lost->isLooking() ? QString() : '\n' + Lang::pleaseEnterPassword;
        alertWhenFree({.title = Lang::pendingPayment,
            .text = describe(payment()) + next,
            .callback = inThisSession(answerTo<&PaymentSearch::onTold>(this))});
    }

protected:
    void construct() override
    {
        m_lost = make<LostPayment>(payment()["trace"].toObject(), bind<&PaymentSearch::onOutcome>(this));
    }

private:
    QJsonObject payment() const { return payments().value(m_callID); }
    QString dependency() const { return searchDependency + m_callID; }

    // It has been found meanwhile, or is looked for without the password.
    void onTold()
    {
        if (!sent().searches.contains(m_callID) || m_lost->isLooking())
            return;
        m_mayAsk = true;
        PayAuthManager::activate(dependency());
        m_lost->look();
    }

    void onOutcome(LostPayment::Outcome outcome)
    {
        const bool mightAsk = std::exchange(m_mayAsk, false);
        PayAuthManager::deactivate(dependency());
        if (outcome == LostPayment::Outcome::Unknown) {
            if (!mightAsk) // else he does not give it now
                tellPending();
            return;
        }
        QJsonObject found = payment();
        sent().searches.remove(m_callID);
        if (outcome == LostPayment::Outcome::NotMade) {
            alertWhenFree({.title = Lang::information, .text = describe(found) + '\n' + Lang::youCancelledPayment});
            return SentPayments::forget(m_callID);
        }
        found["transaction"] = m_lost->transaction();
        keep(m_callID, found);
        alertWhenFree({.title = Lang::moneyTransferedTitle, .text = describe(found)});
        if (!InvoiceManager::onFound(m_callID))
            goOn(m_callID, found);
        else if (found["sequel"].toObject()["isKept"] != true)
            forgetSoon(m_callID);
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

// It got no answer, or the last run did not live to see it.
bool isLookedFor(const QString& callID, const QJsonObject& payment)
{
    return !payment.contains("transaction") && (sent().searches.contains(callID) || !sent().ofThisRun.contains(callID));
}

// The call id of the first one that fits.
template <class Condition> QString findStored(Condition fits)
{
    const QJsonObject all = payments().all();
    for (auto each = all.begin(); each != all.end(); ++each)
        if (fits(each.key(), each.value().toObject()))
            return each.key();
    return {};
}

QString missingLike(const QJsonObject& request)
{
    return findStored([&](const QString& callID, const QJsonObject& payment) {
        const QJsonValue trace = payment["trace"];
        return isLookedFor(callID, payment) && trace["to"] == request["to"] && trace["currency"] == request["currency"]
            && trace["amount"].toDouble() == Convert::toNumber(request["amount"]);
    });
}

// When the first of those left that are not over: perhaps days ago. No later one may be taken for it.
double firstLeft()
{
    double first = std::numeric_limits<double>::infinity();
    const QJsonObject all = payments().all();
    for (const QJsonValue& payment : all)
        first = std::min(first, payment["trace"]["time"].toDouble() * 1000);
    return first;
}

void tellPending(const QString& callID)
{
    if (const auto search = sent().searches.value(callID))
        search->tellPending();
    else
        ToastMessage::display(Lang::pendingPayment);
}

// --- Of the last run ---

void resume()
{
    if (!PayManager::isInitialized())
        PayManager::init();
    const QJsonObject left = payments().all();
    for (auto each = left.begin(); each != left.end(); ++each) {
        const QJsonObject payment = each.value().toObject();
        if (sent().ofThisRun.contains(each.key())) // whoever paid was quicker than the check of the servers
            continue;
        if (payment.contains("transaction")) {
            SentPayments::note(payment["transaction"].toString());
            goOn(each.key(), payment);
        } else if (payment["trace"]["from"].toString().isEmpty()) {
            // From a card: no wallet's balance tells.
            alertWhenFree({.title = Lang::pendingPayment, .text = describe(payment)});
            SentPayments::forget(each.key());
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
    });
    PayAPIManager::S_MAIN_API_CHECKED.add(&onServersChecked);
}

void SentPayments::announce(const QString& callID, const QString& subject, const QJsonObject& sequel)
{
    PayManager::S_ANSWERED.add(&SentPayments::withdraw);
    PayManager::S_GIVEN_UP.add(&SentPayments::withdraw);
    sent().announced[callID] = {subject, sequel};
}

void SentPayments::withdraw(const QString& callID) { sent().announced.remove(callID); }

void SentPayments::forget(const QString& callID) { payments().remove(callID); }

bool SentPayments::isUnderWay(const QString& subject)
{
    if (subject.isEmpty())
        return false;
    const auto isAbout = [&](const Announced& each) { return each.subject == subject; };
    return !payments().isLoaded() || std::ranges::any_of(sent().announced, isAbout)
        || !findStored([&](const QString& callID, const QJsonObject& payment) {
               // What is done, whoever paid has stored already.
               return payment["subject"] == subject && !sent().done.contains(callID);
           }).isEmpty();
}

bool SentPayments::isMissing(const QJsonObject& request) { return !missingLike(request).isEmpty(); }

void SentPayments::tellUnderWay(const QString& subject)
{
    tellPending(findStored([&](const QString&, const QJsonObject& payment) { return payment["subject"] == subject; }));
}

void SentPayments::tellMissing(const QJsonObject& request) { tellPending(missingLike(request)); }

void SentPayments::note(const QString& transaction)
{
    const double now = double(Clock::unixMilliseconds());
    const double needed = std::min(now, firstLeft()) - mostDelay;
    const QJsonObject old = answered().all();
    for (auto each = old.begin(); each != old.end(); ++each)
        if (each.value().toObject()["time"].toDouble() < needed)
            answered().remove(each.key());
    answered().set(transaction, {{"time", now}});
}

bool SentPayments::isKnown(const QString& transaction)
{
    const QJsonObject kept = payments().all();
    return answered().contains(transaction) || std::any_of(kept.begin(), kept.end(), [&](const QJsonValue& each) {
        return each["transaction"] == transaction;
    });
}

bool SentPayments::concerns(const PayRequest& request)
{
    const bool movesMoney = request.data.contains("from") || request.data.contains("card_uid");
    return request.method == "PUT" && request.url.contains("/money/") && movesMoney;
}

void SentPayments::store(const PayRequest& request, const Answer<>& then)
{
    const Announced announced = sent().announced.value(request.callID);
    sent().ofThisRun.insert(request.callID);
    payments().set(request.callID,
        {{"trace", LostPayment::traceOf(request.data)}, {"subject", announced.subject}, {"sequel", announced.sequel}},
        then);
}

void SentPayments::onAnswer(const PayRespond& respond)
{
    const QString& callID = respond.callID();
    const QJsonObject sequel = payments().value(callID)["sequel"].toObject();
    if (respond.hasNoAnswer && !sequel.isEmpty()) {
        if (sequel["isLookedFor"] != true) // whoever paid does so himself
            searchFor(callID)->look();
        return;
    }
    const QString transaction = respond.error ? QString() : Convert::toText(respond.data[0]);
    if (transaction.isEmpty() || sequel.isEmpty()) {
        if (!transaction.isEmpty())
            note(transaction);
        return forget(callID);
    }
    onTransaction(callID, transaction);
}

void SentPayments::onTransaction(const QString& callID, const QString& transaction)
{
    QJsonObject payment = payments().value(callID);
    payment["transaction"] = transaction;
    keep(callID, payment);
    if (payment["sequel"].toObject()["isKept"] != true)
        forgetSoon(callID);
}
