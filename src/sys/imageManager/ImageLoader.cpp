/*
 * Brings one picture from the nearest place that has it: local avatars, the saver's queue, the
 * disk, then the network. Enciphered files pass through decipher(), decode() and onDecoded(),
 * plain downloads skip the first step, and pixel records from the disk have a shorter way of their
 * own. A damaged copy on the disk leads back to download() unless only the device may be asked.
 * finish() stops the loader before it answers, and the disk and decoding callbacks check m_isOver,
 * which stop() sets.
 */
#include "sys/imageManager/ImageLoader.h"

#include "Config.h"
#include "platform/Clock.h"
#include "platform/HttpClient.h"
#include "platform/PictureDecoder.h"
#include "platform/Reachability.h"
#include "platform/pictureFormat.h"
#include "sys/auth/OfSession.h"
#include "sys/crypter/ImageCrypter.h"
#include "sys/crypter/ImageCrypterOld.h"
#include "sys/echo/echo.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/imageManager/ImageSaver.h"
#include "sys/imageManager/LocalAvatars.h"
#include "sys/imageManager/PixelRecords.h"
#include "sys/store/Store.h"
#include "utils/Convert.h"
#include "utils/Digest.h"
#include "utils/Json.h"
#include "utils/Urls.h"
#include "vo/users/AvatarUrls.h"

#include <QFile>
#include <QHash>

#include <algorithm>
#include <cctype>

namespace {
constexpr qint64 largestFile = 32 * 1024 * 1024; // bytes
constexpr qint64 longestText = 256 * 1024; // that the server or somebody on the way sends in place of a picture
constexpr int mostTries = 3;

// How often an address has brought what can't be read. Strangers' pictures must not be fetched for ever.
constinit OfSession<QHash<QString, int>> unreadable;

// What the image server sends instead of an error.
bool isErrorPicture(const Pixels& picture, qsizetype encodedSize)
{
    return picture.width() == 24 && picture.height() == 24 && (encodedSize == 330 || encodedSize == 324);
}

// The API says no in words.
bool isRefusal(const QByteArray& reply)
{
    return reply.startsWith('{') && reply.size() <= longestText
        && Convert::truthy(Json::parse(QString::fromUtf8(reply))["status"]["error"]);
}

// Nothing yet, or a page from somebody on the way, such as a hotel's login. Pictures begin with other signs than texts.
bool isText(const QByteArray& reply)
{
    constexpr int fewSigns = 32;
    // An empty reply counts as text. A PNG has the control sign 0x1A among its first eight bytes,
    // so it does not.
    return reply.size() <= longestText && std::ranges::none_of(reply.left(fewSigns), [](char sign) {
        return quint8(sign) < 0x20 && !std::isspace(quint8(sign));
    });
}

// Whatever the connection says. A photo may hold a small one that is whole.
bool isCutOff(const QByteArray& picture)
{
    // A PNG ends with an IEND chunk, a JPEG with FF D9. A photo with a small one inside has two
    // starts, so a single end means that the rest is missing.
    const QByteArray format = pictureFormat(picture);
    return (format == "png" && !picture.contains("IEND"))
        || (format == "jpeg" && picture.count("\xFF\xD9") < picture.count("\xFF\xD8\xFF"));
}

QString secured(const QString& url)
{
    return AvatarUrls::secured(AvatarUrls::secured(url), Config::URL_PHP_CORE_SERVER());
}

// No proxy on the way answers from its memory.
QString unique(const QString& url)
{
    // Starting from the clock keeps numbers of an earlier run from coming back. An address with a
    // query gets &rand=, one without gets ?rand=.
    static qint64 number = Clock::unixMilliseconds();
    return url + (url.contains('?') ? '&' : '?') + "rand=" + QString::number(number++);
}
}

QString ImageLoader::plainUrl(const QString& url)
{
    return url.section(QLatin1String(ImageCrypterOld::imageKeyFlag), 0, 0);
}

// What follows the flag in the address is the key. The file name is made from m_url, so the key
// does not change it, and m_url has to be declared before m_fileName.
ImageLoader::ImageLoader(const Wanted& wanted, const Ready& ready)
    : m_wanted(wanted)
    , m_ready(ready)
    , m_url(plainUrl(wanted.url))
    , m_cryptKey(wanted.url.section(QLatin1String(ImageCrypterOld::imageKeyFlag), 1, 1))
    , m_fileName(Digest::md5(m_url) + ".bmd")
{
}

void ImageLoader::construct()
{
    // What was asked for in an ended session is shown, but not kept.
    if (Store::isClearing())
        m_wanted.saveToDisk = false;
    if (m_wanted.saveToDisk)
        Store::S_CLEARING.add(bind<&ImageLoader::onStoreClearing>(this));
}

// True means that m_ready answers unless stop() comes first, perhaps even before load() returns.
// False means that only the device was to be asked and has nothing, and then no answer comes.
bool ImageLoader::load()
{
    if (LocalAvatars::isLocal(m_url)) {
        finish(Outcome::Picture, LocalAvatars::getAvatar(m_url));
        return true;
    }
    if (takeFromSaver() || takeFromDisk())
        return true;
    if (!m_wanted.isLocalOnly)
        download();
    return !m_wanted.isLocalOnly;
}

void ImageLoader::stop()
{
    *m_isOver = true;
    HttpClient::cancel(m_request);
    Store::S_CLEARING.remove(bind<&ImageLoader::onStoreClearing>(this));
}

void ImageLoader::finish(Outcome outcome, const std::shared_ptr<ImageBitmapData>& bitmap)
{
    stop();
    m_ready(outcome, bitmap);
}

// --- What lies on the device ---

bool ImageLoader::takeFromSaver()
{
    // A picture still being written may not be whole on the disk yet, so the saver's queue is
    // asked first.
    const ImageSaver::Item item = ImageSaver::getItemInSaveProcess(m_fileName);
    if (!item.imageData.isEmpty())
        onEncipheredFile(item.imageData);
    else if (item.bitmap && !item.bitmap->isDisposed())
        finish(Outcome::Picture, item.bitmap);
    else
        return false;
    return true;
}

QString ImageLoader::pathOf(const QString& prefix) const { return Store::storeDirectory() + '/' + prefix + m_fileName; }

bool ImageLoader::takeFromDisk()
{
    if (Store::isClearing())
        return false;
    // The first file that exists is the only one read: if it is damaged, the next prefix is not
    // tried.
    for (const QString& prefix : {QString(ImageSaver::JPEG_PRREFIX), QString(ImageSaver::PREFIX), QString()}) {
        const QString path = pathOf(prefix);
        if (!QFile::exists(path))
            continue;
        Store::loadFile(path, [this, self = shared(this), prefix](const QByteArray& file) {
            if (*m_isOver)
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
            if (*m_isOver)
                return;
            // A stored preview counts as damaged, so that the whole picture is fetched in its
            // place.
            if (!pixels || isPreview(*pixels)) {
                onDamaged(size);
                return;
            }
            const auto bitmap = make<ImageBitmapData>(ImageSaves::READ_BACK + m_url, pixels, false);
            // Marks the pixels of such a record as descrambled, so that decrypt() leaves them
            // alone.
            if (prefix == ImageSaver::PREFIX)
                bitmap->setDecryptionStatus();
            PixelRecords::onRead(pathOf(prefix));
            finish(Outcome::Picture, bitmap);
        });
}

void ImageLoader::onEncipheredFile(const QByteArray& file)
{
    // Set for bytes from the saver's queue as well. onDecoded() then neither saves them again nor
    // blames the address if they can't be read.
    m_isFromDisk = true;
    if (file.endsWith(ImageCrypterOld::getJpegXORFlag()))
        decipher(file);
    else
        onDamaged(file.size());
}

void ImageLoader::onDamaged(qsizetype size)
{
    echo("ImageLoader", "onLocalFileLoaded",
        "Image from store loaded, but damaged! Load image from server! " + QString::number(size));
    // Both are reset so that the download counts as new: a leftover m_enciphered would have a
    // plain picture marked as decrypted and the old bytes saved.
    m_isFromDisk = false;
    m_enciphered.clear();
    if (m_wanted.isLocalOnly)
        finish(Outcome::Broken);
    else
        download();
}

// --- What the network has ---

void ImageLoader::download()
{
    // Addresses come from other people: they must not open files of this device.
    if (!Urls::isWeb(m_url) || unreadable().value(m_wanted.url) >= mostTries) {
        finish(Outcome::Broken);
        return;
    }
    // The next connection asks.
    if (!Reachability::hasNetwork()) {
        finish(Outcome::Failed);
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
        // 404 is a refusal, 503 a failure. A file over the limit goes before both and is not asked
        // for again in this session.
        const bool isRefused = reply.status >= 400 && reply.status < 500;
        if (m_isTooLarge)
            onUnreadable(false);
        else
            finish(isRefused ? Outcome::Refused : Outcome::Failed);
    });
}

void ImageLoader::onProgress(qint64 loaded, qint64 total)
{
    m_isTooLarge = std::max(loaded, total) > largestFile;
    ImageManager::S_LOAD_PROGRESS.invoke(m_url, total > 0 ? int(Convert::roundHalfUp(100.0 * loaded / total)) : 0);
}

void ImageLoader::onDownloaded(const QByteArray& reply)
{
    if (isRefusal(reply))
        finish(Outcome::Refused);
    else if (reply.endsWith(ImageCrypterOld::getJpegXORFlag()))
        decipher(reply);
    else
        decode(reply);
}

void ImageLoader::decipher(const QByteArray& file)
{
    // The bank alone keeps enciphered pictures. An address of other people may end in a key, too.
    if (m_cryptKey.isEmpty() || !AvatarUrls::isBanks(secured(m_url))) {
        onUnreadable(false);
        return;
    }
    ImageManager::S_DECRYPT_START.invoke(m_wanted.url);
    // Kept with its mark: save() writes it as it came, and onEncipheredFile() looks for the mark
    // when it is read back.
    m_enciphered = file;
    ImageCrypter::decrypt(file.chopped(ImageCrypterOld::getJpegXORFlag().size()), m_cryptKey,
        [this, self = shared(this)](const QByteArray& bytes) { decode(bytes); });
}

// All but the one in the viewer are seen small, and many at once.
void ImageLoader::decode(const QByteArray& bytes)
{
    const auto onPixels = [this, self = shared(this), bytes](const std::shared_ptr<Pixels>& pixels) {
        if (!*m_isOver)
            onDecoded(pixels, bytes);
    };
    PictureWish wish {.isOver = m_isOver};
    if (!m_wanted.isWhole || m_cryptKey.isEmpty())
        wish.longestSide = ImageSaver::longestStoredSide;
    PictureDecoder::decode(bytes, onPixels, wish);
}

void ImageLoader::onDecoded(const std::shared_ptr<Pixels>& pixels, const QByteArray& bytes)
{
    const bool isWhole = pixels && !isPreview(*pixels);
    // Asked before onNoPicture(), so that a bad copy on the disk does not use up the tries of its
    // address.
    if (m_isFromDisk && !isWhole)
        return onDamaged(bytes.size());
    if (!pixels)
        return onNoPicture(bytes);
    if (isErrorPicture(*pixels, bytes.size()))
        return finish(Outcome::Refused);
    const auto bitmap = make<ImageBitmapData>(m_url, pixels);
    if (!m_enciphered.isEmpty())
        bitmap->setDecryptionStatus();
    // Previews are not stored, so the whole picture is asked for next time. Saving comes before
    // finish(), after which the receiver may free the bitmap.
    if (isWhole && m_wanted.saveToDisk && !m_isFromDisk)
        save(bitmap);
    finish(isWhole ? Outcome::Picture : Outcome::Preview, bitmap);
}

// An enciphered file has its mark at the end: without it, it was cut off.
void ImageLoader::onNoPicture(const QByteArray& bytes)
{
    const bool hasMark = !m_enciphered.isEmpty();
    // Text without the mark is a passing failure and uses up no try. Other bytes without the mark
    // count as cut off if there is a key; with the mark the file came whole, and another try would
    // bring the same.
    if (!hasMark && isText(bytes))
        finish(Outcome::Failed);
    else
        onUnreadable(!hasMark && (!m_cryptKey.isEmpty() || isCutOff(bytes)));
}

void ImageLoader::onUnreadable(bool wasCutOff)
{
    int& tries = unreadable()[m_wanted.url];
    // Cut-off files count 1, 2, 3 and are Broken at the third. Anything else jumps to 3 and is
    // Broken at once.
    tries = wasCutOff ? tries + 1 : mostTries;
    finish(tries < mostTries ? Outcome::Failed : Outcome::Broken);
}

bool ImageLoader::isPreview(const Pixels& picture) const
{
    const QSize size = picture.rect().size();
    // With no size known nothing counts as a preview, nor does a picture of the wanted size, even
    // if it is as small as a thumbnail.
    if (m_wanted.size.isEmpty() || size == m_wanted.size)
        return false;
    const auto thumb = ImageManager::thumbOf(m_wanted.size);
    return size == QSize(thumb.width, thumb.height);
}

void ImageLoader::save(const std::shared_ptr<ImageBitmapData>& bitmap)
{
    // What came enciphered is also stored so, from the bytes in m_enciphered and not from the
    // bitmap.
    if (m_enciphered.isEmpty())
        ImageSaver::saveImage(m_fileName, bitmap, m_wanted.url);
    else
        ImageSaver::saveJPEGImageData(m_fileName, m_enciphered, m_wanted.url);
}
