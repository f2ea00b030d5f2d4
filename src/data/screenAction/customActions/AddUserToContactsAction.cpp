#include "data/screenAction/customActions/AddUserToContactsAction.h"

#include "sys/contactsManager/ContactsManager.h"
#include "sys/echo/echo.h"
#include "sys/php/PHP.h"
#include "vo/users/ChatUserVO.h"

void AddUserToContactsAction::execute()
{
    const auto partner = std::dynamic_pointer_cast<ChatUserVO>(data);
    if (!partner)
        return fail();
    PHP::addUserToMemo([self = shared(this), partner](const PHPRespond& respond) { self->onReply(*partner, respond); },
        partner->uid());
}

void AddUserToContactsAction::onReply(const ChatUserVO& partner, const PHPRespond& respond)
{
    if (disposed)
        return;
    if (respond.error || respond.data == false) {
        echo("AddUserToContactsAction", "onReply",
            respond.error ? "Error: " + respond.errorMsg : QStringLiteral("Data is false"));
        return fail();
    }
    ContactsManager::addContactByChatUserVO(partner);
    succeed();
}
