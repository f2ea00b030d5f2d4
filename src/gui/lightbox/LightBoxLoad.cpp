/*
 * Loads the picture of one item at a time and reports it through callbacks. start() drops the
 * former load, arms a delayed spinner and asks ImageManager, whose answer comes to onLoaded().
 * That method tells a preview, a failure that is still being waited for and a final answer apart.
 * Answers and decrypt signals for an address other than m_item's are ignored, and a chat picture
 * goes through descrambled() before it is handed on.
 */
#include "gui/lightbox/LightBoxLoad.h"

#include "gui/lightbox/LightBoxQueue.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/crypter/Crypter.h"
#include "sys/imageManager/ImageManager.h"
#include "vo/ChatVO.h"

namespace {
constexpr double spinnerAfter = 2;
constexpr int leastTiles = 100; // shorter keys scramble nothing
}

bool LightBoxLoad::isInMemory(const QString& url) { return ImageManager::getImageFromCache(url) != nullptr; }

void LightBoxLoad::start(const std::shared_ptr<LightBoxItemVO>& item)
{
    // Must come before the new item is stored, because it takes back the request by the old item's
    // address.
    cancel();
    m_item = item;
    ImageManager::S_DECRYPT_START.add(bind<&LightBoxLoad::onDecryptStart>(this));
    // Armed before the request, since the answer may come during awaitImage() and endWaiting()
    // must then find the timer to cancel it.
    waitForSpinner();
    ImageManager::awaitImage(item->url, item->size, bind<&LightBoxLoad::onLoaded>(this));
}

void LightBoxLoad::cancel()
{
    ImageManager::S_DECRYPT_START.remove(bind<&LightBoxLoad::onDecryptStart>(this));
    if (m_item)
        ImageManager::cancelLoad(m_item->url, bind<&LightBoxLoad::onLoaded>(this));
    m_item = nullptr;
    endWaiting();
}

void LightBoxLoad::onLoaded(const QString& url, ImageUse& picture, bool success)
{
    if (!m_item || url != m_item->url)
        return;
    const bool isChatPicture = m_item->crypt;
    onAnswer();
    // Returns without endWaiting(): the real picture is still to come, so the spinner stays or may
    // yet appear.
    if (!success && picture)
        return onPreview(picture);
    if (!success && isChatPicture && ImageManager::isWaiting(url, bind<&LightBoxLoad::onLoaded>(this)))
        return;
    endWaiting();
    if (!isChatPicture || !picture)
        onPicture(picture);
    else if (ImageUse readable = descrambled(picture))
        onPicture(readable);
}

ImageUse LightBoxLoad::descrambled(ImageUse& picture)
{
    // Already readable, so the use itself moves to the result and the caller's picture is left
    // empty.
    if (picture.bitmap()->decrypted())
        return std::move(picture);
    const auto chat = ChatManager::getCurrentChat();
    if (!chat || chat->imageKey().size() <= leastTiles)
        return {};
    return ImageUse(Crypter::decryptImage(*picture.bitmap(), chat->imageKey()));
}

// --- What the user sees meanwhile ---

void LightBoxLoad::onDecryptStart(const QString& url)
{
    if (!m_item || url != m_item->url)
        return;
    waitForSpinner();
    if (m_isSpinning)
        onWait(Lang::decrypting);
}

void LightBoxLoad::waitForSpinner()
{
    // With the earlier call cancelled, one call at most is pending, and its two seconds count from
    // the latest start.
    Delayed::cancel(bind<&LightBoxLoad::showSpinner>(this));
    Delayed::seconds(spinnerAfter, bind<&LightBoxLoad::showSpinner>(this));
}

void LightBoxLoad::showSpinner()
{
    m_isSpinning = true;
    onWait(Lang::loading);
}

void LightBoxLoad::endWaiting()
{
    Delayed::cancel(bind<&LightBoxLoad::showSpinner>(this));
    m_isSpinning = false;
    onWait(QString());
}
