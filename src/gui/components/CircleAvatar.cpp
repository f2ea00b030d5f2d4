/*
 * Loads a user's picture and draws it as a circle once it arrives. Each setData first disposes of
 * what was there, so one object can serve several users in turn. The bars are a separate child
 * that update adds or removes.
 */
#include "gui/components/CircleAvatar.h"

#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/imageManager/LocalAvatars.h"

namespace {
constexpr double fadeTime = 0.5;
}

void CircleAvatar::setData(const std::shared_ptr<UserVO>& user, int radius, const Look& look)
{
    dispose();
    m_user = UserUse(user);
    m_radius = radius;
    m_showJail = look.showJail;
    if (look.secret)
        m_url = LocalAvatars::SECRET;
    else if (user)
        m_url = look.isLarge ? user->getAvatarURLProfile(2 * radius) : user->getAvatarURL();
    if (m_animate)
        setAlpha(0);
    ImageManager::loadImage(m_url, bind<&CircleAvatar::onImage>(this));
}

void CircleAvatar::onImage(const QString& url, ImageUse& image, bool success)
{
    // Drops an answer for a picture that is no longer wanted; the radius is 0 after dispose.
    if (url != m_url || m_radius == 0)
        return;
    // Taking the image over keeps it in use while it is drawn here. On failure the empty avatar is
    // drawn instead.
    if (success)
        m_image = std::move(image);
    ImageManager::drawGraphicCircleImage(
        graphics(), m_radius, success ? m_image.bitmap() : UI::getEmptyAvatarBitmapData(2 * m_radius, 2 * m_radius));
    if (m_animate)
        Tween::to(shared<Node>(this), {.time = fadeTime, .alpha = 1});
    update();
}

void CircleAvatar::update()
{
    const bool isBanned = m_showJail && m_user && m_user->banRavloVO();
    // Nothing to do when the bars already match the ban, so repeated calls add no second picture.
    if (isBanned == bool(m_jail))
        return;
    if (!isBanned) {
        UI::destroy(m_jail);
        m_jail = nullptr;
        return;
    }
    m_jail = make<Picture>(makeIcon(IconId::JailIcon, 2 * m_radius, 2 * m_radius));
    m_jail->setPosition(m_radius - m_jail->width() / 2, m_radius - m_jail->height() / 2);
    addChild(m_jail);
}

void CircleAvatar::dispose()
{
    Tween::stop(this);
    // The load is cancelled by its address, so this must come before m_url is cleared.
    ImageManager::cancelLoad(m_url, bind<&CircleAvatar::onImage>(this));
    m_url = QString();
    m_radius = 0;
    m_user.release();
    m_image.release();
    UI::destroy(m_jail);
    m_jail = nullptr;
    graphics().clear();
}
