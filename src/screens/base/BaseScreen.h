#pragma once

#include "platform/Sprite.h"
#include "screens/base/ScreenParams.h"
#include "vo/screen/ScreenData.h"

#include <functional>
#include <vector>

// The base of every screen and dialog. Its manager drives it: setInitialSize, initScreen, setWidthAndHeight,
// activateScreen; later deactivateScreen, and either dispose or another initScreen with new data.
class BaseScreen : public Object {
public:
    virtual void initScreen(const std::shared_ptr<ScreenData>& data);
    void setInitialSize(int width, int height);
    virtual void setWidthAndHeight(int width, int height);
    virtual void drawViewLang() { drawView(); } // after a change of language

    virtual void activateScreen(); // input on
    virtual void deactivateScreen();
    virtual void clearView();
    virtual void dispose();

    virtual void onBack();
    virtual void onHide() {} // is being replaced: its picture is taken, it is still whole
    virtual void onShowComplete() {} // stands in place, not yet active
    virtual void showRecent() {} // for a panel of the chat's keyboard: it has come up again
    virtual QString getAdditionalDebugInfo() const { return {}; }

    // Around the taking of a picture of the view: video and native inputs do not show in one.
    virtual void startRenderingBitmap() {}
    virtual void stopRenderingBitmap() {}

    const std::shared_ptr<Sprite>& view() const { return _view; }
    ScreenParams& params() { return _params; }
    const std::shared_ptr<ScreenData>& data() const { return _data; }
    bool isDisposed() const { return _isDisposed; }
    bool isActivated() const { return _isActivated; }

protected:
    void construct() override { createView(); }
    // Each override calls its base first and adds its children.
    virtual void createView();
    virtual void drawView() = 0;

    // From now until the screen's end. The signal is a static one: a part's own may end before the screen.
    template <auto& signal, class Handler> void hear(const Handler& handler)
    {
        signal.add(handler);
        m_heard.push_back([handler] { signal.remove(handler); });
    }

    // The data as the screen's own record; null when it was shown with another one.
    template <class T> std::shared_ptr<T> dataAs() const { return std::dynamic_pointer_cast<T>(_data); }

    bool _isActivated = false;
    bool _isDisposing = false;
    bool _isDisposed = false;
    std::shared_ptr<ScreenData> _data {};
    ScreenParams _params {};
    std::shared_ptr<Sprite> _view {};
    int _width = 320;
    int _height = 240;

private:
    std::vector<std::function<void()>> m_heard {}; // each ends one
};
