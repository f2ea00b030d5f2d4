/*
 * Sends a chat picture in two steps, first a thumbnail and then the enciphered picture, and keeps
 * the JPEG with a record in the store so that a later run can go on with it. sendImage() prepares
 * both, onThumbStored() puts the server's answer into the record, and sendPicture() lines the
 * picture up for sendNext(), which lets one through at a time. An ordinary message is shown once
 * the thumbnail is stored, one for sale only after the whole picture is. Success, failure and
 * giving up all pass through onEnded(), which calls those who waited and starts the next picture.
 */
#include "sys/imageManager/ImageUploader.h"

#include "Config.h"
#include "platform/Blur.h"
#include "platform/PictureDecoder.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/UnsentRecords.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/photoGaleryManager/PhotoGaleryManager.h"
#include "sys/store/Store.h"
#include "sys/ws/WSClient.h"
#include "vo/ChatVO.h"

#include <QHash>

#include <algorithm>

namespace {
// The fraction is cut off: a finger size of 44 gives int(13.2) = 13.
int puzzleBlur() { return int(0.3 * Config::FINGER_SIZE()); }
constexpr int blurQuality = 2;

// By name: {chatUID, puzzleData}, once the thumbnail is on the server {file, mid}, and once that has the message, too,
// {isShown}. The picture itself is a value of its own.
UnsentRecords& unsentPictures()
{
    static auto* records = new UnsentRecords("unsentPictures");
    return *records;
}

QString keyOf(const QString& name) { return "unsentPicture" + name; }

void drop(const QString& name)
{
    unsentPictures().remove(name);
    Store::remove(keyOf(name));
}

// Null until the thumbnail is on the server.
QString uidIn(const QJsonObject& record) { return record["file"]["uid"].toString(); }

// The records of pictures for sale, whose messages the server does not have yet, by their `mid`.
constinit OfSession<QHash<qint64, QString>> offered;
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
    // A disposed image yields an empty JPEG, which sendImage() reports as a start followed by a
    // failure.
    const QByteArray jpeg = image->isDisposed() ? QByteArray() : jpegOf(*image);
    uploader->sendImage(image, jpeg);
    // Enciphering takes many frames.
    if (uploader->isUnderWay() && chatUID != PhotoGaleryManager::QUESTION)
        uploader->keep(jpeg);
}

std::vector<ImageUploader::Uploader> ImageUploader::getProcessingImages()
{
    auto images = underWay<ImageUploader>();
    std::erase_if(images, [](const Uploader& each) { return !each->isInOpenChat(); });
    return images;
}

void ImageUploader::sendImage(const std::shared_ptr<ImageBitmapData>& image, const QByteArray& jpeg)
{
    report(STATUS_START);
    if (jpeg.isEmpty())
        return fail();
    // Size and thumbnail are taken now, because the image gives back its use as soon as the
    // enciphering is done.
    m_size = image->rect().size();
    const auto thumb = makeThumb(*image);
    if (isForSale())
        Blur::apply(*thumb, puzzleBlur(), blurQuality);
    encipher(jpeg, [this, image, thumb](const QByteArray& bytes) {
        image->dispose();
        m_picture = bytes;
        sendThumb(*thumb);
    });
}

void ImageUploader::onPieceStored(qint64 sent)
{
    // Both parts count as one: with a thumbnail of 10,000 bytes and a picture of 90,000, the
    // picture's first 30,000 are reported as 40,000 of 100,000.
    const qint64 before = sending() == File::Thumb ? 0 : thumbSize();
    report(STATUS_PROGRESS, {.total = thumbSize() + m_picture.size(), .sent = before + sent});
}

void ImageUploader::onThumbStored(const QJsonObject& file)
{
    QJsonObject picture = file;
    picture["width"] = m_size.width();
    picture["height"] = m_size.height();
    if (!isKept())
        return sendPicture(picture);
    // The mid is stored before the message can go out, so that a resumed upload uses the same one.
    // The upload may have ended by the time the record is written, hence the check in the
    // callback.
    messageMid = WSClient::newMid();
    QJsonObject record = unsentPictures().value(m_keptName);
    record["file"] = picture;
    record["mid"] = messageMid;
    unsentPictures().set(m_keptName, record, [self = shared(this), picture] {
        if (self->isUnderWay())
            self->sendPicture(picture);
    });
}

void ImageUploader::sendPicture(const QJsonObject& description)
{
    // A description is what tells sendNext() that this picture is ready, so it must be set before
    // that call.
    m_description = description;
    // Who has removed the message on his other phone would see it again.
    if (!isForSale() && !unsentPictures().value(m_keptName)["isShown"].toBool())
        showMessage();
    sendNext();
}

// One after the other: on a slow line each of several would take as long as all of them.
void ImageUploader::sendNext()
{
    // This may start the picture of another uploader. Thumbnails being sent do not hold it up.
    const auto uploaders = underWay<ImageUploader>();
    const auto isSent = [](const Uploader& each) { return each->sending() == File::Picture; };
    const auto next
        = std::ranges::find_if(uploaders, [](const Uploader& each) { return !each->m_description.isEmpty(); });
    if (next != uploaders.end() && std::ranges::none_of(uploaders, isSent))
        (*next)->send(File::Picture, (*next)->m_picture);
}

void ImageUploader::showMessage()
{
    S_FILE_UPLOADED.invoke(shared(this), m_description);
    S_ON_FILE_UPLOAD_SUCCESS.invoke(shared(this), m_description);
}

void ImageUploader::onFileStored()
{
    // Comes before onEnded(), whose sendNext() must no longer see this picture as being sent.
    end();
    // Nobody is to pay for a picture that never came.
    if (isForSale()) {
        // Entered before the message goes out, since onMessageSettled() looks here for its mid.
        // Until then the record stays, so that a run broken off in between can still offer the
        // picture.
        offered().insert(messageMid, m_keptName);
        showMessage();
    } else {
        forget();
    }
    report(STATUS_COMPLETED);
    onEnded();
}

void ImageUploader::onFailed()
{
    // A failure is final: without the record no later run takes the picture up again.
    forget();
    FileUploader::onFailed();
    onEnded();
}

void ImageUploader::giveUp()
{
    end();
    forget();
    report(STATUS_UNWANTED);
    onEnded();
}

void ImageUploader::onEnded()
{
    callNext();
    sendNext();
}

// Calls next at once when no such upload is under way, otherwise when it ends, be it by failure or
// by giving up; the call says nothing of success. A waiting next also keeps onMessageRemoved()
// from breaking the upload off.
void ImageUploader::whenStored(const QString& uid, const Answer<>& next)
{
    for (const Uploader& each : underWay<ImageUploader>())
        if (each->m_thumbUID == uid)
            return each->m_next.push_back(next);
    next();
}

void ImageUploader::callNext()
{
    // The list is taken out first, so a callback that adds another does not disturb the loop, and
    // each runs once.
    for (const auto& next : std::exchange(m_next, {}))
        next();
}

// --- What outlives the run ---

void ImageUploader::keep(const QByteArray& jpeg)
{
    // This number serves only as a name; the message's mid is drawn later, in onThumbStored().
    m_keptName = QString::number(WSClient::newMid());
    // The store gives back JSON values, so the bytes go in as Base64 text, a third longer: 300,000
    // bytes become 400,000 characters.
    Store::save(keyOf(m_keptName), QString::fromLatin1(jpeg.toBase64()));
    unsentPictures().set(m_keptName, {{"chatUID", chatUID}, {"puzzleData", puzzleData}});
}

void ImageUploader::forget()
{
    if (isKept())
        drop(m_keptName);
}

void ImageUploader::resume()
{
    const auto goOn = [](const QString& name, const ChatManager::Chat& chat) {
        const auto uploader = make<ImageUploader>();
        uploader->m_keptName = name;
        uploader->chatUID = chat->uid();
        const QJsonObject kept = unsentPictures().value(name);
        uploader->puzzleData = kept["puzzleData"].toObject();
        // Set before anything is sent, so that whenStored() and onMessageRemoved() can find the
        // resumed upload by it.
        uploader->m_thumbUID = uidIn(kept);
        uploader->start(chat->getImageString());
        Store::load(keyOf(name), inThisSession([uploader](const QJsonValue& jpeg) {
            uploader->goOn(QByteArray::fromBase64(jpeg.toString().toLatin1()));
        }));
    };
    unsentPictures().resume(goOn, &drop);
}

// Goes on where the record ends. Without a file in it, the picture goes through sendImage() again,
// with the kept JPEG as it is. With one, the thumbnail is on the server already, and only the
// picture is enciphered and sent.
void ImageUploader::goOn(const QByteArray& jpeg)
{
    if (!isUnderWay())
        return;
    const QJsonObject kept = unsentPictures().value(m_keptName);
    if (!kept.contains("file"))
        return PictureDecoder::decode(
            jpeg, inThisSession([self = shared(this), jpeg](const std::shared_ptr<Pixels>& pixels) {
                if (pixels)
                    self->sendImage(make<ImageBitmapData>("ImageUploader.kept", pixels), jpeg);
                else
                    self->fail();
            }));
    report(STATUS_START);
    // The server takes the message once.
    messageMid = kept["mid"].toInteger();
    // Already has the width and height that onThumbStored() added.
    const QJsonObject file = kept["file"].toObject();
    encipher(jpeg, [this, file](const QByteArray& bytes) {
        m_picture = bytes;
        sendPicture(file);
    });
}

void ImageUploader::onMessageSettled(qint64 mid)
{
    // The name is empty for an unknown mid and for a picture that was not kept; either way there
    // is nothing to drop.
    if (const QString name = offered().take(mid); !name.isEmpty())
        drop(name);
    for (const Uploader& each : underWay<ImageUploader>()) {
        // A record that was forgotten must not be written anew, or a later run would take it up.
        if (each->messageMid != mid || !unsentPictures().contains(each->m_keptName))
            continue;
        QJsonObject record = unsentPictures().value(each->m_keptName);
        // After a resume sendPicture() reads this and does not show the message a second time.
        record["isShown"] = true;
        unsentPictures().set(each->m_keptName, record);
    }
}

void ImageUploader::onMessageRemoved(const QString& uid)
{
    // If somebody waits for its end, the upload runs on and only its record goes; otherwise it is
    // broken off.
    for (const Uploader& each : underWay<ImageUploader>())
        if (each->m_thumbUID == uid)
            each->m_next.empty() ? each->giveUp() : each->forget();
    unsentPictures().forEachLeft([uid](const QString& name) {
        if (uidIn(unsentPictures().value(name)) == uid)
            drop(name);
    });
}
