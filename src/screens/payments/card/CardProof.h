#pragma once

#include "platform/Callback.h"

#include <QString>

class PayRecord;

// Proves that a bank card is the user's own: a small charge was made to it, and he knows its amount or its code. The
// answer is what he typed and "amount" or "code"; there is none when he gives up.
class CardProof {
public:
    using Given = Answer<QString, QString>;

    // Tells how it goes, then asks.
    static void explain(const std::shared_ptr<PayRecord>& card, const Given& given);
    static void ask(const std::shared_ptr<PayRecord>& card, const Given& given);
};
