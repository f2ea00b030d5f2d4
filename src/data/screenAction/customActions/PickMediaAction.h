#pragma once

#include "data/screenAction/ScreenAction.h"
#include "sys/photoGaleryManager/PhotoGaleryManager.h"

// Lets the user pick what a chat then sends: the open one, or the one whose uid the additional data holds as a
// TextValue. Its data is its caption.
class PickMediaAction : public ScreenAction {
protected:
    PhotoGaleryManager::Pick pick(bool includeVideo) const;
};
