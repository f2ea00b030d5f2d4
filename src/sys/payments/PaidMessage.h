#pragma once

#include "data/ChatMessageInvoiceData.h"
#include "platform/Callback.h"
#include "type/InvoiceStatus.h"
#include "vo/chat/PuzzleMessageVO.h"

#include <limits>
#include <optional>

class ChatMessageVO;

// A message that is paid for, as it stood at the tap. The message itself may end while the money is on its way.
struct PaidMessage {
    static PaidMessage of(const ChatMessageVO& message);

    double id = std::numeric_limits<double>::quiet_NaN();
    QString chatUID {};
    std::shared_ptr<ChatMessageInvoiceData> invoice {};
    std::shared_ptr<PuzzleMessageVO> puzzle {};

    bool isPaid() const { return invoice ? invoice->status == InvoiceStatus::ACCEPTED : puzzle && puzzle->isPaid; }
    // Somebody has paid, refused or taken it back since: in a group another, or the user on his second phone. One that
    // is not loaded has not changed.
    bool hasChanged() const;
    // The same, as the server says; null without its answer.
    void askWhetherChanged(const Answer<std::optional<bool>>& reply) const;

private:
    bool differsFrom(const PaidMessage& now) const { return (now.invoice || now.puzzle) && now.status() != status(); }
    int status() const { return invoice ? invoice->status : puzzle && puzzle->isPaid; }
};
