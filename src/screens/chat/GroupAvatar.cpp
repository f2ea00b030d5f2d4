/*
 * Keeps one button's face in step with the avatar address in the ChatVO. A new page size, a
 * changed avatar or a restored connection leads to update(), which asks ImageManager for an
 * address not yet shown or asked for; onLoaded() then takes the bitmap over, redraws and reports
 * the new height. A tap goes the other way: the picked image is encoded and sent through
 * ChatManager, and S_AVATAR_CHANGE ends the upload. Both ways share one spinner, which
 * hideSpinner() leaves alone while either flag is still set.
 */
#include "screens/chat/GroupAvatar.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/components/Preloader.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "screens/actions/SelectImageAction.h"
#include "sys/assets/makeIcon.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageManager.h"
#include "vo/ChatVO.h"

namespace {
int pictureSide() { return 3 * Config::FINGER_SIZE() + 3 * Config::MARGIN(); }

// As wide as the page. On a phone that lies it leaves half of the height to the settings, and its ground goes on at
// both sides.
std::shared_ptr<ImageBitmapData> drawEmpty(QSize page)
{
    // On a page of 800 by 400 the icon is asked for in 800 by 200, on one of 400 by 800 in 400 by
    // 400. If it comes out only 200 wide on the page of 800, it starts at x = 300.
    const bool lies = page.width() > page.height();
    const auto people = drawIcon(IconId::EmptyChatAvatar, page.width(), lies ? page.height() / 2 : page.width());
    if (people->width() >= page.width())
        return people;
    const auto face = make<ImageBitmapData>("GroupAvatar.empty", page.width(), people->height());
    face->fill(face->rect(), people->pixel(0, 0)); // the ground
    face->copyPixels(*people, people->rect(), {(page.width() - people->width()) / 2, 0});
    return face;
}

std::shared_ptr<ImageBitmapData> drawCircle(const std::shared_ptr<ImageBitmapData>& picture, int side)
{
    const auto face = make<ImageBitmapData>("GroupAvatar", side, side);
    ImageManager::drawCircleImageToBitmap(*face, picture, side / 2.0);
    return face;
}

// As a text that the server takes: no larger than it keeps group pictures.
QString written(const std::shared_ptr<ImageBitmapData>& picture)
{
    const auto fitted = ImageManager::fitted(picture, Config::CHAT_AVATAR_SIZE_MAX);
    return "data:image/png;base64," + QString::fromLatin1(fitted->toPng().toBase64());
}
}

void GroupAvatar::construct()
{
    Sprite::construct();
    m_button = make<BitmapButton>();
    m_button->setStandartButtonParams(BitmapButton::Press::Darkens);
    m_button->scrollAlong();
    m_button->tapCallback = bind<&GroupAvatar::onTap>(this);
    addChild(m_button);
    ChatManager::S_AVATAR_CHANGE.add(bind<&GroupAvatar::onChanged>(this));
    ChatManager::S_LATEST.add(bind<&GroupAvatar::update>(this)); // changed while there was no connection
}

// --- The picture on show ---

void GroupAvatar::layOut(QSize page)
{
    if (page == m_page)
        return;
    m_page = page;
    draw();
    update();
}

double GroupAvatar::height() const { return m_button->height(); }

void GroupAvatar::draw()
{
    // The circle has a fixed side, while the empty face depends on the page. Hence height()
    // changes when the first picture replaces the empty face.
    const auto face = m_picture ? drawCircle(m_picture.bitmap(), pictureSide()) : drawEmpty(m_page);
    m_button->setX((m_page.width() - face->width()) / 2);
    m_button->setBitmapData(face, true);
}

void GroupAvatar::update()
{
    const QString url = m_chat->avatarURL();
    // An address already asked for is not asked for again, even after a failure, since onLoaded()
    // clears m_wanted only on success.
    if (url.isEmpty() || url == m_shown || url == m_wanted)
        return;
    // The request is known by its old address, so it is cancelled before m_wanted is overwritten.
    ImageManager::cancelLoad(m_wanted, bind<&GroupAvatar::onLoaded>(this));
    // Address and flag are set before the request: if the answer comes from within loadImage(),
    // onLoaded() must already find them.
    m_wanted = url;
    m_isLoading = true;
    showSpinner();
    ImageManager::loadImage(url, bind<&GroupAvatar::onLoaded>(this));
}

// From the choice of a picture until it is there.
void GroupAvatar::showSpinner()
{
    if (!m_spinner) {
        m_spinner = make<Preloader>();
        addChild(m_spinner);
    }
    m_spinner->setPosition(m_page.width() / 2, height() / 2);
    m_spinner->show(false);
}

void GroupAvatar::hideSpinner()
{
    if (m_isUploading || m_isLoading)
        return;
    // The member is emptied first, so a later showSpinner() makes a new one and does not reuse the
    // one that is going.
    if (const auto spinner = std::exchange(m_spinner, nullptr))
        spinner->hide(true);
}

void GroupAvatar::onLoaded(const QString& url, ImageUse& picture, bool success)
{
    // An answer for an address that has since been replaced is dropped.
    if (url != m_wanted)
        return;
    m_isLoading = false;
    hideSpinner();
    if (!success)
        return;
    m_wanted.clear();
    m_shown = url;
    m_picture = std::move(picture);
    draw();
    // Called after draw(), so that whoever lays the page out again reads the new height().
    m_onResized();
}

// --- Another one ---

void GroupAvatar::onTap()
{
    if (m_isUploading)
        return;
    // One choice at a time: an earlier one that is still held is disposed of before the next
    // begins.
    if (m_choice)
        m_choice->dispose();
    m_choice = make<SelectImageAction>();
    m_choice->title = Lang::changeAvatar;
    m_choice->getSuccessSignal()->add(bind<&GroupAvatar::onPicked>(this));
    m_choice->getFailSignal()->add(bind<&GroupAvatar::onNotPicked>(this));
    m_choice->execute();
}

void GroupAvatar::onPicked(const std::shared_ptr<Object>& picture)
{
    const auto image = std::dynamic_pointer_cast<ImageBitmapData>(picture);
    if (!image)
        return;
    m_isUploading = true;
    showSpinner();
    ChatManager::changeChatAvatar(m_chat->uid(), written(image));
}

void GroupAvatar::onNotPicked(const std::shared_ptr<Object>& reason)
{
    // A reason that carries no text ends the choice without a word.
    if (const auto message = std::dynamic_pointer_cast<TextValue>(reason))
        DialogManager::alert({.title = Lang::textWarning, .text = message->text});
}

// By the user or by another member.
void GroupAvatar::onChanged(bool success, const QString& chatUID)
{
    if (chatUID != m_chat->uid())
        return;
    // The order matters on success: update() may set m_isLoading for the new address, and then
    // hideSpinner() keeps the spinner from upload to download without a gap.
    m_isUploading = false;
    if (success)
        update();
    hideSpinner();
}

// --- Life ---

void GroupAvatar::activate() { m_button->activate(); }

void GroupAvatar::deactivate() { m_button->deactivate(); }

void GroupAvatar::dispose()
{
    // With m_wanted emptied too, an answer that still arrived for the old address would fail the
    // check in onLoaded().
    ImageManager::cancelLoad(m_wanted, bind<&GroupAvatar::onLoaded>(this));
    m_wanted.clear();
    ChatManager::S_AVATAR_CHANGE.remove(bind<&GroupAvatar::onChanged>(this));
    if (m_choice)
        m_choice->dispose();
    if (m_spinner)
        m_spinner->dispose();
    m_button->dispose();
    m_picture.release();
    removeFromParent();
}
