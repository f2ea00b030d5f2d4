/*
 * Keeps a list of users who are typing, each with the time of the last notice, and shows one
 * animation for them all. addUser() adds or refreshes an entry, the timer drops those gone silent,
 * and once a check finds the list empty the clip disposes itself.
 */
#include "gui/userWriting/UserWriting.h"

#include "Config.h"
#include "gui/progress/UserWritingAnimation.h"
#include "platform/Clock.h"

#include <algorithm>

namespace {
constexpr qint64 silenceOfOneWhoStopped = 7000; // milliseconds

int circleSize() { return Config::fingers(0.7); }
}

void UserWriting::construct()
{
    _view = make<Sprite>();
    m_animation = make<UserWritingAnimation>(circleSize());
    m_animation->setX(Config::fingers(0.3));
    _view->addChild(m_animation);
    m_timer.setCallback(bind<&UserWriting::dropSilent>(this));
}

void UserWriting::setTextColor(Rgb colour) { m_animation->setColour(colour); }

void UserWriting::addUser(const QString& uid)
{
    const auto known = std::ranges::find(m_users, uid, &Writer::uid);
    if (known != m_users.end()) {
        known->lastNotice = Clock::now();
        return;
    }
    m_users.push_back({uid, Clock::now()});
    if (!m_timer.isRunning())
        m_timer.start();
}

void UserWriting::removeUser(const QString& uid)
{
    std::erase_if(m_users, [&](const Writer& writer) { return writer.uid == uid; });
    // Checks at once, so that the clip ends with its last writer without waiting for the timer.
    dropSilent();
}

void UserWriting::dropSilent()
{
    // A notice at 10000 still counts at 17000 and is dropped by the first check after that.
    const qint64 oldest = Clock::now() - silenceOfOneWhoStopped;
    std::erase_if(m_users, [&](const Writer& writer) { return writer.lastNotice < oldest; });
    if (m_users.empty())
        dispose();
}

int UserWriting::getHeight() const { return circleSize(); }

void UserWriting::dispose()
{
    if (isDisposed())
        return;
    m_timer.stop();
    MobileClip::dispose();
    // Sent once, because of the guard above, and after the clip has been disposed.
    S_USER_WRITING_DISPOSED.invoke(shared(this));
}
