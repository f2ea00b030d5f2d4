/*
 * Takes the view off the stage once; a repeated dispose() finds none.
 */
#include "sys/mobileClip/MobileClip.h"

void MobileClip::dispose()
{
    _isDisposed = true;
    if (!_view)
        return;
    _view->removeFromParent();
    if (_view->hasGraphics())
        _view->graphics().clear();
    _view = nullptr;
}
