/*
 * Sends video messages in two steps, first the preview picture and then the video. uploadVideo()
 * starts with the preview; once that is stored, onThumbStored() shows the message and sendVideo()
 * follows as soon as the phone has the file ready. onFileStored() and finish() end it. Progress is
 * kept in `unsentVideos` under the message's mid, from which resume() goes on in a later run,
 * while resendVideo() repeats only the second step for a message that is already shown. The chat
 * knows the message by the negative mid.
 */
#include "sys/video/VideoUploader.h"

#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "platform/Files.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/UnsentRecords.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/ws/WSClient.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/chat/ForThisDevice.h"
#include "vo/chat/VideoMessageVO.h"

#include <QFile>

#include <cmath>

namespace {
constexpr double countSeconds = 0.3;
constexpr double wholeCircle = 360;

// Media that the user gave up before the phone had them ready: they come all the same.
QStringList& unwanted()
{
    static auto* ids = new QStringList;
    return *ids;
}

// By the `mid` of the message, until the server has that: how far the video is, and {chatUID, id, path, thumb,
// thumbUID}
UnsentRecords& unsentVideos()
{
    static auto* records = new UnsentRecords("unsentVideos");
    return *records;
}

void dropVideo(const QString& name)
{
    const QJsonObject kept = unsentVideos().value(name);
    // Deletes only copies: a path that equals localResource is the video that the chat plays.
    for (const char* copy : {"path", "thumb"})
        if (const QString path = kept[QLatin1String(copy)].toString();
            !path.isEmpty() && path != kept["localResource"].toString())
            NativeExtensionController::removeFile(path);
    unsentVideos().remove(name);
}
}

void VideoUploader::uploadVideo(
    const Media& video, const QString& chatUID, const QString&, const QString& imageKey, const QString& unicalID)
{
    // A further call with the same id brings the finished file. If the preview is already stored,
    // the video can go now; otherwise onThumbStored() finds the path and sends it.
    for (const Uploader& running : underWay<VideoUploader>()) {
        if (running->m_video->id != video->id)
            continue;
        running->take(*video);
        running->keep();
        if (!running->m_thumbUID.isNull())
            running->sendVideo();
        return;
    }
    // The late file of a video that was given up is swallowed once. A call without a path clears
    // the mark too, but starts an upload.
    if (unwanted().removeOne(video->id) && !video->path.isEmpty())
        return;
    const auto uploader = make<VideoUploader>();
    uploader->chatUID = chatUID;
    uploader->m_unicalID = unicalID;
    uploader->m_video->id = video->id;
    uploader->m_video->thumb = video->thumb;
    uploader->take(*video);
    // Needed before keep(), which names the record by it.
    uploader->m_mid = WSClient::newMid();
    uploader->start(imageKey);
    uploader->keep();
    uploader->sendPreview();
}

std::vector<VideoUploader::Uploader> VideoUploader::getProcessingVideos()
{
    auto videos = underWay<VideoUploader>();
    // Once its preview is stored, a video has a message of its own in the chat and no longer
    // belongs here.
    std::erase_if(videos, [](const Uploader& each) { return !each->isInOpenChat() || !each->m_thumbUID.isNull(); });
    return videos;
}

VideoUploader::Uploader VideoUploader::getUploaderByMessageId(double messageId)
{
    for (const Uploader& each : underWay<VideoUploader>())
        if (each->messageID == messageId)
            return each;
    return nullptr;
}

bool VideoUploader::existUploaderWithId(double messageId) { return getUploaderByMessageId(messageId) != nullptr; }

void VideoUploader::cancelUploadVideo(double messageId)
{
    const Uploader uploader = getUploaderByMessageId(messageId);
    if (!uploader)
        return;
    uploader->giveUp();
    uploader->m_video->rejected = true;
    uploader->showState();
}

void VideoUploader::giveUp()
{
    end();
    unsentVideos().remove(QString::number(m_mid));
    // The phone is still preparing the file. uploadVideo() must know the id to ignore it when it
    // comes.
    if (m_video->path.isEmpty())
        unwanted() += m_video->id;
}

void VideoUploader::resendVideo(const std::shared_ptr<ChatMessageVO>& message)
{
    const auto payload = message->systemMessageVO();
    const auto video = payload ? payload->videoVO() : nullptr;
    // A message that is still being sent must not get a second uploader.
    if (!video || existUploaderWithId(message->id()))
        return;
    const auto uploader = make<VideoUploader>();
    uploader->chatUID = message->chatUID();
    uploader->messageID = message->id();
    // Turns the id back into the mid: message -17 belongs to record 17, which is then overwritten
    // rather than doubled.
    uploader->m_mid = -qint64(message->id());
    uploader->m_thumbUID = video->thumbUID;

    MediaFileData& media = *uploader->m_video;
    static_cast<SentVideo&>(media) = video->unsent();
    media.type = MediaFileData::MEDIA_TYPE_VIDEO;
    media.id = QString::number(Clock::unixMilliseconds());
    media.setName(video->title);
    // Sends the original itself. As both paths are equal, removeFiles() will not delete it.
    media.path = media.localResource;
    uploader->start({});
    uploader->keep();
    uploader->showState();
    uploader->sendVideo();
}

// --- What outlives the run ---

void VideoUploader::keep(const Answer<>& stored)
{
    QJsonObject record = m_video->toJson();
    const QJsonObject more {{"chatUID", chatUID}, {"id", m_video->id}, {"path", m_video->path},
        {"thumb", m_video->thumb}, {"thumbUID", m_thumbUID}};
    // Adds what the video's own JSON may lack. On equal keys these values win. goOn() reads the
    // same names.
    for (auto each = more.begin(); each != more.end(); ++each)
        record[each.key()] = each.value();
    unsentVideos().set(QString::number(m_mid), record, stored);
}

void VideoUploader::forget(qint64 mid)
{
    cancelUploadVideo(-double(mid)); // the user has removed the message
    // Cancelling has removed the record only if an uploader was found. This covers a video that is
    // not being sent now, and one whose message was not shown yet.
    if (const QString name = QString::number(mid); unsentVideos().contains(name))
        unsentVideos().remove(name);
}

bool VideoUploader::isKept(double messageId) { return unsentVideos().mayContain(QString::number(-qint64(messageId))); }

void VideoUploader::dropGivenUp(const std::shared_ptr<ChatVO>& chat)
{
    const auto isGivenUp = [=](const std::shared_ptr<ChatMessageVO>& message) {
        return message && forThisDevice(*message, *chat) == ForThisDevice::Video && !existUploaderWithId(message->id())
            && !isKept(message->id());
    };
    // Waits for the store: before that, videos that are only waiting to be resumed could look
    // given up and lose their messages.
    unsentVideos().whenLoaded(inThisSession([=] {
        // A copy, since removing messages changes the chat's own list.
        auto messages = chat->messages();
        messages.push_back(chat->messageVO()); // of a chat that is not open there is no other
        for (const auto& message : messages)
            if (isGivenUp(message))
                ChatManager::removeMessage(message);
    }));
}

void VideoUploader::resume()
{
    const auto goOn = [](const QString& name, const ChatManager::Chat& chat) {
        const auto uploader = make<VideoUploader>();
        uploader->m_mid = name.toLongLong();
        uploader->chatUID = chat->uid();
        uploader->start(chat->getImageString());
        uploader->goOn(unsentVideos().value(name));
    };
    unsentVideos().resume(goOn, &dropVideo);
}

void VideoUploader::goOn(const QJsonObject& kept)
{
    // The fields of the message come back first, then those that keep() added for this device.
    static_cast<SentVideo&>(*m_video) = SentVideo::fromJson(kept).unsent();
    m_video->type = MediaFileData::MEDIA_TYPE_VIDEO;
    m_video->id = kept["id"].toString();
    m_video->thumb = kept["thumb"].toString();
    m_video->path = kept["path"].toString();
    if (!QFile::exists(m_video->path)) // a copy for the upload
        m_video->path = m_video->localResource;
    const QString thumbUID = kept["thumbUID"].toString();
    // Three places to go on from: without a thumbUID the preview is sent again, with one only the
    // video, and if that was loaded too, only the end is announced. m_thumbUID stays null in the
    // first case, because other methods test it with isNull().
    if (thumbUID.isEmpty())
        return sendPreview();
    m_thumbUID = thumbUID;
    showMessage();
    if (kept["loaded"] == true)
        finish();
    else
        sendVideo();
}

void VideoUploader::take(const MediaFileData& video)
{
    m_video->path = video.path;
    m_video->duration = video.duration;
    // The first localResource stays, while path is replaced by each call.
    if (m_video->localResource.isEmpty())
        m_video->localResource = video.localResource;
}

void VideoUploader::sendPreview()
{
    report(STATUS_START);
    const auto preview = Pixels::decode(Files::read(m_video->thumb).value_or(QByteArray()));
    if (!preview) {
        fail();
        return;
    }
    const auto thumb = makeThumb(*preview);
    m_video->thumbWidth = thumb->width();
    m_video->thumbHeight = thumb->height();
    sendThumb(*thumb);
}

void VideoUploader::onThumbStored(const QJsonObject&)
{
    report(STATUS_COMPLETED);
    // Writes the thumbUID into the record, so a later run need not send the preview again.
    keep();
    showMessage();
    // Runs until sendVideo() cancels it. With a path that is at once, otherwise when uploadVideo()
    // brings the file.
    Delayed::seconds(countSeconds, bind<&VideoUploader::countUp>(this));
    if (!m_video->path.isEmpty())
        sendVideo();
}

void VideoUploader::showMessage()
{
    m_video->thumbUID = m_thumbUID;
    // Only from here on can showState() report anything and the message be found by its id.
    messageID = -double(m_mid);
    S_FILE_UPLOADED.invoke(shared(this), m_video);
}

void VideoUploader::sendVideo()
{
    // Does nothing if the upload has ended or the video is already on its way.
    if (!isUnderWay() || sending() == File::Video)
        return;
    Delayed::cancel(bind<&VideoUploader::countUp>(this));
    const auto file = std::make_shared<QFile>(m_video->path);
    const bool isMissing = !file->open(QIODevice::ReadOnly) || file->size() == 0;
    // Signals only a change. A missing file marks the message but does not end the upload, and a
    // later call that finds the file clears the mark.
    if (m_video->error != isMissing) {
        m_video->error = isMissing;
        showState();
    }
    // The phone may still bring it.
    if (!isMissing)
        send(File::Video, file);
}

// Lets the message turn its ring while there is nothing to send yet.
void VideoUploader::countUp()
{
    if (!isUnderWay())
        return;
    ++m_video->encodeProgress;
    showState();
    Delayed::seconds(countSeconds, bind<&VideoUploader::countUp>(this));
}

void VideoUploader::showState()
{
    if (!std::isnan(messageID))
        S_FILE_UPLOADED_PROGRESS.invoke(shared(this), m_video);
}

void VideoUploader::onPieceStored(qint64 sent)
{
    if (sending() == File::Thumb) {
        report(STATUS_PROGRESS, {.total = thumbSize(), .sent = sent});
        return;
    }
    // An angle for the ring. With 45 of 90 bytes sent and a preview of 10 it is 45 * 360 / 100 =
    // 162 degrees. The preview counts in the total.
    m_video->percent = double(sent) * wholeCircle / double(sendingSize() + thumbSize());
    showState();
}

void VideoUploader::onFileStored()
{
    m_video->size = quint32(sendingSize());
    // Set before keep(), so that the record says so. The copies are removed only when that record
    // is stored: if the run ended in between, the next one would look for a file that is gone.
    m_video->loaded = true;
    keep(answerTo<&VideoUploader::removeFiles>(this));
    finish();
}

// Also called by goOn() for a video that was loaded in an earlier run. The record stays, since the
// server may not have the message yet.
void VideoUploader::finish()
{
    end();
    m_video->percent = 100;
    m_video->loaded = true;
    S_FILE_UPLOADED_FINISH.invoke(shared(this), m_video);
}

void VideoUploader::onFailed()
{
    // Without a stored preview there is no message to show the error on, so the record goes and
    // the base class handles the failure. Later the message stays, marked, and its record allows
    // another attempt.
    if (m_thumbUID.isNull()) {
        forget(m_mid);
        FileUploader::onFailed();
        return;
    }
    m_video->error = true;
    showState();
}

// An iPhone makes copies for the upload alone. The chat plays its own.
void VideoUploader::removeFiles()
{
    for (const QString& path : {m_video->path, m_video->thumb})
        if (!path.isEmpty() && path != m_video->localResource)
            NativeExtensionController::removeFile(path);
}
