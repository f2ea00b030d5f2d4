/*
 * Asks the server to store the partner and, once it agrees, adds him to the local contacts and
 * succeeds. Data that is no ChatUserVO fails at once.
 */
#include "data/screenAction/customActions/AddUserToContactsAction.h"

#include "sys/contactsManager/ContactsManager.h"
#include "sys/echo/echo.h"
#include "sys/errors/tellFailure.h"
#include "sys/php/PHP.h"
#include "vo/users/ChatUserVO.h"

#include <utility>

void AddUserToContactsAction::execute()
{
    const auto partner = std::dynamic_pointer_cast<ChatUserVO>(data);
    if (!partner)
        return fail();
    // A second call while a request runs is ignored; onReply() clears the flag.
    if (std::exchange(m_isUnderWay, true))
        return;
    // The callback holds the action and the partner until the reply comes.
    PHP::addUserToMemo([self = shared(this), partner](const PHPRespond& respond) { self->onReply(*partner, respond); },
        partner->uid());
}

void AddUserToContactsAction::onReply(const ChatUserVO& partner, const PHPRespond& respond)
{
    m_isUnderWay = false;
    if (disposed)
        return;
    // A plain false is a refusal too, even without an error.
    if (respond.error || respond.data == false) {
        echo("AddUserToContactsAction", "onReply",
            respond.error ? "Error: " + respond.errorMsg : QStringLiteral("Data is false"));
        tellFailure(respond);
        return fail();
    }
    ContactsManager::addContactByChatUserVO(partner);
    succeed();
}
