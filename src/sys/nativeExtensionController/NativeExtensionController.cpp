/*
 * Connects the app with the native extension of the phone. init() chooses the platform and sets
 * MobileGui::mte or MobileGui::androidExtension; the other methods test these pointers and do
 * nothing where theirs is missing, so init() has to run first. Calls go out through the pointers,
 * while results come back later as status events to onAppleStatus() or onAndroidStatus(), which
 * turn them into toasts, signals or calls. Texts travel as a strings file on Apple devices and as
 * JSON to the Android video player.
 */
#include "sys/nativeExtensionController/NativeExtensionController.h"

#include "Config.h"
#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "bridges/MorvaneExtensionAndroid.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/Files.h"
#include "sys/echo/echo.h"
#include "sys/photoGaleryManager/FilesSaveUtility.h"
#include "sys/store/Store.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/touchID/TouchIDManager.h"
#include "vo/chat/VideoMessageVO.h"

#include <QFile>

namespace {
// The native views know their texts by these names.
struct NativeText {
    const char* key;
    // Becomes a QString when updateLanguageData() writes the file, so the table itself doesn't
    // depend on the language.
    LangText text;
};

// Each row becomes one line of the strings file. Keys are written as they stand, without escaping,
// so they must be plain Latin-1 without quotes.
constexpr NativeText nativeTexts[] = {
    {"voice.permission.description", Lang::voicePermission},
    {"voice.permission.title", Lang::sendVoiceToFriends},
    {"voice.permission.denied.description", Lang::voicePermissionDenied},
    {"voice.permission.denied.title", Lang::startSendVoice},
    {"photo.permission.denied.title", Lang::startSendPhoto},
    {"photo.permission.denied.description", Lang::photoPermissionDenied},
    {"photo.permission.title", Lang::sendPhotoToFriends},
    {"photo.permission.description", Lang::photoPermission},
    {"voice.record", Lang::holdToRecord},
    {"voice.cancel", Lang::releaseToCancel},
    {"voice.release", Lang::releaseToSend},
    {"attach.view.makePhoto", Lang::textCamera},
    {"attach.view.sendInvoice", Lang::sendInvoice},
    {"attach.view.photoGallery", Lang::photoGallery},
    {"attach.view.sendVoice", Lang::addPuzzle}, // the place of the voice button went to the puzzle
    {"attach.view.sendMoney", Lang::sendMoney},
    {"button.grant.access", Lang::grantAccess},
    {"button.openSettings", Lang::openSettings},
    {"attach.view.sendGift", Lang::sendGift},
    {"attach.view.praiseNow", Lang::praiseNow},
    {"attach.view.skip", Lang::skip},
    {"attach.view.next", Lang::textNext},
    {"attach.view.giftsTitleStep1", Lang::giftsTitleStep1},
    {"attach.view.giftsTextStep1", Lang::giftsTextStep1},
    {"attach.view.giftsTitleStep2", Lang::giftsTitleStep2},
    {"attach.view.giftsTextStep2", Lang::giftsTextStep2},
    {"attach.view.giftsTitleStep3", Lang::giftsTitleStep3},
    {"attach.view.giftsTextStep3", Lang::giftsTextStep3},
    {"record.video.view.title", Lang::sendTo},
    {"record.video.view.send", Lang::textSend},
    {"video.recording.permission.title", Lang::shereOnMorvane},
    {"video.recording.permission.description", Lang::enableCameraAccess},
    {"video.recording.permission.camera.enabled", Lang::cameraEnabled},
    {"video.recording.permission.mic.enabled", Lang::micEnambled},
    {"video.recording.permission.camera.disabled", Lang::cameraAccess},
    {"video.recording.permission.mic.disabled", Lang::micAccess},
};

// A bare quote in one text would end it and spoil the whole file.
QString withQuotesEscaped(const QString& text)
{
    QString result;
    // True right after a backslash that is not itself escaped. A bare quote gets a backslash and
    // an already escaped one stays as it is. After two backslashes the flag is false again, so a
    // quote that follows them is escaped.
    bool escapes = false;
    for (const QChar unit : text) {
        if (unit == '"' && !escapes)
            result += '\\';
        result += unit;
        escapes = unit == '\\' && !escapes;
    }
    return result;
}

// Levels "3" and "4" are the two sides, "5" means lying flat, and whatever else comes is upright.
void turnTo(const QString& level)
{
    static const QHash<QString, QString> orientations {{"3", "rotatedLeft"}, {"4", "rotatedRight"}};
    // A copy, since the setter below changes the original and the two are compared afterwards.
    const QString previous = MobileGui::currentOrientation;
    const bool liesFlat = level == "5";
    // A phone laid on the table keeps the orientation it had, so the screen doesn't turn and no
    // signal goes out.
    MobileGui::setCurrentOrientation(liesFlat ? previous : orientations.value(level, "default"));
    if (MobileGui::currentOrientation != previous)
        NativeExtensionController::S_ORIENTATION_CHANGE.invoke();
}

// Takes the codes it knows and leaves all others to the touch ID manager, including a system
// notification other than the memory warning. A new code therefore needs its branch before the
// last one.
void onAppleStatus(StatusEvent& event)
{
    if (event.code == "systemNotification" && event.level == "didReceiveMemoryWarning")
        Application::onMemoryWarning().call();
    else if (event.code == "didAddVideoToCameraRoll")
        ToastMessage::display(Lang::videoSaveSuccess);
    else if (event.code == "orientationChaged")
        turnTo(event.level);
    else if (MobileGui::touchIDManager)
        MobileGui::touchIDManager->extensionStatusHandler(event);
}

// Code and level must both match a pair below; an event that matches none is dropped.
void onAndroidStatus(StatusEvent& event)
{
    const auto is
        = [&event](const char* code, const char* level) { return event.code == code && event.level == level; };
    const QString microphone = NativeExtensionController::RECORD_SOUND_PERMISSIONS;
    if (is("video", "saveSuccess"))
        ToastMessage::display(Lang::videoSaveSuccess);
    else if (is("video", "saveError"))
        ToastMessage::display(Lang::videoSaveFail);
    else if (is("soundPermissionResult", "true"))
        NativeExtensionController::S_PERMISSION.invoke(microphone, true);
    else if (is("soundPermissionResult", "saveError"))
        NativeExtensionController::S_PERMISSION.invoke(microphone, false);
    else if (is("errorMessage", NativeExtensionController::NATIVE_ERROR_NEED_CONTACTS_PERMISSION))
        NativeExtensionController::S_NATIVE_ERROR.invoke(event.level);
}

void startApple()
{
    const auto extension = make<MorvaneExtension>();
    // Checked before anything is stored: without a connection MobileGui::mte stays null, and the
    // methods below then treat the phone as having no extension.
    if (!extension->isConnected()) {
        echo("MobileGui", "constructor", "the phone has no native extension", true);
        return;
    }
    MobileGui::mte = extension;
    extension->registerForMemoryWarning();
    extension->setupAVAudioSession();
    extension->setLightStatusBarStyle();
    extension->initReachabilityManager();
    extension->setupOrientationChangeObserver();
    extension->isReachable();
    extension->onStatus().add(&onAppleStatus);
    // Made after the status handler was added, which is why that handler tests the pointer before
    // it passes an event on.
    MobileGui::touchIDManager = make<TouchIDManager>();
    FilesSaveUtility::init(extension);
    if (Config::webRTCAvaliable)
        extension->setupWebRTC();
}

void startAndroid()
{
    // Stored before the connection is checked and kept without one, so here a non-null pointer
    // tells the platform and not that the extension answers.
    MobileGui::androidExtension = make<MorvaneExtensionAndroid>();
    if (!MobileGui::androidExtension->isConnected())
        echo("MobileGui", "constructor", "the phone has no native extension", true);
    MobileGui::androidExtension->onStatus().add(&onAndroidStatus);
}

// The counterpart of setupWebRTC() in startApple(), under the same setting. On Android mte is null
// and nothing happens.
void onExiting()
{
    if (MobileGui::mte && Config::webRTCAvaliable)
        MobileGui::mte->cleanupWebRTC();
}
}

// On a platform that is neither, both pointers stay null and the calls below have no effect.
void NativeExtensionController::init()
{
    if (Config::PLATFORM_APPLE())
        startApple();
    else if (Config::PLATFORM_ANDROID())
        startAndroid();
    Application::onExiting().add(&onExiting);
}

void NativeExtensionController::setAuthKey(const QString& key)
{
    if (!MobileGui::mte)
        return;
    // An empty key, as after a logout, removes the entry instead of storing an empty one.
    if (key.isEmpty())
        MobileGui::mte->removeAuthKeyInKeychain();
    else
        MobileGui::mte->updateAuthKeyInKeychain(key);
}

// Writes the whole table anew in the current language, so it has to be called again after each
// change of language.
void NativeExtensionController::updateLanguageData()
{
    if (!MobileGui::mte)
        return;
    QString lines;
    for (const NativeText& row : nativeTexts)
        lines += QStringLiteral("\"%1\"=\"%2\"; \n").arg(QLatin1String(row.key), withQuotesEscaped(row.text));
    const QString path = Store::storeDirectory() + "/morvane.strings";
    // The extension gets a path and not the texts, so it is told after the file has been written,
    // and not at all when writing failed.
    if (Files::write(path, lines.toUtf8()))
        MobileGui::mte->updateLocalization(path);
}

void NativeExtensionController::showVideo(const std::shared_ptr<VideoMessageVO>& video, const QString& title)
{
    // A video that has not finished loading has nothing to play yet, so the call is ignored.
    if (!video || !video->loaded)
        return;
    if (MobileGui::mte) {
        MobileGui::mte->playVideoInFullScreen(video->getVideo());
    } else if (MobileGui::androidExtension) {
        // The message may still name a local copy that has since been deleted. The player gets the
        // copy when it exists and the result of getVideo() otherwise.
        const bool isHere = !video->localResource.isEmpty() && QFile::exists(video->localResource);
        MobileGui::androidExtension->showVideo(
            isHere ? video->localResource : video->getVideo(), title, video->title, getStrings(VIDEO_PLAYER));
    }
}

void NativeExtensionController::saveVideo(const std::shared_ptr<VideoMessageVO>& video)
{
    // Without an extension it returns before the flag and the toast, so the user isn't told of a
    // save that can't begin.
    if (!video || (!MobileGui::mte && !MobileGui::androidExtension))
        return;
    video->saveAvaliable = false;
    // Says that saving has begun. The toast about the result comes later, from the status
    // handlers.
    ToastMessage::display(Lang::videoSaving);
    if (MobileGui::mte)
        MobileGui::mte->addVideoToCameraRoll(video->getVideo());
    else
        MobileGui::androidExtension->saveVideo(video->getVideo(), video->title);
}

void NativeExtensionController::shareText(const QString& text)
{
    if (MobileGui::androidExtension)
        MobileGui::androidExtension->shareText(text);
    else if (MobileGui::mte)
        MobileGui::mte->showShareSheet(text);
}

// Works through the Apple extension; on Android the call does nothing.
void NativeExtensionController::removeFile(const QString& path)
{
    if (MobileGui::mte)
        MobileGui::mte->removeFile(path);
}

// The question goes to Android alone, and its answer arrives later through onAndroidStatus() and
// S_PERMISSION.
void NativeExtensionController::requestSoundPermission()
{
    if (MobileGui::androidExtension)
        MobileGui::androidExtension->requestSoundPermission();
}

// Gives the labels of a native screen as a JSON object, in the language of the moment. The field
// names are part of the agreement with the native side and must not be translated or renamed.
QString NativeExtensionController::getStrings(const QString& key)
{
    QJsonObject texts;
    if (key == PICK_MEDIA)
        texts = {{"title", Lang::chooseMediaFile.text()}, {"videos", Lang::textVideos.text()},
            {"images", Lang::textImages.text()}};
    else if (key == VIDEO_PLAYER)
        texts = {{"successSaveVideo", Lang::videoSaveSuccess.text()}, {"failSaveVideo", Lang::videoSaveFail.text()},
            {"save", Lang::textSave.text()}, {"saved", Lang::textSaved.text()}};
    // An unknown key gives a null string and not "{}".
    return texts.isEmpty() ? QString() : Json::write(texts);
}
