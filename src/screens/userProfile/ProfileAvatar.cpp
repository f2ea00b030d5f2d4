/*
 * Draws another user's avatar as a circle with marks, and below it a pill with the number of his
 * photos. Construction uses the picture that is in the cache already; loadLarge then fetches one
 * for the full diameter and onLoaded swaps it in. m_url names the picture last asked for, by which
 * late answers are told apart, and m_hasPicture tells a real picture from the empty icon. The
 * photos are asked for once, for the count; a tap opens the viewer with a provider of its own.
 */
#include "screens/userProfile/ProfileAvatar.h"

#include "Config.h"
#include "gui/components/PersonAvatar.h"
#include "gui/components/Preloader.h"
#include "gui/lightbox/LightBox.h"
#include "gui/lightbox/UI.h"
#include "gui/tabs/MainColors.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "sys/assets/makeIcon.h"
#include "sys/contentProvider/OrbifynImagesListContentProvider.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/pointerManager/PointerManager.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"
#include "vo/users/UserMediaVO.h"

namespace {
constexpr Rgb pillColour = MainColors::DARK_BLUE;
constexpr double marksFadeTime = 0.3;
constexpr double pillFadeTime = 0.5;
constexpr double pillDelay = 0.1;

int pillHeight() { return Config::fingers(0.4); }
int cameraSide() { return Config::fingers(0.3); }
double photosSize() { return 0.2 * Config::FINGER_SIZE(); }

std::shared_ptr<Sprite> drawPhotosPill(std::size_t photos)
{
    const auto pill = make<Sprite>();
    const auto camera = make<Picture>(makeIcon(IconId::PhotoShotIcon, cameraSide(), cameraSide(), AppTheme::WHITE));
    const auto text = make<Picture>(TextUtils::createTextFieldData({
        .text = '+' + QString::number(photos),
        .multiline = false,
        .fontSize = photosSize(),
        .textColor = AppTheme::WHITE,
        .backgroundColor = pillColour,
    }));
    const int margin = Config::MARGIN();
    camera->setPosition(margin, int((pillHeight() - camera->height()) / 2));
    text->setPosition(camera->x() + camera->width() + margin / 2, int((pillHeight() - text->height()) / 2));
    pill->graphics().beginFill(pillColour);
    // The width follows from the text: with a margin of 10, a camera of 30 and a text of 40 the
    // text starts at 45 and the pill is 45 + 40 + 10 = 95 wide.
    pill->graphics().drawRoundRect(0, 0, text->x() + text->width() + margin, pillHeight(), pillHeight());
    pill->graphics().endFill();
    pill->addChild(camera);
    pill->addChild(text);
    return pill;
}

// A user without media, without a gallery or with an empty one counts as having no photos.
bool hasPhotos(const UserVO& user)
{
    const auto& media = user.media();
    return media && media->orbifynGallery && !media->orbifynGallery->empty();
}
}

ProfileAvatar::ProfileAvatar(const std::shared_ptr<UserVO>& user, int radius)
    : m_user(user)
    , m_radius(radius)
{
}

void ProfileAvatar::construct()
{
    Sprite::construct();
    setChildrenTakePointer(false);
    m_face = make<Picture>();
    m_marks = make<Sprite>();
    addChild(m_face);
    addChild(m_marks);
    m_url = m_user->getAvatarURL();
    // Nothing is loaded here: a picture missing from the cache gives the empty icon until
    // loadLarge runs.
    draw(m_url.isEmpty() ? nullptr : ImageManager::getImageFromCache(m_url));
    drawMarks();
    // An id of 0 means there is no account to ask about.
    if (m_user->orbifynID() != 0)
        askForPhotos();
}

// --- The picture ---

void ProfileAvatar::draw(const std::shared_ptr<ImageBitmapData>& picture)
{
    const int side = 2 * m_radius;
    const auto face = make<ImageBitmapData>("ProfileAvatar.face", side, side);
    ImageManager::drawCircleImageToBitmap(
        *face, picture ? picture : makeIcon(IconId::EmptyAvatar, side, side), m_radius);
    UI::replaceBitmap(*m_face, face);
    // Stays false for the empty icon, which lets loadLarge ask for the same address again.
    m_hasPicture = picture != nullptr;
}

QString ProfileAvatar::largeUrl() const { return m_user->getAvatarURLProfile(2 * m_radius); }

void ProfileAvatar::update()
{
    // The user has no avatar any more, so the old one is taken away; loadLarge would return at an
    // empty address and leave it.
    if (largeUrl().isEmpty() && m_hasPicture)
        draw(nullptr);
    if (largeUrl() != m_url)
        loadLarge();
}

void ProfileAvatar::loadLarge()
{
    const QString url = largeUrl();
    // The same address is skipped when its picture is shown or on its way. After a failed load
    // neither holds, so a further call tries again.
    if (url.isEmpty() || (url == m_url && (m_hasPicture || m_preloader)))
        return;
    // Both the cancelling and the hiding concern the former load and must come before m_url and
    // m_preloader are replaced.
    ImageManager::cancelLoad(m_url, bind<&ProfileAvatar::onLoaded>(this));
    hidePreloader();
    m_url = url;
    showPreloader();
    ImageManager::loadImage(url, bind<&ProfileAvatar::onLoaded>(this));
}

void ProfileAvatar::onLoaded(const QString& url, ImageUse& image, bool success)
{
    // An answer for a former address must not hide the preloader of the present load.
    if (m_isDisposed || url != m_url)
        return;
    hidePreloader();
    // If loading fails, the face drawn before stays.
    if (success)
        draw(image.bitmap());
}

void ProfileAvatar::showPreloader()
{
    m_preloader = make<Preloader>();
    m_preloader->setPosition(m_radius, m_radius);
    addChild(m_preloader);
    m_preloader->show();
}

void ProfileAvatar::hidePreloader()
{
    if (m_preloader)
        std::exchange(m_preloader, nullptr)->hide(true);
}

void ProfileAvatar::drawMarks()
{
    // Has to be read before the children are removed. Marks fade in when there were none and the
    // avatar is on the stage; a mere redraw shows them at once, without a flicker.
    const bool wasEmpty = m_marks->childCount() == 0;
    m_marks->removeChildren();
    const auto marks = PersonAvatar::marks(*m_user.get(), m_radius);
    if (marks->childCount() == 0)
        return;
    m_marks->addChild(marks);
    if (!wasEmpty || !stage())
        return;
    marks->setAlpha(0);
    Tween::to(marks, {.time = marksFadeTime, .alpha = 1});
}

// --- The photos of the trading community ---

void ProfileAvatar::askForPhotos()
{
    // Both outcomes end in forgetPhotos, so the provider lives until its answer or until dispose.
    // The listeners are added before execute, in case the answer comes at once.
    m_photos = make<OrbifynImagesListContentProvider>();
    m_photos->S_COMPLETE().add(bind<&ProfileAvatar::onPhotos>(this));
    m_photos->S_ERROR().add(bind<&ProfileAvatar::forgetPhotos>(this));
    m_photos->setData(m_user.get());
    m_photos->execute();
}

void ProfileAvatar::onPhotos()
{
    // Counted first, because forgetPhotos disposes the provider that holds the result.
    const std::size_t count = m_photos ? m_photos->getResult().size() : 0;
    forgetPhotos();
    if (count == 0 || m_isDisposed)
        return;
    const auto pill = drawPhotosPill(count);
    // Centred on the lower edge of the circle. With a radius of 100 and a pill of 60 by 40 it lies
    // at 70, 180, so its lower half hangs out below 200.
    pill->setPosition(int(m_radius - pill->width() / 2), 2 * m_radius - pillHeight() / 2);
    pill->setAlpha(0);
    addChild(pill);
    Tween::to(pill, {.time = pillFadeTime, .delay = pillDelay, .alpha = 1});
}

void ProfileAvatar::forgetPhotos()
{
    // The member is emptied before the provider is disposed, so a call that comes back here
    // meanwhile finds nothing to do.
    if (m_photos)
        std::exchange(m_photos, nullptr)->dispose();
}

// --- The viewer ---

void ProfileAvatar::onTap()
{
    const auto& user = m_user.get();
    // The viewer gets a picture of twice the stage height, far larger than the one in the circle:
    // 2000 for a stage of 1000.
    const QString url = user->getAvatarURLProfile(int(2 * Stage::current()->height()));
    // Without an avatar the tap still works if there are photos to show.
    if (url.isEmpty() && !hasPhotos(*user))
        return;
    std::shared_ptr<OrbifynImagesListContentProvider> more;
    if (user->orbifynID() != 0) {
        // A new provider, since the one behind the pill is disposed as soon as it has answered.
        more = make<OrbifynImagesListContentProvider>();
        more->setData(user);
        LightBox::showCommunityLink(user->login());
    }
    if (!url.isEmpty())
        LightBox::add({.url = url});
    LightBox::show(url, user->getDisplayName(), true, more);
}

// --- Life ---

void ProfileAvatar::activate() { PointerManager::addTap(this, bind<&ProfileAvatar::onTap>(this)); }

void ProfileAvatar::deactivate() { PointerManager::removeTap(this, bind<&ProfileAvatar::onTap>(this)); }

void ProfileAvatar::dispose()
{
    if (m_isDisposed)
        return;
    // Set before the rest, so that an answer arriving during the clean-up is ignored.
    m_isDisposed = true;
    deactivate();
    ImageManager::cancelLoad(m_url, bind<&ProfileAvatar::onLoaded>(this));
    forgetPhotos();
    if (m_preloader)
        m_preloader->dispose();
    UI::replaceBitmap(*m_face, nullptr);
    // Last, because the methods above rely on the user being there.
    m_user.release();
}
