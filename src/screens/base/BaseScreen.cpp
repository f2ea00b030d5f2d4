/*
 * Keeps the state shared by screens: data, size, view and the flags of their life. A size change
 * redraws, and dispose() ends input and the registered signals before the view leaves its parent.
 */
#include "screens/base/BaseScreen.h"

#include "MobileGui.h"
#include "type/Screens.h"

void BaseScreen::createView() { _view = make<Sprite>(); }

void BaseScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    _data = data;
    _params = {};
}

void BaseScreen::setInitialSize(int width, int height)
{
    _width = width;
    _height = height;
}

void BaseScreen::setWidthAndHeight(int width, int height)
{
    setInitialSize(width, height);
    // A screen on its way out keeps its new size but is not drawn again.
    if (!_isDisposing)
        drawView();
}

// A disposed screen cannot be activated again.
void BaseScreen::activateScreen() { _isActivated = !_isDisposed; }

void BaseScreen::deactivateScreen() { _isActivated = false; }

void BaseScreen::clearView()
{
    if (_view && _view->hasGraphics())
        _view->graphics().clear();
}

void BaseScreen::dispose()
{
    // Set before the clean-up starts, this flag stops a nested call from repeating it.
    if (_isDisposing)
        return;
    _isDisposing = true;
    deactivateScreen();
    // Parts tell of their own end, too.
    for (const auto& end : std::exchange(m_heard, {}))
        end();
    clearView();
    _view->removeFromParent();
    _isDisposed = true;
}

void BaseScreen::onBack()
{
    if (_data && _data->backScreen)
        MobileGui::changeMainScreen(*_data->backScreen, _data->backScreenData, 1);
    else
        MobileGui::changeMainScreen(Screens::RootScreen, nullptr, 1);
}
