/*
 * Shows a user's record as an entry of the contact list. A non-null m_action marks the entry of
 * the own notes: name() and orbifynName() go by it instead of the record.
 */
#include "vo/users/ContactVO.h"

#include "Config.h"
#include "data/screenAction/customActions/StartChatWithUidAction.h"
#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/usersManager/UsersManager.h"
#include "utils/Convert.h"
#include "vo/users/ChatUserVO.h"

ContactVO::ContactVO(const QJsonObject& contact)
{
    // Without a signed-in profile there is no name for the title, and the entry is treated like
    // any other.
    if (Auth::myProfile() && contact["uid"] == Config::NOTEBOOK_USER_UID()) {
        m_action = make<StartChatWithUidAction>();
        m_action->setAdditionalData(make<TextValue>(Config::NOTEBOOK_USER_UID()));
        m_action->setData(make<TextValue>(ownNotesTitle()));
    }
    m_user = UserUse(UsersManager::getUserByContactObject(contact));
}

// Goes through the contact constructor, so the own notes are recognised here too; role and secrecy
// are not carried over.
ContactVO::ContactVO(const ChatUserVO& member)
    : ContactVO(QJsonObject {{"uid", member.uid()}, {"name", member.name()}})
{
}

QString ContactVO::ownNotesTitle()
{
    const auto& me = Auth::myProfile();
    return "(" + Lang::notebookName + ") " + (me ? me->getDisplayName() : QString());
}

QString ContactVO::name() const { return m_action ? ownNotesTitle() : UserView::name(); }

QString ContactVO::orbifynName() const { return m_action ? QString() : UserView::orbifynName(); }

// A double holds whole numbers of up to 15 digits exactly.
double ContactVO::getPhone() const
{
    return m_user ? Convert::parseNumber(m_user->phone()) : std::numeric_limits<double>::quiet_NaN();
}

void ContactVO::dispose()
{
    UserView::dispose();
    // The pointer is cleared first, so a second call finds nothing left to dispose of.
    if (const auto action = std::exchange(m_action, nullptr))
        action->dispose();
}
