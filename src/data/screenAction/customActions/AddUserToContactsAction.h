#pragma once

#include "data/screenAction/ScreenAction.h"

class ChatUserVO;
struct PHPRespond;

// Makes the partner, its data (a ChatUserVO), a contact.
class AddUserToContactsAction : public ScreenAction {
public:
    void execute() override;

private:
    void onReply(const ChatUserVO& partner, const PHPRespond& respond);

    bool m_isUnderWay = false;
};
