/*
 * Draws the signed-in user's avatar as a circle with marks on top and lets him replace it. A tap
 * leads from the choice of a source through the gallery or camera to the cropping view; onCut then
 * shows the square at once and uploads it under a random id. m_isBusy spans this whole way and
 * holds off new taps and reloads, while onLock is released as soon as the cutting is over.
 * onChanged ends it when the answer with that id arrives, and brings the old avatar back if the
 * upload failed.
 */
#include "screens/userProfile/OwnAvatar.h"

#include "Config.h"
#include "data/LinkRow.h"
#include "data/screenAction/customActions/ServerAction.h"
#include "gui/components/Preloader.h"
#include "gui/lightbox/UI.h"
#include "gui/list/renderers/ListLinkWithIcon.h"
#include "gui/tools/ImagePreviewCrop.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "platform/Picture.h"
#include "screens/actions/SelectImageAction.h"
#include "sys/assets/makeIcon.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/photoGaleryManager/PhotoGaleryManager.h"
#include "sys/pointerManager/PointerManager.h"
#include "sys/usersManager/UsersManager.h"
#include "utils/TextUtils.h"

namespace {
constexpr int requestIdLength = 32;
// Given to the crop view and asked for again in goOnCutting; both have to use the same text for an
// interrupted picture to be found.
const QString purpose = QStringLiteral("own avatar");

// A new bitmap.
std::shared_ptr<ImageBitmapData> copyWithin(const std::shared_ptr<ImageBitmapData>& picture, int longestSide)
{
    // A double, so the division below isn't cut to a whole number. 2000 by 1000 with a limit of
    // 500 gives 0.25, thus 500 by 250; a smaller picture keeps its size, as the factor stops at 1.
    const double longest = std::max(picture->width(), picture->height());
    return UI::scaleManual(picture, std::min(1.0, longestSide / longest));
}
}

void OwnAvatar::construct()
{
    Sprite::construct();
    m_face = make<Picture>();
    m_marks = make<Sprite>();
    m_marks->setTakesPointer(false);
    m_marks->setChildrenTakePointer(false);
    addChild(m_face);
    addChild(m_marks);
    // The empty face stands there until a picture has been loaded.
    show(nullptr);
    drawMarks();
    load();
    Auth::S_PROFILE_CHANGE.add(bind<&OwnAvatar::onChanged>(this));
}

// --- The picture ---

void OwnAvatar::update()
{
    // What he has just chosen is shown already.
    if (!m_isBusy)
        load();
}

void OwnAvatar::load()
{
    // Cancelled by the old address, so this has to come before m_url changes.
    ImageManager::cancelLoad(m_url, bind<&OwnAvatar::onLoaded>(this));
    m_url = Auth::avatar().isEmpty() ? QString() : Auth::getLargeAvatar(m_side);
    if (m_url.isEmpty())
        show(nullptr);
    else
        ImageManager::loadImage(m_url, bind<&OwnAvatar::onLoaded>(this));
}

void OwnAvatar::onLoaded(const QString& url, ImageUse& image, bool success)
{
    // An answer for an address that has been replaced is dropped. After a failure the present face
    // stays and m_isLoaded stays false, so activate tries again.
    if (m_isDisposed || url != m_url || !success)
        return;
    m_isLoaded = true;
    show(image.bitmap());
}

void OwnAvatar::show(const std::shared_ptr<ImageBitmapData>& picture)
{
    // The face is a bitmap of its own into which the picture is drawn. That is why onCut may
    // dispose the one it passes.
    const auto face = make<ImageBitmapData>("OwnAvatar.face", m_side, m_side);
    const double radius = m_side / 2.0;
    ImageManager::drawCircleImageToBitmap(
        *face, picture ? picture : makeIcon(IconId::EmptyAvatar, m_side, m_side), radius);
    UI::replaceBitmap(*m_face, face);
}

void OwnAvatar::drawMarks()
{
    m_marks->removeChildren();
    const auto add = [this](IconId mark) { m_marks->addChild(make<Picture>(makeIcon(mark, m_side, m_side))); };
    // Each mark is as large as the avatar itself and laid over it, so their order here is the
    // order in which they cover one another.
    if (UsersManager::checkForToad(Auth::uid()))
        add(IconId::ToadIcon);
    if (Auth::myProfile() && Auth::myProfile()->banRavloVO())
        add(IconId::JailIcon);
}

// --- Another one ---

void OwnAvatar::onTap()
{
    if (m_isBusy)
        return;
    DialogManager::showSelectItemDialog(pickerData<LinkRow>({
        .title = Lang::changeAvatar,
        .rows = SelectImageAction::sources(),
        .renderer = rendererOf<ListLinkWithIcon>,
        .onIndex = answerTo<&OwnAvatar::onSource>(this),
    }));
}

void OwnAvatar::onSource(int index)
{
    // The answer comes later than the tap, so the state is checked again. A negative index means
    // that no source was chosen.
    if (m_isDisposed || m_isBusy || index < 0)
        return;
    setIsBusy(true);
    onLock(true);
    // Listens for this one picture; onPicked takes the listener off again with its first call.
    PhotoGaleryManager::S_GALLERY_IMAGE_LOADED.add(bind<&OwnAvatar::onPicked>(this));
    if (index == SelectImageAction::Camera)
        PhotoGaleryManager::takeCamera({});
    else
        PhotoGaleryManager::takeImage({});
}

void OwnAvatar::onPicked(
    bool success, const std::shared_ptr<ImageBitmapData>& picture, const QString& message, const QString& chatUID)
{
    PhotoGaleryManager::S_GALLERY_IMAGE_LOADED.remove(bind<&OwnAvatar::onPicked>(this));
    // One that goes into a chat was asked for before; there is none of our own then.
    if (!success || !picture || !chatUID.isEmpty()) {
        onCutCancelled();
        // A failure without a message ends silently.
        if (!success && !message.isEmpty())
            DialogManager::alert({.title = Lang::textWarning, .text = message});
        return;
    }
    cut(picture);
}

void OwnAvatar::cut(const std::shared_ptr<ImageBitmapData>& picture)
{
    // Made at the first need and then used again for later pictures.
    if (!m_crop)
        m_crop = make<ImagePreviewCrop>(1, purpose);
    m_crop->display(copyWithin(picture, Config::BITMAP_SIZE_MAX), bind<&OwnAvatar::onCut>(this),
        bind<&OwnAvatar::onCutCancelled>(this));
}

void OwnAvatar::goOnCutting()
{
    // The interrupted picture isn't even asked for while it could not be used.
    const auto picture = m_isDisposed || m_isBusy ? nullptr : ImagePreviewCrop::takeInterrupted(purpose);
    if (!picture)
        return;
    setIsBusy(true);
    onLock(true);
    cut(picture);
}

void OwnAvatar::onCutCancelled()
{
    // Also reached from onPicked, where there may not have been any cutting yet.
    if (m_crop)
        m_crop->clearCurrent();
    setIsBusy(false);
    onLock(false);
}

void OwnAvatar::onCut(const std::shared_ptr<ImageBitmapData>& square)
{
    m_crop->clearCurrent();
    // The surrounding screen is free again, but m_isBusy stays set until the server has answered.
    onLock(false);
    const auto sent = copyWithin(square, Config::USER_AVATAR_SIZE_MAX);
    square->dispose();
    // An old avatar still loading would otherwise cover the new one when it arrives.
    ImageManager::cancelLoad(m_url, bind<&OwnAvatar::onLoaded>(this));
    show(sent);
    m_isLoaded = true;
    // Set before the upload starts, because onChanged tells its own answer by it.
    m_requestId = TextUtils::generateRandomString(requestIdLength);
    Auth::changeAvatar(ServerAction::jpegUrl(*sent), m_requestId);
    sent->dispose();
}

void OwnAvatar::onChanged(const OwnProfile::ProfileChange& change)
{
    if (change.requestId != m_requestId)
        return;
    m_requestId = QString();
    setIsBusy(false);
    // The new face was shown before the server agreed. It is cleared first, so that it doesn't
    // stay if the old avatar can't be loaded.
    if (!change.success) {
        show(nullptr);
        load();
    }
    ChatManager::S_LATEST.invoke();
}

void OwnAvatar::setIsBusy(bool busy)
{
    m_isBusy = busy;
    // The former spinner goes first, so two calls in a row don't leave one behind.
    if (m_spinner)
        std::exchange(m_spinner, nullptr)->hide(true);
    if (!busy)
        return;
    m_spinner = make<Preloader>();
    m_spinner->setPosition(m_side / 2.0, m_side / 2.0);
    addChild(m_spinner);
    m_spinner->show();
}

// --- Life ---

void OwnAvatar::activate()
{
    PointerManager::addTap(this, bind<&OwnAvatar::onTap>(this));
    // One frame later, which leaves deactivate the chance to cancel it.
    Delayed::frames(1, bind<&OwnAvatar::goOnCutting>(this));
    if (!m_isLoaded)
        load();
}

void OwnAvatar::deactivate()
{
    PointerManager::removeTap(this, bind<&OwnAvatar::onTap>(this));
    Delayed::cancel(bind<&OwnAvatar::goOnCutting>(this)); // the call is only coming
}

void OwnAvatar::dispose()
{
    if (m_isDisposed)
        return;
    // onLoaded, onSource and goOnCutting check this, as a load, a dialog or a delayed call may
    // outlast the avatar.
    m_isDisposed = true;
    deactivate();
    ImageManager::cancelLoad(m_url, bind<&OwnAvatar::onLoaded>(this));
    PhotoGaleryManager::S_GALLERY_IMAGE_LOADED.remove(bind<&OwnAvatar::onPicked>(this));
    Auth::S_PROFILE_CHANGE.remove(bind<&OwnAvatar::onChanged>(this));
    if (m_crop)
        m_crop->dispose();
    if (m_spinner)
        m_spinner->dispose();
    UI::replaceBitmap(*m_face, nullptr);
}
