#include "sys/photoGaleryManager/PhotoGaleryManager.h"

#include "Config.h"
#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "bridges/MorvaneExtensionAndroid.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "platform/Device.h"
#include "platform/PictureDecoder.h"
#include "platform/PicturePicker.h"
#include "sys/applicationError/ApplicationErrors.h"
#include "sys/auth/OfSession.h"
#include "sys/auth/inThisSession.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/echo/echo.h"
#include "sys/nativeExtensionController/NativeExtensionController.h"
#include "sys/photoGaleryManager/PicturePreview.h"
#include "utils/Convert.h"
#include "utils/Json.h"
#include "vo/ChatVO.h"

#include <QFileInfo>
#include <QHash>
#include <QJsonObject>
#include <QUrl>

namespace {
constexpr qint64 largestAndroidFile = 26'000'000;

struct State {
    PhotoGaleryManager::Pick pick {}; // the one that runs or ran last
    bool asked = false; // it has no answer yet
    bool busy = false; // its picture is being read or waits for the user's yes
    QHash<QString, QString> chats {}; // of videos whose file is still to come, by the video's id
};

constinit OfSession<State> state;

void report(const PhotoGaleryManager::Pick& pick, const std::shared_ptr<ImageBitmapData>& picture, const QString& text)
{
    if (pick.target == PhotoGaleryManager::PUZZLE)
        PhotoGaleryManager::S_GALLERY_IMAGE_LOADED_PUZZLE.invoke(true, picture, text);
    else
        PhotoGaleryManager::S_GALLERY_IMAGE_LOADED.invoke(picture != nullptr, picture, text, pick.chatUID);
}

void finish(const std::shared_ptr<ImageBitmapData>& picture, const QString& text)
{
    // Listeners may ask for another pick at once.
    state().busy = state().asked = false;
    report(PhotoGaleryManager::Pick(state().pick), picture, text);
}

void fail(const QString& message = {}) { finish(nullptr, message); }

void refuse()
{
    // Its composer is a dialog, behind which an alert would wait.
    if (state().pick.target == PhotoGaleryManager::PUZZLE)
        return fail(Lang::providePermission);
    alertWhenFree({.title = Lang::information, .text = Lang::providePermission});
    fail();
}

void give(const std::shared_ptr<ImageBitmapData>& picture)
{
    finish(picture, QString::number(Clock::unixMilliseconds()) + ' ');
    picture->dispose();
}

void onPreviewed(const std::shared_ptr<ImageBitmapData>& picture, bool isAccepted)
{
    if (isAccepted)
        return give(picture);
    picture->dispose();
    fail();
}

void onPicture(const std::shared_ptr<Pixels>& pixels)
{
    if (!pixels)
        return fail(Lang::galleryError);
    const auto picture = make<ImageBitmapData>("PhotoGaleryManager.ibd", pixels);
    if (!state().pick.showLightBox)
        return give(picture);
    state().busy = true;
    PicturePreview::ask(picture, inThisSession([picture](bool isAccepted) { onPreviewed(picture, isAccepted); }));
}

void read(const QString& path)
{
    state().busy = true;
    PictureDecoder::decodePhoto(path, inThisSession(&onPicture));
}

// --- The phone's own camera and gallery, and a desktop's files ---

void onPhotographed(const PicturePicker::Picked& photo)
{
    // The camera has shown it already.
    state().pick.showLightBox = false;
    if (photo.failed)
        fail(Lang::cameraError);
    else if (photo.path.isEmpty())
        fail();
    else
        read(photo.path);
}

void onChosen(const PicturePicker::Picked& file)
{
    if (file.failed)
        return fail(Lang::galleryError);
    if (file.path.isEmpty())
        return fail();
    const QFileInfo info(file.path);
    if (!info.exists())
        echo("PhotoGaleryManager", "onFileIsTaken", "the size of the file is unknown", true);
    if (Config::PLATFORM_ANDROID() && info.size() > largestAndroidFile)
        fail();
    else
        read(file.path);
}

void open(PicturePicker::Source source)
{
    if (PicturePicker::isAllowed(source))
        PicturePicker::pick(source, inThisSession(source == PicturePicker::Camera ? &onPhotographed : &onChosen));
    else
        refuse();
}

void askAndOpen(PicturePicker::Source source)
{
    if (PicturePicker::isAllowed(source))
        return open(source);
    PicturePicker::askPermission(source, inThisSession([source](const QString& problem) {
        if (problem.isEmpty())
            return open(source);
        echo("PhotoGaleryManager", "takeCamera", problem, true);
        fail();
    }));
}

// --- The app's own code on the phone ---

// An iPhone names its files by their addresses.
QString ownPath(const QString& address)
{
    const QLatin1String scheme("file://");
    return address.contains(scheme) ? address.mid(scheme.size()) : address;
}

void onAppleVideo(const QJsonValue& picked)
{
    if (!picked.isObject())
        return ApplicationErrors::add("json error");
    const QString own = ownPath(Convert::toText(picked["pre_video"]));
    const auto video = make<MediaFileData>();
    video->type = MediaFileData::MEDIA_TYPE_VIDEO;
    video->path = ownPath(Convert::toText(picked["video"]));
    video->localResource = own.isEmpty() ? video->path : own;
    if (const QJsonValue seconds = picked["duration"]; Convert::truthy(seconds))
        video->duration = Convert::toNumber(seconds) * 1000;
    video->thumb = ownPath(Convert::toText(picked["preview"]));
    video->id = Convert::toText(picked["id"]);
    if (video->id.isEmpty())
        video->id = QString::number(Clock::unixMilliseconds());
    state().asked = false;
    PhotoGaleryManager::S_GALLERY_MEDIA_LOADED.invoke(video, state().pick.chatUID);
}

void onAppleStatus(const StatusEvent& event)
{
    const bool isVideo = event.code == "didPickVideo";
    if (!isVideo && event.code != "imagePicker" && event.code != "puzzlePicker")
        return;
    if (!state().asked) {
        const auto open = ChatManager::getCurrentChat();
        state().pick = {.chatUID = open ? open->uid() : QString()};
    }
    if (isVideo)
        return onAppleVideo(Json::parse(event.level));
    if (event.level == "permissionMissed")
        refuse();
    else if (event.level == "didCancel")
        fail();
    else if (event.level == "didPick")
        onPicture(MobileGui::mte->pickedImage());
}

// The file of a long video may come when something else has been picked already.
QString chatOf(const QString& videoId, bool isFinished)
{
    auto& chats = state().chats;
    const QString chat = chats.value(videoId, state().pick.chatUID);
    if (isFinished)
        chats.remove(videoId);
    else
        chats.insert(videoId, chat);
    return chat;
}

void onAndroidItem(bool isFinished)
{
    const QJsonObject item = Json::parse(MobileGui::androidExtension->getPickImage()).toObject();
    const QString path = item["path"].toString();
    if (item["type"] == MediaFileData::MEDIA_TYPE_VIDEO) {
        const auto video = make<MediaFileData>();
        video->type = MediaFileData::MEDIA_TYPE_VIDEO;
        video->id = Convert::toText(item["id"]);
        video->path = video->localResource = path;
        video->thumb = item["thumb"].toString();
        video->setName(item["name"].toString());
        if (isFinished && item.contains("duration"))
            video->duration = Convert::toNumber(item["duration"]);
        PhotoGaleryManager::S_GALLERY_MEDIA_LOADED.invoke(video, chatOf(video->id, isFinished));
    } else if (isFinished) {
        read(path);
    }
}

void onAndroidStatus(const StatusEvent& event)
{
    const bool isMedia = event.code == "mediaPicker";
    if (!isMedia && event.code != "imagePicker")
        return;
    if (event.level == "permissionMissed")
        refuse();
    else if (event.level == "didCancel")
        fail();
    else if (event.level == "videoStart")
        onAndroidItem(false);
    else if (event.level == "didPick" && !isMedia)
        onAndroidItem(true);
    // What was chosen among all media comes as an event of the other picker.
    else if (event.level == "didPick" && MobileGui::androidExtension->getPickMedia().isNull())
        fail(Lang::galleryError);
}

// Null where it can't answer.
std::shared_ptr<MorvaneExtensionAndroid> listenToAndroid()
{
    const auto extension = MobileGui::androidExtension;
    if (!extension || !extension->isConnected())
        return nullptr;
    extension->onStatus().add(&onAndroidStatus);
    return extension;
}

bool begin(const PhotoGaleryManager::Pick& pick)
{
    if (!state().busy) {
        state().pick = pick;
        state().asked = true;
        return true;
    }
    // Who listens to the same signal hears how the running one ends.
    if (pick.target != state().pick.target)
        report(pick, nullptr, {});
    return false;
}
}

void PhotoGaleryManager::init()
{
    if (MobileGui::mte)
        MobileGui::mte->onStatus().add(&onAppleStatus);
}

void PhotoGaleryManager::takeCamera(const Pick& pick)
{
    if (!begin(pick))
        return;
    const auto android = pick.includeVideo ? listenToAndroid() : nullptr;
    if (android)
        android->showCamera(true, QUrl::fromLocalFile(Device::appFolder()).toString());
    else if (PicturePicker::isSupported(PicturePicker::Camera))
        askAndOpen(PicturePicker::Camera);
    else
        fail(Lang::cameraNotSupported);
}

void PhotoGaleryManager::takeImage(const Pick& pick)
{
    if (!begin(pick))
        return;
    if (MobileGui::mte) {
        if (pick.target == PUZZLE)
            MobileGui::mte->showPuzzleImagePicker();
        else
            MobileGui::mte->showImagePicker();
        return;
    }
    const auto source = Config::PLATFORM_WINDOWS() ? PicturePicker::Files : PicturePicker::Gallery;
    const auto android = pick.includeVideo ? listenToAndroid() : nullptr;
    if (android)
        android->pickMedia(NativeExtensionController::getStrings(NativeExtensionController::PICK_MEDIA));
    else if (PicturePicker::isSupported(source))
        askAndOpen(source);
    else
        fail(Lang::galleryNotSupported);
}
