/*
 * Asks for a source in a dialog, then waits for the gallery or camera to deliver a picture. Three
 * things can be pending on the way: the dialog's closing, a give-up delayed by one frame, and the
 * picture's arrival. Each step first drops them all through stopWaiting(), so a stale event cannot
 * finish the action twice.
 */
#include "screens/actions/SelectImageAction.h"

#include "data/LinkRow.h"
#include "gui/list/renderers/ListLinkWithIcon.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "sys/photoGaleryManager/PhotoGaleryManager.h"
#include "type/Screens.h"

std::vector<std::shared_ptr<LinkRow>> SelectImageAction::sources()
{
    return {make<LinkRow>(Lang::selectFromGallery, Gallery, IconId::GalleryIcon),
        make<LinkRow>(Lang::makePhoto, Camera, IconId::PhotoShotIcon)};
}

void SelectImageAction::execute()
{
    DialogManager::showDialog(Screens::ScreenLinksDialog,
        pickerData<LinkRow>({
            .title = title.isEmpty() ? QString(Lang::selectImage) : title,
            .rows = sources(),
            .renderer = rendererOf<ListLinkWithIcon>,
            .callback = answerTo<&SelectImageAction::onSource>(this),
        }));
    // Added after showDialog(), so a closing signalled during that call is not taken for this
    // dialog's.
    DialogManager::S_CLOSE_DIALOG.add(bind<&SelectImageAction::onDialogClosed>(this));
}

void SelectImageAction::onSource(const std::shared_ptr<LinkRow>& source)
{
    stopWaiting();
    // The answer may find the action already ended; nothing may be started then.
    if (disposed)
        return;
    if (source->id != Gallery && source->id != Camera)
        return fail();
    // Added before the request, so that even an immediate result is heard.
    PhotoGaleryManager::S_GALLERY_IMAGE_LOADED.add(bind<&SelectImageAction::onPicked>(this));
    if (source->id == Gallery)
        PhotoGaleryManager::takeImage({});
    else
        PhotoGaleryManager::takeCamera({});
}

void SelectImageAction::onPicked(bool success, const std::shared_ptr<ImageBitmapData>& picture, const QString& message)
{
    stopWaiting();
    // Success without a picture is treated as a failure.
    if (success && picture)
        succeed(picture);
    else if (message.isEmpty())
        fail();
    else
        fail(message);
}

// The back key closes the dialog without an answer; otherwise the answer may come right after the closing.
void SelectImageAction::onDialogClosed()
{
    stopWaiting();
    // If an answer arrives within this frame, onSource() cancels the give-up; otherwise the action
    // fails silently.
    Delayed::frames(1, bind<&SelectImageAction::giveUp>(this));
}

void SelectImageAction::stopWaiting()
{
    DialogManager::S_CLOSE_DIALOG.remove(bind<&SelectImageAction::onDialogClosed>(this));
    Delayed::cancel(bind<&SelectImageAction::giveUp>(this));
    PhotoGaleryManager::S_GALLERY_IMAGE_LOADED.remove(bind<&SelectImageAction::onPicked>(this));
}

void SelectImageAction::dispose()
{
    stopWaiting();
    ScreenAction::dispose();
}
