#include "gui/lightbox/LightBoxLoad.h"

#include "gui/lightbox/LightBoxQueue.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/crypter/Crypter.h"
#include "sys/imageManager/ImageManager.h"
#include "vo/ChatVO.h"

namespace {
constexpr double retryAfter[] = {3, 10, 20};
constexpr double spinnerAfter = 2;
constexpr int leastTiles = 100; // shorter keys scramble nothing
}

bool LightBoxLoad::isInMemory(const QString& url) { return ImageManager::getImageFromCache(url) != nullptr; }

void LightBoxLoad::start(const std::shared_ptr<LightBoxItemVO>& item)
{
    cancel();
    m_item = item;
    NetworkManager::S_CONNECTION_CHANGED.add(bind<&LightBoxLoad::onConnectionChanged>(this));
    ImageManager::S_DECRYPT_START.add(bind<&LightBoxLoad::onDecryptStart>(this));
    waitForSpinner();
    load();
}

void LightBoxLoad::cancel()
{
    NetworkManager::S_CONNECTION_CHANGED.remove(bind<&LightBoxLoad::onConnectionChanged>(this));
    ImageManager::S_DECRYPT_START.remove(bind<&LightBoxLoad::onDecryptStart>(this));
    Delayed::cancel(bind<&LightBoxLoad::load>(this));
    if (m_item && m_isLoading)
        ImageManager::cancelLoad(m_item->url, bind<&LightBoxLoad::onLoaded>(this));
    m_item = nullptr;
    m_isLoading = false;
    m_hasFailed = false;
    m_retries = 0;
    endWaiting();
}

void LightBoxLoad::load()
{
    if (!NetworkManager::isConnected() && !isInMemory(m_item->url))
        return;
    m_isLoading = true;
    ImageManager::loadImage(m_item->url, bind<&LightBoxLoad::onLoaded>(this));
}

void LightBoxLoad::onLoaded(const QString& url, ImageUse& picture)
{
    if (!m_item || url != m_item->url)
        return;
    m_isLoading = false;
    onAnswer();
    if (m_item->crypt && !picture) {
        onFailed();
        return;
    }
    m_hasFailed = false;
    endWaiting();
    if (!m_item->crypt)
        onPicture(picture);
    else if (ImageUse readable = descrambled(picture))
        onPicture(readable);
}

ImageUse LightBoxLoad::descrambled(ImageUse& picture)
{
    if (picture.bitmap()->decrypted())
        return std::move(picture);
    const auto chat = ChatManager::getCurrentChat();
    if (!chat || chat->imageKey().size() <= leastTiles)
        return {};
    return ImageUse(Crypter::decryptImage(*picture.bitmap(), chat->imageKey()));
}

void LightBoxLoad::onFailed()
{
    m_hasFailed = true;
    if (m_retries < int(std::size(retryAfter)))
        Delayed::seconds(retryAfter[m_retries++], bind<&LightBoxLoad::load>(this));
}

void LightBoxLoad::onConnectionChanged()
{
    if (!NetworkManager::isConnected() || !m_hasFailed || m_isLoading)
        return;
    m_retries = 0;
    Delayed::cancel(bind<&LightBoxLoad::load>(this));
    load();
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
