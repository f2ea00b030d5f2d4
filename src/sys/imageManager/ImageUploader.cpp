#include "sys/imageManager/ImageUploader.h"

#include "Config.h"
#include "platform/Blur.h"
#include "sys/imageManager/ImageBitmapData.h"

namespace {
int puzzleBlur() { return int(0.3 * Config::FINGER_SIZE()); }
constexpr int blurQuality = 2;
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
    S_FILE_UPLOADED.invoke(shared(this), picture);
    S_ON_FILE_UPLOAD_SUCCESS.invoke(shared(this), picture);

    send(File::Picture, m_picture);
}

void ImageUploader::onFileStored()
{
    end();
    report(STATUS_COMPLETED);
}
