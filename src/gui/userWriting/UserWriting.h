#pragma once

#include "platform/Colour.h"
#include "sys/mobileClip/MobileClip.h"
#include "sys/signals/Signal.h"

#include <vector>

class UserWritingAnimation;

// The dots above the composer while other members type. It ends by itself with the last of them.
class UserWriting : public MobileClip {
public:
    explicit UserWriting(const QString& chatUID)
        : m_chatUID(chatUID)
    {
    }

    void setTextColor(Rgb colour);
    void addUser(const QString& uid, const QString& name);
    void removeUser(const QString& uid); // his message has come
    int getHeight() const;
    void dispose() override;

    static inline constinit Signal<std::shared_ptr<UserWriting>> S_USER_WRITING_DISPOSED {
        "UserWriting.S_USER_WRITING_DISPOSED"};

protected:
    void construct() override;

private:
    QString m_chatUID;
    std::shared_ptr<UserWritingAnimation> m_animation {};
    std::vector<QString> m_users {};
};
