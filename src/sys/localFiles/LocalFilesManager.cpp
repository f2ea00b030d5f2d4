/*
 * Downloads the files of chats into the store folder and tells how each one stands. loadFile()
 * notes the status and the loader; reports come to onReport(), which passes size and progress on
 * and gives a finished body to onComplete() for writing. The list of loaders says which loads are
 * still wanted: one that has gone from it counts as cancelled, even while its file is being
 * written. A status is answered from memory first and from the disk otherwise.
 */
#include "sys/localFiles/LocalFilesManager.h"

#include "Config.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "sys/auth/OfSession.h"
#include "sys/localFiles/FileLoader.h"
#include "sys/notificationManager/InnerNotificationManager.h"
#include "sys/photoGaleryManager/FilesSaveUtility.h"
#include "sys/store/Store.h"
#include "utils/Digest.h"
#include "utils/isolated.h"

#include <QFileInfo>
#include <QHash>
#include <QUrl>

#include <algorithm>
#include <vector>

namespace {
using Loader = std::shared_ptr<FileLoader>;

struct State {
    // By file id. An id without an entry has its status looked up on the disk.
    QHash<QString, QString> statuses {};
    // A loader stays here until its file is written, not just until it has arrived.
    std::vector<Loader> loaders {};
};

constinit OfSession<State> state;

// The name comes from another user and must not lead out of the folder.
QString safeName(const QString& fileName)
{
    // Control characters go before the comparison, so a name of two dots with a line break between
    // them is also caught and becomes "file".
    QString name = FilesSaveUtility::getFileName(fileName);
    name.removeIf([](QChar character) { return character.category() == QChar::Other_Control; });
    return name.isEmpty() || name == "." || name == ".." ? "file" : name;
}

QString pathOf(const QString& fileId, const QString& fileName)
{
    // The hash of the id names the folder, so two files called "scan.pdf" don't overwrite each
    // other and no character of the id gets into the path.
    return LocalFilesManager::storeDirectory() + '/' + Digest::md5(fileId) + '/' + safeName(fileName);
}

// At logout: a file that came later would lie in the next user's folder.
void cancelAll()
{
    // A copy, because cancelLoadFile() erases from the list that would otherwise be walked here.
    const auto loaders = state().loaders;
    for (const Loader& loader : loaders)
        LocalFilesManager::cancelLoadFile(loader->fileId());
}

void announce(const Loader& loader)
{
    const QString& name = loader->getFileName();
    const QString title = Lang::fileLoadedNotificationTitle;
    InnerNotificationManager::pushNewMessageNotification(
        name.isEmpty() ? title : title + ": " + isolated(name),
        [loader] {
            // Looked up when the user taps, since the file may have gone by then; in that case
            // nothing opens.
            const QString file = LocalFilesManager::getFileByName(loader->fileId(), loader->getFileName());
            if (!file.isNull())
                Application::openUrl(file);
        },
        loader, NotificationVO::TYPE_FILE);
}

void finish(LoadFileData report, const char* status)
{
    // The status is stored before the signal, so a listener that calls getFileStatus() gets the
    // new one.
    state().statuses[report.fileId] = status;
    report.status = status;
    LocalFilesManager::S_FILE_LOAD_STATUS.invoke(report);
}

void onComplete(const LoadFileData& report, const Loader& loader)
{
    const QString path = pathOf(report.fileId, loader->getFileName());
    // Writing ends later, so the callback holds the report and the loader. Erasing the loader is
    // also the test: zero erased means that cancelLoadFile() was faster, and then neither status
    // nor notification follows.
    Store::saveFile(path, report.data, [report, loader](const QByteArray&, bool error, const QString&) {
        if (std::erase(state().loaders, loader) == 0)
            return; // cancelled meanwhile
        if (!error)
            announce(loader);
        finish(report, error ? LocalFileStatus::LOAD_ERROR : LocalFileStatus::LOADED);
    });
}

void onReport(const LoadFileData& report, const Loader& loader)
{
    if (report.status == FileLoader::COMPLETE)
        return onComplete(report, loader);
    if (report.status == LocalFileStatus::FILE_SIZE || report.status == LocalFileStatus::PROGRESS)
        return LocalFilesManager::S_FILE_LOAD_STATUS.invoke(report);
    // A refusal and a failed connection both end here, and listeners see LOAD_ERROR for either.
    std::erase(state().loaders, loader);
    finish(report, LocalFileStatus::LOAD_ERROR);
}
}

void LocalFilesManager::loadFile(const QString& fileId, const QString& fileName)
{
    Store::S_CLEARING.add(&cancelAll);
    state().statuses[fileId] = LocalFileStatus::LOADING;
    const auto loader = make<FileLoader>(&onReport);
    state().loaders.push_back(loader);
    loader->loadRemoteFile(fileId, fileName);
}

void LocalFilesManager::cancelLoadFile(const QString& fileId)
{
    // With the status gone, the next getFileStatus() asks the disk again instead of answering
    // LOADING.
    state().statuses.remove(fileId);
    std::erase_if(state().loaders, [&](const Loader& loader) {
        const bool isCancelled = loader->fileId() == fileId;
        if (isCancelled)
            loader->dispose();
        return isCancelled;
    });
}

QString LocalFilesManager::getFileStatus(const QString& fileId, const QString& fileName)
{
    const auto known = state().statuses.constFind(fileId);
    if (known != state().statuses.constEnd())
        return *known;
    if (!isFileWithNameExist(fileId, fileName))
        return LocalFileStatus::NOT_FOUND;
    // A found file is remembered and saves later looks at the disk. A missing one is not, so it is
    // noticed once it appears.
    return state().statuses[fileId] = LocalFileStatus::LOADED;
}

bool LocalFilesManager::isFileWithNameExist(const QString& fileId, const QString& fileName)
{
    return QFileInfo::exists(pathOf(fileId, fileName));
}

QString LocalFilesManager::getFileByName(const QString& fileId, const QString& fileName)
{
    if (!isFileWithNameExist(fileId, fileName))
        return {};
    // Encoded, so that a space in the name becomes %20 and the result can be opened as an address.
    return QUrl::fromLocalFile(pathOf(fileId, fileName)).toString(QUrl::FullyEncoded);
}

// Without a dot lastIndexOf() gives -1 and the whole name comes back: "README" stays "README".
QString LocalFilesManager::getFileType(const QString& fileName) { return fileName.mid(fileName.lastIndexOf('.') + 1); }

IconId LocalFilesManager::getFileIconClassByName(const QString& fileName)
{
    const QString type = getFileType(fileName).toLower();
    return type == "doc" ? IconId::FileTypeIconDoc
        : type == "zip"  ? IconId::FileIconArchive
        : type == "pdf"  ? IconId::FileIconPdf
                         : IconId::FileIconGeneral;
}

QString LocalFilesManager::storeDirectory()
{
    // Worked out at the first call and kept for the whole run.
    static const QString folder
        = Config::PLATFORM_ANDROID() ? Device::documentsFolder() + "/download" : Store::storeDirectory();
    return folder;
}
