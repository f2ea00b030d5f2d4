/*
 * Shows one member as a row of a settings column and draws it anew when the picture or the online
 * status changes. Each change goes through content(), which builds the whole row from the current
 * state, so nothing is patched in place.
 */
#include "screens/chat/MemberRow.h"

#include "gui/components/PersonAvatar.h"
#include "gui/components/SettingsColumn.h"
#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/usersManager/showProfile.h"

namespace {
constexpr double dotAngle = 45;
double avatarRadius() { return Config::fingers(0.35); }
}

void MemberRow::construct()
{
    // A secret member has no address here, so no picture is asked for and none can give the person
    // away.
    m_url = m_isSecret ? QString() : m_user->getAvatarURL();
    // It may be here at once.
    if (!m_url.isEmpty())
        ImageManager::loadImage(m_url, bind<&MemberRow::onPicture>(this));
    // Added after the request: a picture that came at once finds no m_row yet, and content()
    // already includes it.
    m_row = m_column->addRow(content());
    UsersManager::S_ONLINE_CHANGED.add(bind<&MemberRow::onOnlineChanged>(this));
}

bool MemberRow::isMe() const { return m_user->uid() == Auth::uid(); }

SettingsRow::Content MemberRow::content()
{
    const QString name = m_isSecret ? QString(Lang::textIncognito) : m_user->getDisplayName();
    // Neither the user's own row nor a secret one opens a profile.
    const bool hasProfile = !isMe() && !m_isSecret;
    SettingsRow::Content content {
        .picture = PersonAvatar::draw({
            .radius = avatarRadius(),
            .picture = m_picture.bitmap(),
            .name = name,
            .icon = m_isSecret ? IconId::IncognitoAvatar : IconId::None,
            .presenceOf = isMe() ? QString() : m_user->uid(),
            .dotAngle = dotAngle,
        }),
        .title = name,
        .subtitle = m_isOwner ? QString(Lang::textOwner) : QString(),
        .hasArrow = !isMe(),
    };
    if (hasProfile)
        content.onTap = bind<&MemberRow::showProfile>(this);
    return content;
}

void MemberRow::onPicture(const QString& url, ImageUse& picture, bool success)
{
    // A failure leaves the row as it was drawn without a picture.
    if (!success || url != m_url)
        return;
    m_picture = std::move(picture);
    if (m_row)
        m_row->setContent(content());
}

void MemberRow::onOnlineChanged(const std::shared_ptr<OnlineStatus>& status)
{
    // The signal reports on other users too. The user's own row passes no uid for presence, so it
    // need not be redrawn.
    if (status->uid == m_user->uid() && !isMe())
        m_row->setContent(content());
}

void MemberRow::showProfile() { ::showProfile(m_user.get()); }

void MemberRow::dispose()
{
    UsersManager::S_ONLINE_CHANGED.remove(bind<&MemberRow::onOnlineChanged>(this));
    // Cancelled before the release, so that no late answer fills m_picture again.
    ImageManager::cancelLoad(m_url, bind<&MemberRow::onPicture>(this));
    m_picture.release();
}
