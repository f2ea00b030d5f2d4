#pragma once

#include "platform/Callback.h"
#include "sys/payments/vo/SentPayment.h"

#include <limits>

class ChatMessageVO;
struct LightBoxItemVO;

// One payment to make outside the payments screens.
class PayTaskVO : public Object {
public:
    static constexpr const char* TASK_TYPE_PAY_INVOICE_BY_PHONE = "taskTypePayInvoiceByPhone";
    static constexpr const char* TASK_TYPE_PAY_INVOICE_BY_UID = "taskTypePayInvoiceByUID";
    static constexpr const char* TASK_TYPE_PAY_GIFT_BY_UID = "taskTypePayGiftByUID";
    static constexpr const char* TASK_TYPE_PAY_PUZZLE_BY_UID = "taskTypePayPuzzleByUID";
    static constexpr const char* TASK_TYPE_PAY_MERCH = "taskTypePayMerch"; // the app's maker is paid

    explicit PayTaskVO(const QString& taskType)
        : taskType(taskType)
    {
    }

    const QString taskType;
    QString customDialogTitle {}; // "" = the usual one
    QString from_uid {};
    QString from_wallet {};
    QString to_uid {};
    QString to_phone {}; // with "+"; for who has no uid
    double amount = std::numeric_limits<double>::quiet_NaN();
    QString currency {};
    QString messageText {};
    std::shared_ptr<ChatMessageVO> messageVO {}; // the invoice or puzzle that is paid
    QString destinationUserName {};
    QString commissionText {};
    QString subject {}; // what it pays for, for SentPayments
    SentPayment::Sequel sequel {}; // once it is paid
    QString callID {}; // of the request that pays it
    // Whether it is still to be paid, after a long wait for the password; with "no" the user has been told why. Null:
    // its message tells.
    std::function<void(const Answer<bool>& isWanted)> lastLook {};
    QString handleInCustomScreenName {}; // who shows the task; "" = the panel of the chat

    // The callers' own
    QString from_phone {};
    QString giftID = "";
    std::shared_ptr<LightBoxItemVO> lightboxVO {};

    // What is sent. Keys that a caller adds to it stay, the task's own are written anew at each call.
    QJsonObject& generateRequestObject();
    QString toString() const; // for the log

private:
    QJsonObject m_request {};
};
