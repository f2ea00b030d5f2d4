#include "sys/photoGaleryManager/FilesSaveUtility.h"

#include "Config.h"
#include "bridges/MorvaneExtension.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/PicturePicker.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "utils/Digest.h"

#include <QDir>

namespace {
const char* const onSuccessSaveImageCode = "didSaveImageToGallery";
const char* const onFailSaveImageCode = "didFailToSaveImageToGallery";
const char* const authorizedEventText = "didRequestAuthorization";
const char* const systemGallery = "intent:#Intent;action=android.intent.action.ACTION_VIEW;type=image/*;end";

struct Picture {
    QString name {};
    QByteArray png {};
};

struct State {
    std::shared_ptr<MorvaneExtension> extension {};
    QString savingImageName {}; // "" = none is on its way
    Picture waitingForAuthorization {};
};

State& state()
{
    static auto* one = new State;
    return *one;
}

// An iPhone has albums instead.
bool savesFiles() { return !Config::PLATFORM_APPLE(); }

QString morvaneFolder()
{
    const QString pictures = Device::facts().picturesFolder;
    return (pictures.isEmpty() ? Device::documentsFolder() : pictures) + "/morvane/";
}

QString nameFor(const QString& url) { return Digest::md5(url) + ".png"; }

void alertFailure() { alertWhenFree({.title = Lang::permissionInfo, .text = Lang::somethingWentWrong}); }

void saveToFile(const Picture& picture)
{
    const QString path = morvaneFolder() + picture.name;
    if (!Files::write(path, picture.png))
        return alertFailure();
    PicturePicker::index(path);
    FilesSaveUtility::signalOnImageSaved.invoke();
}

void saveToAlbum(const Picture& picture)
{
    if (picture.name.isEmpty() || !FilesSaveUtility::isPossibleToSaveImage()
        || state().extension->isImageAvailableInTandemFolder(picture.name))
        return;
    state().savingImageName = picture.name;
    state().extension->saveImageToTandemFolderInPhotos(picture.name, picture.png);
}

void onStatus(const StatusEvent& event)
{
    if (event.code == authorizedEventText)
        return saveToAlbum(std::exchange(state().waitingForAuthorization, {}));
    if (state().savingImageName.isEmpty() || event.level != state().savingImageName)
        return;
    state().savingImageName.clear();
    if (event.code == onSuccessSaveImageCode)
        FilesSaveUtility::signalOnImageSaved.invoke();
    else if (event.code == onFailSaveImageCode)
        alertFailure();
}
}

void FilesSaveUtility::init(const std::shared_ptr<MorvaneExtension>& extension)
{
    if (state().extension)
        return;
    state().extension = extension;
    extension->onStatus().add(&onStatus);
}

void FilesSaveUtility::saveFileToForGallery(const std::shared_ptr<ImageBitmapData>& bitmap, const QString& url)
{
    if (getIsFileExists(url))
        return;
    const Picture picture {nameFor(url), bitmap->toPng()};
    if (savesFiles()) {
        saveToFile(picture);
    } else if (state().extension && currentIosImageAccessState() == E_IosImagesAccesState::notDetermined) {
        state().waitingForAuthorization = picture;
        requestAuthorizationForSaveImages();
    } else if (state().extension) {
        saveToAlbum(picture);
    }
}

bool FilesSaveUtility::getIsFileExists(const QString& url)
{
    if (savesFiles())
        return QFile::exists(morvaneFolder() + nameFor(url));
    return isPossibleToSaveImage() && state().extension->isImageAvailableInTandemFolder(nameFor(url));
}

void FilesSaveUtility::openGalleryIfFileExists(const QString& url)
{
    if (!getIsFileExists(url))
        return;
    if (Config::PLATFORM_ANDROID())
        Application::openUrl(systemGallery);
    else if (savesFiles())
        Application::openUrl(morvaneFolder() + nameFor(url));
    else
        state().extension->showTandemAlbumFolderInPhotos();
}

bool FilesSaveUtility::isPossibleToSaveImage()
{
    return savesFiles() || currentIosImageAccessState() == E_IosImagesAccesState::authorized;
}

E_IosImagesAccesState FilesSaveUtility::currentIosImageAccessState()
{
    const double status = state().extension ? state().extension->authorizationStatusForPhotos() : -1;
    return status == 0 ? E_IosImagesAccesState::notDetermined
        : status == 1  ? E_IosImagesAccesState::restricted
        : status == 3  ? E_IosImagesAccesState::authorized
                       : E_IosImagesAccesState::denied;
}

void FilesSaveUtility::requestAuthorizationForSaveImages()
{
    if (currentIosImageAccessState() == E_IosImagesAccesState::notDetermined)
        state().extension->requestAuthorizationForPhotos();
}

QString FilesSaveUtility::getFileName(const QString& path)
{
    return path.mid(std::max(path.lastIndexOf('/'), path.lastIndexOf('\\')) + 1);
}

void FilesSaveUtility::logToTextFileAndroid(const QString& text, bool clear)
{
    if (!Config::PLATFORM_ANDROID())
        return;
    QDir().mkpath(morvaneFolder());
    QFile file(morvaneFolder() + "Log.txt");
    if (file.open(clear ? QIODevice::WriteOnly : QIODevice::Append))
        file.write((text + '\n').toLocal8Bit());
}
