/*
 * Lets a released view still read from a record.
 */
#include "vo/users/UserView.h"

const UserVO& UserView::record() const
{
    // Never freed, so references into it stay valid.
    static const auto& nobody = *new std::shared_ptr<UserVO>(make<UserVO>());
    return m_user ? *m_user.get() : *nobody;
}
