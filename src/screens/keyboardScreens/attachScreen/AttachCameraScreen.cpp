/*
 * Makes two labelled buttons anew on each call, the photo one before the video one, and gives them
 * to the base class to lay out.
 */
#include "screens/keyboardScreens/attachScreen/AttachCameraScreen.h"

#include "data/screenAction/customActions/OpenCameraPhotoAction.h"
#include "data/screenAction/customActions/OpenCameraVideoAction.h"
#include "langs/Lang.h"
#include "screens/keyboardScreens/attachScreen/labelledButton.h"

ActionPanel::Buttons AttachCameraScreen::createButtons() const
{
    return {
        labelledButton<OpenCameraPhotoAction>(Lang::makePhoto),
        labelledButton<OpenCameraVideoAction>(Lang::makeVideo),
    };
}
