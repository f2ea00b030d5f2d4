/*
 * Buys a ban, an unban or a protection in three steps: the server takes the order, InvoiceManager
 * pays for it, and the transaction is registered with the server. The stage moves from New through
 * Paying to Registering and Ended, with Looking in between when the payment got no answer.
 * Handlers check it, because answers can come late and the signals are shared with other payments.
 * Results leave through end(), except an unknown outcome, which is told while the search may still
 * go on.
 */
#include "data/paidBan/serverTask/PaidBanServerTask.h"

#include "data/paidBan/PaidBanReasons.h"
#include "data/paidBan/dataParser/PaidBanParser.h"
#include "langs/Lang.h"
#include "sys/applicationError/ApplicationErrors.h"
#include "sys/errors/ErrorLocalizer.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/payments/SentPayments.h"
#include "sys/payments/advancedPayments/vo/PayTaskVO.h"
#include "sys/signals/follow.h"
#include "sys/usersManager/paidBan/PaidBanRegistrations.h"
#include "utils/Convert.h"
#include "utils/Json.h"
#include "vo/users/adds/UserBanRavloVO.h"

namespace {
// What sets the purchases apart, so that the steps below are written once. The order functions
// capture nothing, which lets them be plain pointers in a constant.
struct PurchaseKind {
    const char* popup; // which shows the payment
    const char* description;
    const char* orderType;
    const char* registered; // the status then; null: any reply will do
    void (*order)(const PHP::Reply& reply, const UserBanRavloVO& data);
};

constexpr PurchaseKind ban {"PaidBanUserPopup", "Purchase Ravlo Ban, ", "set_ban", "paid",
    [](const PHP::Reply& reply, const UserBanRavloVO& data) {
        // The reason travels as a JSON text with its id and label, a shape that PaidBanParser can
        // read back.
        const QJsonObject reason {
            {"id", data.reason}, {"text", Convert::orNull(PaidBanReasons::getReason(data.reason))}};
        PHP::requestPaidUserBan(reply, data.user_uid, data.days, Json::write(reason), data.incognito);
    }};
constexpr PurchaseKind buyout {"PaidUnbanUserPopup", "Purchase Ravlo ban buyout, ", "bun_buyout", "buyout",
    [](const PHP::Reply& reply, const UserBanRavloVO& data) {
        PHP::requestUnban(reply, data.user_uid, QStringLiteral("Bla bla"));
    }};
constexpr PurchaseKind protection {"CreateGiftPopup", "Purchase Ravlo Protection, ", "bun_protection", nullptr,
    [](const PHP::Reply& reply, const UserBanRavloVO& data) {
        PHP::requestBanProtection(reply, data.user_uid, data.days);
    }};

const PurchaseKind& kindOf(PaidBan::Purchase purchase)
{
    if (purchase == PaidBan::BUY_BAN)
        return ban;
    // Whatever is neither a ban nor an unban is treated as a protection.
    return purchase == PaidBan::BUY_UNBAN ? buyout : protection;
}

PaidBanRegistrations::Order orderOf(PaidBan::Purchase purchase, const UserBanRavloVO& order)
{
    // A ban goes by its own id, the other purchases by reqID. Payment and registration both take
    // the number from here, so they name the same order.
    return {purchase, purchase == PaidBan::BUY_BAN ? Convert::toInt(order.id) : order.reqID, order.canceled};
}

bool isOneClickLimit(const PayRespond& respond)
{
    return respond.errorCode == PayRespond::ERROR_ONE_CLICK_AMOUNT
        || respond.errorCode == PayRespond::ERROR_ONE_CLICK_DAILY;
}
}

void PaidBanServerTask::construct()
{
    m_transfer = make<PayWait>(bind<&PaidBanServerTask::onTransferWait>(this), "_gift");
    // Heard from the start, so that a stop before payment can end the task.
    InvoiceManager::S_STOP_PROCESS_INVOICE.add(bind<&PaidBanServerTask::onStop>(this));
}

void PaidBanServerTask::execute()
{
    // Without prices it would be paid with nothing.
    if (!PaidBan::getConfig())
        return fail(Lang::somethingWentWrong);
    kindOf(purchase).order(answerTo<&PaidBanServerTask::onOrder>(this), *data);
}

bool PaidBanServerTask::isOpen() const
{
    // Can be true after the task has ended in an error: m_transaction is kept, and its
    // registration may still be owed.
    return m_stage == Stage::Looking || PaidBanRegistrations::isOpen(m_transaction);
}

// Takes up a paid or lost payment again without paying twice. Call it while isOpen(): outside
// Looking it registers m_transaction, which must be known by then.
void PaidBanServerTask::goOn(const QString& newRequestId)
{
    requestId = newRequestId;
    // Also clears isUnknown, so onLost() may report an unknown outcome again.
    m_result = {};
    if (m_stage == Stage::Looking)
        m_lost->look();
    else
        registerPayment();
}

void PaidBanServerTask::onOrder(const PHPRespond& respond)
{
    // A stop may have ended the task while the order was on its way; paying now would charge for
    // nothing.
    if (m_stage != Stage::New)
        return;
    if (respond.error)
        return fail(ErrorLocalizer::getText(respond.errorMsg));
    m_order = respond.data.isObject() ? PaidBanParser::parse(respond.data) : nullptr;
    // A ban cannot be paid without its payHash; the others go on without one.
    if (m_order && (purchase != PaidBan::BUY_BAN || !m_order->payHash.isEmpty()))
        return pay();
    fail(Lang::serverError);
    ApplicationErrors::add("bad server data");
}

// --- Payment ---

void PaidBanServerTask::pay()
{
    const PurchaseKind& kind = kindOf(purchase);
    m_payment = make<PayTaskVO>(PayTaskVO::TASK_TYPE_PAY_MERCH);
    m_payment->handleInCustomScreenName = QLatin1String(kind.popup);
    // The price comes from the order as the server returned it, not from what was asked for.
    m_payment->amount = PaidBan::getBanCost(*m_order, purchase);
    m_payment->currency = PaidBan::getCurrency(purchase);
    m_payment->from_wallet = m_wallet;
    QJsonObject& request = m_payment->generateRequestObject();
    // Gives "Purchase Ravlo Ban, 1 day" or "Purchase Ravlo Ban, 3 days".
    request["description"] = QLatin1String(kind.description) + QString::number(m_order->days)
        + QLatin1String(m_order->days == 1 ? " day" : " days");
    const auto order = orderOf(purchase, *m_order);
    // A JSON text inside the request, not a nested object.
    request["order_details"] = Json::write(QJsonObject {
        {"payHash", Convert::orNull(m_order->payHash)}, {"id", order.id}, {"type", QLatin1String(kind.orderType)}});

    m_payment->sequel.ban = order.toJson();
    // Stage and listeners are set before anything is sent, or an answer given during the calls
    // below would be missed.
    m_stage = Stage::Paying;
    InvoiceManager::S_TRANSFER_RESPOND.add(bind<&PaidBanServerTask::onTransfer>(this));
    InvoiceManager::S_PAY_TASK_COMPLETED.add(bind<&PaidBanServerTask::onPaid>(this));
    InvoiceManager::processInvoice(m_payment);
    m_transfer->start(
        [this](const QString& callID) { return InvoiceManager::sendPaymentToPayServer(m_payment, callID); });
}

void PaidBanServerTask::onTransfer(const PayRespond& respond)
{
    if (m_stage != Stage::Paying || !m_transfer->isFor(respond.callID()))
        return;
    // A one-click limit ends a ban or an unban, but not a protection.
    const bool endsIt = purchase != PaidBan::BUY_PROTECTION && isOneClickLimit(respond);
    // After any other refusal the payment stays open in Paying; onTransferWait() ends it if the
    // wait is given up.
    if (respond.isRefusal() && !endsIt)
        return;
    if (respond.hasNoAnswer) {
        // The money may have gone, so this is no failure yet. Leaving Paying first keeps
        // onTransferWait() from ending the task when the invoice is stopped.
        m_stage = Stage::Looking;
        if (!m_isStopped)
            InvoiceManager::stopProcessInvoice(); // it would tell of a failure
        m_lost = make<LostPayment>(SentPayments::traceOf(respond.callID()), bind<&PaidBanServerTask::onLost>(this));
        return m_lost->look();
    }
    if (respond.error)
        return fail(Lang::textError + ' ' + respond.errorMsg);
    // The answer is a list: the transaction at 0, its status at 1.
    const QString status = respond.data[1].toString();
    if (status == QLatin1String("COMPLETED") || status == QLatin1String("PENDING")) {
        // Only noted here: registration waits for onPaid(), which ignores a payment without a
        // transaction.
        m_transaction = Convert::toText(respond.data[0]);
        return;
    }
    fail(Lang::somethingWentWrong);
    ApplicationErrors::add("bad server data");
}

// Given up: nobody gave the password, or it was never sent.
void PaidBanServerTask::onTransferWait()
{
    // A wait that still runs is no reason to stop. The stage check spares a payment that is
    // already being looked for or registered.
    if (m_stage == Stage::Paying && !m_transfer->isRunning())
        fail();
}

void PaidBanServerTask::onPaid(const std::shared_ptr<PayTaskVO>& payment)
{
    if (m_stage == Stage::Paying && payment == m_payment && !m_transaction.isEmpty())
        registerPayment();
}

void PaidBanServerTask::onLost(LostPayment::Outcome outcome)
{
    if (outcome == LostPayment::Outcome::Unknown) {
        // Told once, until goOn() clears the result.
        if (m_result.isUnknown)
            return;
        m_result = {.message = Lang::TEXT_SERVER_CANNT_RESPOND, .isUnknown = true};
        // Goes round end() on purpose: the stage stays Looking and the listeners stay, so a later
        // outcome can still finish the task. m_onEnd may therefore be called more than once.
        m_onEnd(shared(this));
        return;
    }
    if (outcome == LostPayment::Outcome::NotMade) {
        SentPayments::onNotMade(m_payment->callID);
        fail(Lang::textError + ' ' + Lang::TEXT_SERVER_CANNT_RESPOND);
    } else {
        // Here the transaction comes from the history, not from the transfer's answer; the way on
        // is the same.
        m_transaction = m_lost->transaction();
        SentPayments::onTransaction(m_payment->callID, m_transaction);
        registerPayment();
    }
}

void PaidBanServerTask::registerPayment()
{
    // Reached from onPaid(), onLost() and goOn(). end() reads this stage as proof that the money
    // was paid.
    m_stage = Stage::Registering;
    PaidBanRegistrations::send(
        m_transaction, orderOf(purchase, *m_order), answerTo<&PaidBanServerTask::onRegistered>(this));
}

void PaidBanServerTask::onRegistered(const PHPRespond& respond)
{
    if (m_stage != Stage::Registering)
        return;
    if (respond.error)
        return fail(ErrorLocalizer::getText(respond.errorMsg));
    // A ban must come back as "paid" and an unban as "buyout"; for a protection a reply without an
    // error is enough.
    const char* const expected = kindOf(purchase).registered;
    const QString status = respond.data["status"].toString();
    if (expected && status != QLatin1String(expected))
        return fail(status.isEmpty() ? Lang::serverError : Lang::somethingWentWrong);
    // Marked only after the checks above, so a failed registration is not taken for a finished
    // one.
    PaidBanRegistrations::onRegistered(m_transaction);
    const QJsonValue info = respond.data["info"];
    const auto ban = info.isObject() ? PaidBanParser::parse(info) : nullptr;
    // Prefers the ban as the server now describes it, and falls back on the order when the reply
    // has no usable one.
    end({.success = true, .bought = ban ? ban : m_order});
}

// --- Its end ---

void PaidBanServerTask::onStop()
{
    m_isStopped = true;
    // Once payment has begun a stop does not end the task: the money may be on its way and must
    // still be registered.
    if (m_stage == Stage::New)
        fail();
}

void PaidBanServerTask::end(const Result& result)
{
    m_result = result;
    // Must come before dispose(), which sets the stage to Ended. A failure while registering thus
    // still counts as paid.
    m_result.isPaid = m_stage == Stage::Registering;
    dispose();
    // Before anybody hears of the end: it unlocks the popup. One that has closed may have made room for another
    // payment.
    if (!m_isStopped)
        InvoiceManager::stopProcessInvoice();
    m_onEnd(shared(this));
}

void PaidBanServerTask::dispose()
{
    // Answers to requests already sent find this stage and are ignored, as they cannot be
    // unsubscribed like the signals below.
    m_stage = Stage::Ended;
    if (m_lost)
        m_lost->dispose();
    follow(InvoiceManager::S_STOP_PROCESS_INVOICE, bind<&PaidBanServerTask::onStop>(this), false);
    follow(InvoiceManager::S_TRANSFER_RESPOND, bind<&PaidBanServerTask::onTransfer>(this), false);
    follow(InvoiceManager::S_PAY_TASK_COMPLETED, bind<&PaidBanServerTask::onPaid>(this), false);
}
