#pragma once

#include "data/ChatMessageInvoiceData.h"
#include "vo/chat/PuzzleMessageVO.h"

#include <limits>

class ChatMessageVO;

// A message that is paid for, as it stood at the tap. The message itself may end while the money is on its way.
struct PaidMessage {
    static PaidMessage of(const ChatMessageVO& message);

    double id = std::numeric_limits<double>::quiet_NaN();
    QString chatUID {};
    std::shared_ptr<ChatMessageInvoiceData> invoice {};
    std::shared_ptr<PuzzleMessageVO> puzzle {};

    // Somebody has paid, refused or taken it back since: in a group another, or the user on his second phone. One that
    // is not loaded has not changed.
    bool hasChanged() const;

private:
    int status() const { return invoice ? invoice->status : puzzle && puzzle->isPaid; }
};
