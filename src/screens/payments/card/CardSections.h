#pragma once

#include "sys/payments/vo/PayCards.h"

#include <optional>

// The cards of the account by where the cards tab shows them, each section in the server's order.
class CardSections {
public:
    enum Section { Virtual, Plastic, Own, Deactivated };

    // Null before the first cards came, which is not the same as having none.
    const PayRecords* in(Section section) const;
    bool showActivate() const { return m_showActivate; } // there are cards to activate

    // A bare list tells nothing about orders: they stay.
    void takeCards(const PayCards& cards);
    void takeOwnCards(const PayCards& cards);

private:
    PayRecords m_orders {};
    bool m_showActivate = false;
    std::optional<PayRecords> m_lists[4] {};
};
