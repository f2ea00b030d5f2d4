#include "sys/imageManager/ImageLoader.h"

#include "Config.h"
#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "platform/HttpClient.h"
#include "platform/PictureDecoder.h"
#include "sys/crypter/ImageCrypter.h"
#include "sys/crypter/ImageCrypterOld.h"
#include "sys/echo/echo.h"
#include "sys/imageManager/ImageSaver.h"
#include "sys/imageManager/LocalAvatars.h"
#include "sys/store/Store.h"
#include "utils/Convert.h"
#include "utils/Digest.h"
#include "utils/Urls.h"
#include "vo/users/AvatarUrls.h"

#include <QFile>

#include <algorithm>

namespace {
constexpr qint64 largestFile = 32 * 1024 * 1024; // bytes

// What the image server sends instead of an error.
bool isErrorPicture(const Pixels& picture, qsizetype encodedSize)
{
    return picture.width() == 24 && picture.height() == 24 && (encodedSize == 330 || encodedSize == 324);
}

QString secured(const QString& url)
{
    return AvatarUrls::secured(AvatarUrls::secured(url), Config::URL_PHP_CORE_SERVER());
}

// No proxy on the way answers from its memory.
QString unique(const QString& url)
{
    static qint64 number = Clock::unixMilliseconds();
    return url + (url.contains('?') ? '&' : '?') + "rand=" + QString::number(number++);
}
}

QString ImageLoader::plainUrl(const QString& url)
{
    return url.section(QLatin1String(ImageCrypterOld::imageKeyFlag), 0, 0);
}

void ImageLoader::construct()
{
    // What was asked for in an ended session is shown, but not kept.
    if (Store::isClearing())
        m_saveToDisk = false;
    if (m_saveToDisk)
        Store::S_CLEARING.add(bind<&ImageLoader::onStoreClearing>(this));
}

void ImageLoader::endRun()
{
    m_isRunning = false;
    Store::S_CLEARING.remove(bind<&ImageLoader::onStoreClearing>(this));
}

bool ImageLoader::load(const QString& url, const ImageManager::Loaded& callback, bool fromLocalStoreOnly)
{
    m_originUrl = url;
    m_url = plainUrl(url);
    m_cryptKey = url.section(QLatin1String(ImageCrypterOld::imageKeyFlag), 1, 1);
    m_fileName = Digest::md5(m_url) + ".bmd";
    m_isLocalOnly = fromLocalStoreOnly;
    m_isRunning = true;
    m_self = shared(this);
    addCallback(callback);

    if (LocalAvatars::isLocal(url)) {
        finish(LocalAvatars::getAvatar(url));
        return true;
    }
    if (takeFromSaver() || takeFromDisk())
        return true;
    if (fromLocalStoreOnly) {
        stopLoading();
        return false;
    }
    download();
    return true;
}

void ImageLoader::addCallback(const ImageManager::Loaded& callback)
{
    if (callback && !hasCallback(callback))
        m_callbacks.push_back(callback);
}

bool ImageLoader::hasCallback(const ImageManager::Loaded& callback) const
{
    return std::find(m_callbacks.begin(), m_callbacks.end(), callback) != m_callbacks.end();
}

void ImageLoader::cancelLoad(const ImageManager::Loaded& callback) { std::erase(m_callbacks, callback); }

void ImageLoader::stopLoading()
{
    HttpClient::cancel(m_request);
    endRun();
    m_callbacks.clear();
    m_result.release();
    m_self.reset();
}

bool ImageLoader::takeFromSaver()
{
    const ImageSaver::Item item = ImageSaver::getItemInSaveProcess(m_fileName);
    if (!item.imageData.isEmpty())
        onEncipheredFile(item.imageData);
    else if (item.bitmap && !item.bitmap->isDisposed())
        finish(item.bitmap);
    else
        return false;
    return true;
}

bool ImageLoader::takeFromDisk()
{
    if (Store::isClearing())
        return false;
    for (const QString& prefix : {QString(ImageSaver::JPEG_PRREFIX), QString(ImageSaver::PREFIX), QString()}) {
        const QString path = Store::storeDirectory() + '/' + prefix + m_fileName;
        if (!QFile::exists(path))
            continue;
        Store::loadFile(path, [this, self = shared(this), prefix](const QByteArray& file) {
            if (!m_isRunning)
                return;
            if (prefix == ImageSaver::JPEG_PRREFIX)
                onEncipheredFile(file);
            else
                onPixelRecord(prefix, file);
        });
        return true;
    }
    return false;
}

void ImageLoader::onPixelRecord(const QString& prefix, const QByteArray& record)
{
    PictureDecoder::fromRecord(record, ImageSaver::longestStoredSide,
        [this, self = shared(this), prefix, size = record.size()](const std::shared_ptr<Pixels>& pixels) {
            if (!m_isRunning)
                return;
            if (!pixels) {
                onDamaged(size);
                return;
            }
            const auto bitmap = make<ImageBitmapData>(ImageSaves::READ_BACK + m_url, pixels, false);
            if (prefix == ImageSaver::PREFIX)
                bitmap->setDecryptionStatus();
            finish(bitmap);
        });
}

void ImageLoader::onEncipheredFile(const QByteArray& file)
{
    if (file.endsWith(ImageCrypterOld::getJpegXORFlag()))
        decipher(file);
    else
        onDamaged(file.size());
}

void ImageLoader::onDamaged(qsizetype size)
{
    echo("ImageLoader", "onLocalFileLoaded",
        "Image from store loaded, but damaged! Load image from server! " + QString::number(size));
    if (m_isLocalOnly)
        finish(nullptr);
    else
        download();
}

void ImageLoader::download()
{
    // Addresses come from other people: they must not open files of this device.
    if (!Urls::isWeb(m_url)) {
        finish(nullptr);
        return;
    }
    const QString address = unique(AvatarUrls::viaBank(secured(m_url)));
    echo("ImageLoader", "doLoad", Urls::forLog(address));
    const HttpClient::Request request {
        .url = address,
        .progress = bind<&ImageLoader::onProgress>(this),
        .isTransfer = true,
        .largestReply = largestFile,
    };
    m_request = HttpClient::send(request, [this, self = shared(this)](const HttpClient::Reply& reply) {
        if (reply.isGood()) {
            onDownloaded(reply.body);
            return;
        }
        echo("ImageLoader", "onIOError",
            "Image not loaded -> IO ->" + Urls::forLog(m_url) + " > " + QString::number(reply.status));
        finish(nullptr);
    });
}

void ImageLoader::onProgress(qint64 loaded, qint64 total)
{
    ImageManager::S_LOAD_PROGRESS.invoke(m_url, total > 0 ? int(Convert::roundHalfUp(100.0 * loaded / total)) : 0);
}

void ImageLoader::onDownloaded(const QByteArray& reply)
{
    if (m_cryptKey.isEmpty() || !reply.endsWith(ImageCrypterOld::getJpegXORFlag())) {
        decode(reply);
        return;
    }
    decipher(reply);
    if (m_saveToDisk)
        ImageSaver::saveJPEGImageData(m_fileName, reply, m_originUrl);
}

void ImageLoader::decipher(const QByteArray& file)
{
    if (m_cryptKey.isEmpty()) {
        finish(nullptr);
        return;
    }
    ImageManager::S_DECRYPT_START.invoke(m_originUrl);
    m_decrypted = true;
    ImageCrypter::decrypt(file.chopped(ImageCrypterOld::getJpegXORFlag().size()), m_cryptKey,
        [this, self = shared(this)](const QByteArray& bytes) { decode(bytes); });
}

void ImageLoader::decode(const QByteArray& bytes)
{
    PictureDecoder::decode(
        bytes, [this, self = shared(this), size = bytes.size()](const std::shared_ptr<Pixels>& pixels) {
            if (!m_isRunning)
                return;
            if (!pixels || isErrorPicture(*pixels, size)) {
                finish(nullptr);
                return;
            }
            const auto bitmap = make<ImageBitmapData>(m_url, pixels);
            if (m_decrypted)
                bitmap->setDecryptionStatus();
            else if (m_saveToDisk)
                ImageSaver::saveImage(m_fileName, bitmap, m_originUrl);
            finish(bitmap);
        });
}

void ImageLoader::finish(const std::shared_ptr<ImageBitmapData>& bitmap)
{
    endRun();
    m_ready(*this, bitmap);
    if (!existCallbacks()) {
        m_self.reset();
        return;
    }
    m_result = ImageUse(bitmap);
    Delayed::frames(1, bind<&ImageLoader::answerNext>(this));
}

void ImageLoader::answerNext()
{
    while (existCallbacks() && !m_callbacks.front())
        m_callbacks.pop_front();
    if (!existCallbacks()) {
        stopLoading();
        return;
    }
    const ImageManager::Loaded callback = std::move(m_callbacks.front());
    m_callbacks.pop_front();
    Delayed::frames(1, bind<&ImageLoader::answerNext>(this));
    ImageUse use = m_result ? ImageUse(m_result.bitmap()) : ImageUse();
    callback(m_originUrl, use, bool(use));
}
