#pragma once

#include "type/UserStatusType.h"
#include "vo/users/UserVO.h"

// A row in the lists and pickers of chat members.
class ChatUserlistModel : public Object {
public:
    std::shared_ptr<UserVO> contact {};
    QString statusText {}; // beside the name
    UserStatusType status = UserStatusType::BLOCKED;
    QString chatUid {};

    QString avatarURL() const { return contact ? contact->getAvatarURL() : QString(); }
};
