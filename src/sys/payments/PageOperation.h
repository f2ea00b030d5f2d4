#pragma once

#include "platform/Callback.h"
#include "sys/auth/SessionEnd.h"
#include "sys/payments/vo/SentPayment.h"

// Money that moves once the user agrees on a page of the bank, from now on. The page ends alike when he refuses; the
// history knows.
class PageOperation {
public:
    explicit PageOperation(SentPayment::Trace wanted);

    // Its status. "" when it was not made, or nobody answers: the user is not asked for his password. The account is
    // read anew.
    void find(const Answer<QString>& answer) const;
    // The same for who has left the page while the bank may still be at it: it is looked for a few times.
    void await(const Answer<QString>& answer, int looks = 3) const;

private:
    SentPayment::Trace m_wanted;
    int m_session = SessionEnd::count();
};
