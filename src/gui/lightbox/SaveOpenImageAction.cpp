/*
 * Saves the picture of a view to the gallery, or opens the gallery if the file is already there.
 * Whether a file exists for m_url decides the icon, whether a tap is possible and what it does.
 * The bitmap is asked of m_source at each use and not kept, so it is the one on show at that
 * moment.
 */
#include "gui/lightbox/SaveOpenImageAction.h"

#include "Config.h"
#include "gui/lightbox/IBitmapProvider.h"
#include "langs/Lang.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/photoGaleryManager/FilesSaveUtility.h"
#include "sys/toastMessage/ToastMessage.h"

namespace {
bool isRefused()
{
    // Only a clear refusal counts; in any other state the save is tried.
    const auto access = FilesSaveUtility::currentIosImageAccessState();
    return Config::PLATFORM_APPLE()
        && (access == E_IosImagesAccesState::denied || access == E_IosImagesAccesState::restricted);
}
}

SaveOpenImageAction::SaveOpenImageAction(const QString& url, const std::shared_ptr<IBitmapProvider>& source)
    : m_url(url)
    , m_source(source)
{
}

std::optional<IconId> SaveOpenImageAction::getIconClass() const
{
    return FilesSaveUtility::getIsFileExists(m_url) ? IconId::PhotoIcon : IconId::DownloadIcon;
}

// The viewer may still be loading it, or there is none.
bool SaveOpenImageAction::isPossible() const
{
    return FilesSaveUtility::getIsFileExists(m_url) || (m_source && m_source->getBitmapData());
}

void SaveOpenImageAction::execute()
{
    if (FilesSaveUtility::getIsFileExists(m_url))
        FilesSaveUtility::openGalleryIfFileExists(m_url);
    else if (isRefused())
        DialogManager::alert({.title = Lang::permissionInfo, .text = Lang::acsessToPhotosDenied});
    else
        save();
}

void SaveOpenImageAction::save()
{
    // Asked again here, since the view may have dropped its bitmap after the button became active.
    const auto bitmap = m_source ? m_source->getBitmapData() : nullptr;
    if (!bitmap || bitmap->isDisposed())
        return;
    ToastMessage::display(Lang::textSaving);
    // Added before the save starts, so a report that comes during the call is heard, too.
    FilesSaveUtility::signalOnImageSaved.add(bind<&SaveOpenImageAction::onSaved>(this));
    FilesSaveUtility::saveFileToForGallery(bitmap, m_url);
}

void SaveOpenImageAction::onSaved()
{
    // One report ends the wait; otherwise later saves would show this message again.
    FilesSaveUtility::signalOnImageSaved.remove(bind<&SaveOpenImageAction::onSaved>(this));
    ToastMessage::display(Lang::textSaved);
}

void SaveOpenImageAction::dispose()
{
    // A save may still be running; its report must not reach an action that has ended.
    FilesSaveUtility::signalOnImageSaved.remove(bind<&SaveOpenImageAction::onSaved>(this));
    m_source = nullptr;
    ScreenAction::dispose();
}
