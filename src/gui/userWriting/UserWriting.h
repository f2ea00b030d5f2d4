#pragma once

#include "platform/Colour.h"
#include "platform/Timer.h"
#include "sys/mobileClip/MobileClip.h"
#include "sys/signals/Signal.h"

#include <vector>

class UserWritingAnimation;

// The dots above the composer while other members type. It ends by itself with the last of them.
class UserWriting : public MobileClip {
public:
    void setTextColor(Rgb colour);
    // He types, or goes on typing.
    void addUser(const QString& uid);
    void removeUser(const QString& uid); // his message has come
    int getHeight() const;
    void dispose() override;

    static inline constinit Signal<std::shared_ptr<UserWriting>> S_USER_WRITING_DISPOSED {
        "UserWriting.S_USER_WRITING_DISPOSED"};

protected:
    void construct() override;

private:
    struct Writer {
        QString uid {};
        qint64 lastNotice = 0;
    };

    void dropSilent();

    std::shared_ptr<UserWritingAnimation> m_animation {};
    std::vector<Writer> m_users {};
    Timer m_timer {1000, true};
};
