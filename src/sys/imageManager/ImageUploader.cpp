#include "sys/imageManager/ImageUploader.h"

#include "Config.h"
#include "platform/Blur.h"
#include "sys/auth/inThisSession.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/photoGaleryManager/PhotoGaleryManager.h"
#include "sys/store/KeptRecords.h"
#include "sys/store/Store.h"
#include "sys/ws/WSClient.h"

namespace {
int puzzleBlur() { return int(0.3 * Config::FINGER_SIZE()); }
constexpr int blurQuality = 2;

// By name: {chatUID, puzzleData, width, height, thumbSize}, and once the thumbnail is on the server {file, mid}. The bytes
// of both lie in a file beside.
KeptRecords& unsentPictures()
{
    static auto* records = new KeptRecords("unsentPictures");
    return *records;
}

QString pathOf(const QString& name) { return Store::storeDirectory() + '/' + name + ".unsent"; }
}

void ImageUploader::uploadChatImage(const std::shared_ptr<ImageBitmapData>& image, const QString& chatUID,
    const QString&, const QString& imageKey, const QString& unicalID, const QJsonObject& puzzleData)
{
    if (!image)
        return;
    const auto uploader = make<ImageUploader>();
    uploader->chatUID = chatUID;
    uploader->m_unicalID = unicalID;
    uploader->puzzleData = puzzleData;
    uploader->start(imageKey);
    uploader->sendImage(image);
}

std::vector<ImageUploader::Uploader> ImageUploader::getProcessingImages()
{
    auto images = underWay<ImageUploader>();
    std::erase_if(images, [](const Uploader& each) { return !each->isInOpenChat(); });
    return images;
}

void ImageUploader::sendImage(const std::shared_ptr<ImageBitmapData>& image)
{
    report(STATUS_START);
    if (image->isDisposed()) {
        fail();
        return;
    }
    m_size = image->rect().size();
    const auto thumb = makeThumb(*image);
    if (!puzzleData.isEmpty())
        Blur::apply(*thumb, puzzleBlur(), blurQuality);
    encipher(*image, [this, image, thumb](const QByteArray& bytes) {
        image->dispose();
        m_picture = bytes;
        sendThumb(*thumb);
    });
}

void ImageUploader::onPieceStored(qint64 sent)
{
    const qint64 before = sending() == File::Thumb ? 0 : thumbSize();
    report(STATUS_PROGRESS, {.total = thumbSize() + m_picture.size(), .sent = before + sent});
}

void ImageUploader::onThumbStored(const QJsonObject& file)
{
    QJsonObject picture = file;
    picture["width"] = m_size.width();
    picture["height"] = m_size.height();
    if (!isKept())
        return showMessage(picture);
    messageMid = WSClient::newMid();
    keep({{"file", picture}, {"mid", messageMid}}, [self = shared(this), picture] {
        if (self->isUnderWay())
            self->showMessage(picture);
    });
}

void ImageUploader::showMessage(const QJsonObject& picture)
{
    S_FILE_UPLOADED.invoke(shared(this), picture);
    S_ON_FILE_UPLOAD_SUCCESS.invoke(shared(this), picture);

    send(File::Picture, m_picture);
}

void ImageUploader::onFailed()
{
    forget();
    FileUploader::onFailed();
}

// --- What outlives the run ---

void ImageUploader::onThumbEnciphered(const QByteArray& thumb)
{
    if (chatUID == PhotoGaleryManager::QUESTION)
        return;
    m_keptName = QString::number(WSClient::newMid());
    Store::saveFile(pathOf(m_keptName), thumb + m_picture,
        inThisSession([self = shared(this), size = thumb.size()](const QByteArray&, bool error) {
            if (!error && self->isUnderWay())
                self->keep({{"chatUID", self->chatUID}, {"puzzleData", self->puzzleData},
                    {"width", self->m_size.width()}, {"height", self->m_size.height()}, {"thumbSize", size}});
        }));
}

void ImageUploader::keep(const QJsonObject& more, const Answer<>& stored)
{
    QJsonObject record = unsentPictures().value(m_keptName);
    for (auto each = more.begin(); each != more.end(); ++each)
        record[each.key()] = each.value();
    unsentPictures().set(m_keptName, record, stored);
}

void ImageUploader::forget()
{
    if (!isKept())
        return;
    unsentPictures().remove(m_keptName);
    Store::removeFile(pathOf(m_keptName));
}

void ImageUploader::resume()
{
    unsentPictures().whenLoaded([] {
        const QJsonObject kept = unsentPictures().all();
        for (auto each = kept.begin(); each != kept.end(); ++each) {
            const auto running = underWay<ImageUploader>();
            const QString name = each.key();
            if (std::ranges::any_of(running, [&](const Uploader& one) { return one->m_keptName == name; }))
                continue;
            const auto uploader = make<ImageUploader>();
            uploader->m_keptName = name;
            uploader->start({});
            Store::loadFile(pathOf(name),
                inThisSession([uploader, record = each.value().toObject()](
                                  const QByteArray& bytes, bool error) { uploader->resume(record, error ? QByteArray() : bytes); }));
        }
    });
}

void ImageUploader::resume(const QJsonObject& kept, const QByteArray& bytes)
{
    const auto thumb = bytes.left(kept["thumbSize"].toInt());
    m_picture = bytes.mid(thumb.size());
    if (m_picture.isEmpty()) {
        end();
        return forget();
    }
    chatUID = kept["chatUID"].toString();
    puzzleData = kept["puzzleData"].toObject();
    m_size = {kept["width"].toInt(), kept["height"].toInt()};
    report(STATUS_START);
    if (!kept.contains("file"))
        return sendThumb(thumb);
    // The server takes the message once.
    messageMid = kept["mid"].toInteger();
    m_thumbUID = kept["file"]["uid"].toString();
    showMessage(kept["file"].toObject());
}

void ImageUploader::onFileStored()
{
    end();
    forget();
    report(STATUS_COMPLETED);
}
