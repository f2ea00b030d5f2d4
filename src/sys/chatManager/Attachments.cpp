/*
 * Turns chosen pictures and videos into chat messages and ties the uploaders to the signals that
 * drive them. A picture is uploaded first, and its message is sent when the file is on the server.
 * A video gets its message at the start; that message is rewritten as the upload goes on and takes
 * its final form at the end. init() makes these links, and from then on each step is set off by a
 * signal, not by the step before it. Invoices go out from here too, as messages with a mark.
 */
#include "sys/chatManager/Attachments.h"

#include "Config.h"
#include "data/ChatMessageInvoiceData.h"
#include "langs/Lang.h"
#include "sys/auth/Auth.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/chatManager/MessagesController.h"
#include "sys/chatManager/OutgoingMessages.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/imageManager/ImageUploader.h"
#include "sys/photoGaleryManager/PhotoGaleryManager.h"
#include "sys/video/VideoUploader.h"
#include "sys/ws/WS.h"
#include "sys/ws/WSClient.h"
#include "type/TextMark.h"
#include "utils/Convert.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"

#include <cmath>

namespace {
using Chat = ChatManager::Chat;

const QString inQuestion = QStringLiteral("que"); // the question service takes its pictures itself

QJsonObject pictureMessage(const QJsonObject& file, const char* fileType, const QStringList& more)
{
    // The order is fixed: uid, width, height, then whatever more holds. A picture "a1" of 640 by
    // 480 gives "a1,640,480", and a further "x" makes it "a1,640,480,x". Since commas separate the
    // fields, a comma inside one would shift those behind it.
    const QStringList description
        = QStringList {Convert::toText(file["uid"]), Convert::toText(file["width"]), Convert::toText(file["height"])}
        + more;
    return {{"method", ChatSystemMsgVO::METHOD_FILE_SENDED}, {"type", ChatSystemMsgVO::TYPE_FILE},
        {"title", file["name"]}, {"fileType", fileType}, {"additionalData", description.join(',')}};
}

void sendPuzzle(const ImageUploader& uploader, const QJsonObject& file)
{
    // The description is that of a picture with another file type. The puzzle's data is added
    // beside it, and the message goes out under the INVOICE mark.
    QJsonObject message = pictureMessage(file, ChatSystemMsgVO::FILETYPE_PUZZLE_CRYPTED, {});
    message["puzzleData"] = uploader.puzzleData;
    ChatManager::sendMessage(ChatSystemMsgVO::write(message),
        {.chatUID = uploader.chatUID, .mark = TextMark::INVOICE, .mid = uploader.messageMid});
}

void onPicture(const std::shared_ptr<ImageUploader>& uploader, const QJsonObject& file)
{
    if (uploader->chatUID == inQuestion)
        return;
    // The presence of puzzleData alone decides between the two kinds. Either way the upload's
    // messageMid goes along to the message.
    if (uploader->puzzleData.isEmpty())
        Attachments::sendPicture(uploader->chatUID, file, {}, uploader->messageMid);
    else
        sendPuzzle(*uploader, file);
}

// What the user picked goes into the chat for which he did, whichever is open by now. Avatars and questions name none.

void onImageChosen(
    bool success, const std::shared_ptr<ImageBitmapData>& image, const QString& title, const QString& chatUID)
{
    // The title has two uses: it names the picture on success and holds the words to show on
    // failure. Without a chat or without words, a failure passes silently.
    if (!success && !chatUID.isEmpty() && !title.isEmpty())
        alertWhenFree({.title = Lang::textWarning, .text = title}); // what has failed
    // A failure and a chat that is no longer known both end in null here, so nothing is uploaded
    // for either.
    const Chat chat = success ? ChatManager::getChatByUID(chatUID) : nullptr;
    if (!chat)
        return;
    ImageUploader::uploadChatImage(
        ImageManager::fitted(image, Config::MAX_UPLOAD_IMAGE_SIZE), chatUID, title, chat->getImageString());
}

void onVideoChosen(const std::shared_ptr<MediaFileData>& video, const QString& chatUID)
{
    const Chat chat = ChatManager::getChatByUID(chatUID);
    // Media of another type is passed over, as is a video whose chat is no longer known.
    if (chat && video->type == MediaFileData::MEDIA_TYPE_VIDEO)
        VideoUploader::uploadVideo(video, chatUID, {}, chat->getImageString());
}

// Videos: a message of this device shows the way; it is sent when all of the video is on the server.

QString videoMessage(const MediaFileData& media, const char* method)
{
    // Start, progress and end share this form and differ only in the method. Each message carries
    // the full state in videoData, so a rewrite needs nothing from the one before.
    QJsonObject progress = media.toJson();
    progress["title"] = media.name();
    return ChatSystemMsgVO::write({{"method", method}, {"type", ChatSystemMsgVO::TYPE_FILE},
        {"fileType", ChatSystemMsgVO::FILETYPE_VIDEO}, {"title", media.name()}, {"size", qint64(media.size)},
        {"additionalData", media.thumbUID}, {"videoData", progress}});
}

void onVideoStarted(const VideoUploader::Uploader& uploader, const VideoUploader::Media& media)
{
    ChatManager::sendMessage(videoMessage(*media, ChatSystemMsgVO::METHOD_FILE_START_SEND),
        {.chatUID = uploader->chatUID, .senderId = media->id, .doNotSend = true, .mid = uploader->messageMid()});
}

void rewrite(const VideoUploader& uploader, const MediaFileData& media, const char* method, const QString& mark)
{
    // The message is rewritten only when there is a cipher and an id. The cipher is null when the
    // chat is unknown or nothing could be enciphered; the id may be NaN, which must be ruled out
    // before the cast, as converting NaN to an integer is undefined. The mark stands in front of
    // the cipher, so it can be read without deciphering.
    const Chat chat = ChatManager::getChatByUID(uploader.chatUID);
    const QString cipher = chat ? OutgoingMessages::encipher(*chat, videoMessage(media, method)) : QString();
    if (!cipher.isNull() && !std::isnan(uploader.messageID))
        WSClient::call_updateTextMessage(uploader.chatUID, mark + cipher, qint64(uploader.messageID), true);
}

void onVideoProgress(const VideoUploader::Uploader& uploader, const VideoUploader::Media& media)
{
    rewrite(*uploader, *media, ChatSystemMsgVO::METHOD_FILE_SENDING, TextMark::LOCAL);
}

void onVideoFinished(const VideoUploader::Uploader& uploader, const VideoUploader::Media& media)
{
    // What can't leave now is stored as it is to leave.
    rewrite(*uploader, *media, ChatSystemMsgVO::METHOD_FILE_SENDED, "");
    // A negative id calls for a real send, with the sign turned: -7 goes out as messageId 7. For a
    // positive id the rewrite above has done the work, and NaN fails the comparison, so nothing is
    // sent without an id.
    if (uploader->messageID < 0)
        ChatManager::sendMessage(videoMessage(*media, ChatSystemMsgVO::METHOD_FILE_SENDED),
            {.chatUID = uploader->chatUID, .messageId = -qint64(uploader->messageID)});
}
}

void Attachments::init()
{
    PhotoGaleryManager::S_GALLERY_IMAGE_LOADED.add(&onImageChosen);
    PhotoGaleryManager::S_GALLERY_MEDIA_LOADED.add(&onVideoChosen);
    ImageUploader::S_FILE_UPLOADED.add(&onPicture);
    // Uploads that were left waiting are taken up with each connection, so a lost one only delays
    // them. Recordings are tied to S_AUTHORIZED instead.
    WS::S_CONNECTED.add(&ImageUploader::resume);
    WS::S_CONNECTED.add(&Attachments::resumeVoices);
    Auth::S_AUTHORIZED.add(&Attachments::takeRecordings);
    WS::S_CONNECTED.add(&VideoUploader::resume);
    ChatManager::S_CHAT_ENDED.add(&FileUploader::onChatEnded);
    // Pictures, voices and videos all hear of the same settled messages, so each of the three has
    // to pick out its own.
    MessagesController::S_SETTLED.add(&ImageUploader::onMessageSettled);
    MessagesController::S_SETTLED.add(&Attachments::forgetVoice);
    MessagesController::S_SETTLED.add(&VideoUploader::forget);
    VideoUploader::S_FILE_UPLOADED.add(&onVideoStarted);
    VideoUploader::S_FILE_UPLOADED_PROGRESS.add(&onVideoProgress);
    VideoUploader::S_FILE_UPLOADED_FINISH.add(&onVideoFinished);
}

QJsonObject Attachments::describePicture(const QJsonObject& file)
{
    // The same object that sendPicture() writes when more is empty, given back without being sent.
    return pictureMessage(file, ChatSystemMsgVO::FILETYPE_IMG_CRYPTED, {});
}

void Attachments::sendPicture(const QString& chatUID, const QJsonObject& file, const QStringList& more, qint64 mid)
{
    ChatManager::sendMessage(ChatSystemMsgVO::write(pictureMessage(file, ChatSystemMsgVO::FILETYPE_IMG_CRYPTED, more)),
        {.chatUID = chatUID, .mid = mid});
}

ChatManager::Sending ChatManager::sendInvoiceByData(
    const std::shared_ptr<ChatMessageInvoiceData>& invoice, const QString& chatUID)
{
    // A null invoice is refused without trying to send; otherwise the caller gets the result of
    // sendMessage().
    return invoice ? sendMessage(invoice->toJsonString(), {.chatUID = chatUID, .mark = TextMark::INVOICE})
                   : Sending::Refused;
}
