#pragma once

#include "sys/payments/LostPayment.h"
#include "sys/php/PHPRespond.h"
#include "sys/usersManager/paidBan/PaidBan.h"

class PayRespond;
class PayTaskVO;

// One purchase: the server takes the order, the payments core pays for it, and the server is told of the payment. A
// stop of the payments core ends it only while no money is on its way: what is paid for is registered, whoever still
// looks. Also when no answer came to the payment: then the account's history is asked.
class PaidBanServerTask : public Object {
public:
    using OnEnd = Callback<std::shared_ptr<PaidBanServerTask>>;
    PaidBanServerTask(PaidBan::Purchase purchase, QString requestId, std::shared_ptr<UserBanRavloVO> data,
        QString wallet, OnEnd onEnd)
        : purchase(purchase)
        , requestId(std::move(requestId))
        , data(std::move(data))
        , m_wallet(std::move(wallet))
        , m_onEnd(std::move(onEnd))
    {
    }

    void execute();
    // After an end that left this open, whoever buys the same again gets what he may have paid for.
    bool isOpen() const;
    void goOn(const QString& requestId);
    void dispose(); // ends it without a word

    const PaidBan::Purchase purchase;
    QString requestId;
    const std::shared_ptr<UserBanRavloVO> data; // what is asked for

    struct Result {
        bool success = false;
        QString message {}; // why not; may be empty
        std::shared_ptr<UserBanRavloVO> bought {}; // the ban, or what was ordered
        bool isPaid = false;
        bool isUnknown = false; // whether it is paid: the task goes on, and ends a second time
    };
    const Result& result() const { return m_result; }

protected:
    void construct() override;

private:
    enum class Stage { New, Paying, Looking, Registering, Ended };

    void onOrder(const PHPRespond& respond);
    void pay();
    void onTransfer(const PayRespond& respond);
    void onTransferWait();
    void onPaid(const std::shared_ptr<PayTaskVO>& payment);
    void onLost(LostPayment::Outcome outcome);
    void registerPayment();
    void onRegistered(const PHPRespond& respond);
    void onStop();
    void fail(const QString& message = {}) { end({.message = message}); }
    void end(const Result& result);

    QString m_wallet;
    OnEnd m_onEnd;
    Stage m_stage = Stage::New;
    bool m_isStopped = false;
    std::shared_ptr<UserBanRavloVO> m_order {};
    std::shared_ptr<PayTaskVO> m_payment {};
    std::shared_ptr<PayWait> m_transfer {};
    std::shared_ptr<LostPayment> m_lost {};
    QString m_transaction {};
    Result m_result {};
};
