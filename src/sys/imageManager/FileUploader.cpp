/*
 * Sends one picture or video to the server in pieces, thumbnail first. start() enters the uploader
 * in the session's list, sendThumb() enciphers and sends, and each good reply to sendPiece() leads
 * to the next piece until the server says complete; onComplete() then hands over to the subclass,
 * which may go on with send(). Being in that list is what counts as under way: end() leaves it,
 * and answers that arrive later check isUnderWay() before they go on.
 */
#include "sys/imageManager/FileUploader.h"

#include "Config.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "platform/Stage.h"
#include "sys/auth/Auth.h"
#include "sys/auth/OfSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/crypter/ImageCrypter.h"
#include "sys/crypter/ImageCrypterOld.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/echo/echo.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/php/PHP.h"
#include "sys/store/retryIfLost.h"
#include "utils/Convert.h"
#include "utils/Digest.h"
#include "vo/ChatVO.h"

#include <QBuffer>

namespace {
constexpr int jpegQuality = 87;
constexpr double retrySeconds = 5; // without a connection
constexpr int framesUntilNextTry = 60;

// The server tells uploads apart by it.
QString newFileName()
{
    // Names must differ even within one millisecond: with last at 1000 and the clock at 1000 the
    // next is 1001, and a clock that was set back can't repeat one.
    static qint64 last = 0;
    last = std::max(last + 1, Clock::unixMilliseconds());
    return "f_" + Digest::md5(QString::number(last)) + Digest::md5(Auth::key()).left(8);
}
}

// What is not among them sends nothing more: the rest would go out in the name of the next user.
std::vector<std::shared_ptr<FileUploader>>& FileUploader::all()
{
    static constinit OfSession<std::vector<std::shared_ptr<FileUploader>>> uploaders;
    return uploaders();
}

void FileUploader::start(const QString& imageKey)
{
    m_imageKey = imageKey;
    m_fileName = newFileName();
    all().push_back(shared(this));
}

void FileUploader::end()
{
    // After this isUnderWay() is false, which stops the answers still on their way from touching
    // m_bytes.
    std::erase_if(all(), [this](const auto& each) { return each.get() == this; });
    m_bytes = nullptr;
}

void FileUploader::fail()
{
    end();
    onFailed();
    if (m_file != File::Video) // whose message says so
        alertWhenFree({.title = Lang::textWarning, .text = Lang::fileSendingError});
}

void FileUploader::onChatEnded(const std::shared_ptr<ChatVO>& chat)
{
    // A copy, because end() takes entries out of the list that the loops would be walking. Its
    // shared pointers also keep the uploaders alive until giveUp() has run.
    auto uploaders = all();
    std::erase_if(uploaders, [&](const auto& each) { return ChatManager::getChatByUID(each->chatUID) != chat; });
    // With one given up, the next one would begin.
    for (const auto& each : uploaders)
        each->end();
    for (const auto& each : uploaders)
        each->giveUp();
}

bool FileUploader::isUnderWay() const
{
    return std::any_of(all().begin(), all().end(), [this](const auto& each) { return each.get() == this; });
}

bool FileUploader::isInOpenChat() const { return OpenChat::is(chatUID); }

void FileUploader::report(const char* status, const UploadProgress& progress)
{
    S_FILE_UPLOAD_STATUS.invoke(status, shared(this), progress);
}

std::shared_ptr<ImageBitmapData> FileUploader::makeThumb(const Pixels& picture)
{
    const auto size = ImageManager::thumbOf(picture.rect().size());
    const auto thumb = make<ImageBitmapData>("FileUploader.thumb", size.width, size.height);
    thumb->draw(picture, {.matrix = {.a = size.scaleX, .d = size.scaleY}, .quality = Quality::High});
    return thumb;
}

QByteArray FileUploader::jpegOf(const Pixels& picture) { return picture.toJpeg(jpegQuality); }

void FileUploader::encipher(const QByteArray& jpeg, const Bytes& done)
{
    const auto chat = ChatManager::getChatByUID(chatUID);
    if (chat && chat->isLocal()) {
        // A local chat is looked up again every 60 frames, with the same jpeg, until it is local
        // no more or the upload has ended.
        const auto again = [self = shared(this), jpeg, done] {
            if (self->isUnderWay())
                self->encipher(jpeg, done);
        };
        return Delayed::answer(framesUntilNextTry, again);
    }
    // Begun without a connection: the server may have given it another key.
    if (chat && chat->uid() != chatUID) {
        chatUID = chat->uid();
        m_imageKey = chat->getImageString();
    }
    // Without a key it would lie readable at the server.
    if (jpeg.isEmpty() || m_imageKey.isEmpty()) {
        fail();
        return;
    }
    // ImageLoader knows an enciphered file, and that it arrived whole, by the mark at its end.
    ImageCrypter::encrypt(jpeg, m_imageKey, [self = shared(this), done](const QByteArray& bytes) {
        if (self->isUnderWay())
            done(bytes + ImageCrypterOld::getJpegXORFlag());
    });
}

void FileUploader::sendThumb(const Pixels& thumb)
{
    encipher(jpegOf(thumb), [this](const QByteArray& bytes) {
        m_thumb = bytes;
        Delayed::frames(2, bind<&FileUploader::onThumbReady>(this));
    });
}

void FileUploader::onThumbReady()
{
    if (!isUnderWay())
        return;
    report(STATUS_START_UPLOAD);
    send(File::Thumb, m_thumb);
}

void FileUploader::send(File file, const QByteArray& bytes)
{
    const auto device = std::make_shared<QBuffer>();
    device->setData(bytes);
    device->open(QIODevice::ReadOnly);
    send(file, device);
}

void FileUploader::send(File file, const std::shared_ptr<QIODevice>& bytes)
{
    m_file = file;
    m_bytes = bytes;
    m_size = bytes->size();
    sendPiece();
}

void FileUploader::sendPiece()
{
    // The key is gone before the managers hear of the session's end.
    if (!isUnderWay() || Auth::isExpired())
        return;
    const bool isVideo = m_file == File::Video;
    // The place is noted before read() moves on, since a lost piece is read again from here. With
    // pieces of 1000 bytes, 2500 bytes go out from 0, 1000 and 2000, the last one 500 long.
    m_position = m_bytes->pos();
    const QByteArray piece = m_bytes->read(Config::CHUNK_SIZE);
    echo(isVideo ? "VideoUploader" : "ImageUploader", "setChunk", QString::number(m_position));
    // Thumbnail and file share m_fileName and differ by fileIndex. m_thumbUID is still null for
    // the thumbnail and ties the file to it afterwards.
    PHP::file_chunkUpload(answerTo<&FileUploader::onReply>(this),
        {
            .bytes = piece,
            .fileName = m_fileName,
            .fileIndex = m_file == File::Thumb ? 1 : 0,
            .chunkSize = piece.size(),
            .totalSize = m_size,
            .position = m_position,
            .chatUID = chatUID,
            .type = isVideo ? "doc" : "png",
            .crypted = true,
            .imageUID = m_thumbUID,
            .videoProtocol = isVideo,
        });
}

void FileUploader::onReply(const PHPRespond& reply)
{
    if (!isUnderWay())
        return;
    if (reply.isNetworkError()) {
        // Back to the start of the unanswered piece; if retryIfLost() does not take the retry on,
        // it goes out again in five seconds.
        m_bytes->seek(m_position);
        if (!retryIfLost(reply, answerTo<&FileUploader::sendPiece>(this)))
            Delayed::seconds(retrySeconds, bind<&FileUploader::sendPiece>(this));
        return;
    }
    const QString status = reply.error ? QString() : Convert::toText(reply.data["status"]);
    // Being asked for more at the end of the bytes counts as a failure, as do an error and an
    // unknown status.
    if (status == "progress" && !m_bytes->atEnd()) {
        onPieceStored(m_bytes->pos());
        sendPiece();
    } else if (status == "complete") {
        onComplete(reply.data);
    } else {
        fail();
    }
}

void FileUploader::onComplete(const QJsonValue& reply)
{
    const QJsonObject file = reply["completionData"].toObject();
    const QString uid = Convert::toText(file["uid"]);
    const bool isThumb = m_file == File::Thumb;
    // A thumbnail without a uid is useless, because the file is sent under it; the file itself
    // needs none.
    if (Convert::truthy(reply["err"]) || (isThumb && uid.isEmpty())) {
        fail();
    } else if (isThumb) {
        m_thumbUID = uid;
        onThumbStored(file);
    } else {
        onFileStored();
    }
}
