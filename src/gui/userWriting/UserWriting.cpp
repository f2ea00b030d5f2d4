#include "gui/userWriting/UserWriting.h"

#include "Config.h"
#include "gui/progress/UserWritingAnimation.h"

#include <algorithm>

namespace {
int circleSize() { return Config::fingers(0.7); }
}

void UserWriting::construct()
{
    _view = make<Sprite>();
    m_animation = make<UserWritingAnimation>(circleSize());
    m_animation->setX(Config::fingers(0.3));
    _view->addChild(m_animation);
}

void UserWriting::setTextColor(Rgb colour) { m_animation->setColour(colour); }

void UserWriting::addUser(const QString& uid, const QString&)
{
    if (std::find(m_users.begin(), m_users.end(), uid) == m_users.end())
        m_users.push_back(uid);
}

void UserWriting::removeUser(const QString& uid)
{
    std::erase(m_users, uid);
    if (m_users.empty())
        dispose();
}

int UserWriting::getHeight() const { return circleSize(); }

void UserWriting::dispose()
{
    if (isDisposed())
        return;
    MobileClip::dispose();
    S_USER_WRITING_DISPOSED.invoke(shared(this));
}
