#pragma once

#include "platform/Picture.h"
#include "platform/Sprite.h"
#include "screens/base/BaseScreen.h"
#include "sys/signals/Signal.h"

#include <optional>
#include <vector>

// Shows one screen at a time in a layer of its own and slides the new one over the old. A request made
// meanwhile waits; a newer one replaces it.
class ScreenManager : public Object {
public:
    static constexpr int DIRECTION_RIGHT_LEFT = 0; // forward
    static constexpr int DIRECTION_LEFT_RIGHT = 1; // back
    static constexpr double usualTime = 0.3; // seconds

    explicit ScreenManager(QString name = {});

    void show(const ScreenClass* screen, const std::shared_ptr<ScreenData>& data = nullptr,
        int direction = DIRECTION_RIGHT_LEFT, double seconds = usualTime);
    void hide(); // until the next show

    void setSize(int width, int height);
    void setBackground(bool shown);
    void refreshEachScreen(); // after a change of language

    // Input and the back key on and off, also for the screen that is still to come.
    void activate();
    void deactivate();
    void ingnoreBackSignal() { m_ignoresBack = true; }
    void listenBackSignal() { m_ignoresBack = false; }

    // Closes the current screen and drops what is still to be shown.
    void disposeCurentScreen();
    // Back to the first show.
    void clear();
    void dispose();

    const std::shared_ptr<Sprite>& view() const { return m_view; }
    const std::shared_ptr<BaseScreen>& currentScreen() const { return m_current; }
    const ScreenClass* currentScreenClass() const { return m_currentClass; }
    bool busy() const { return m_busy; }
    bool isDisposed() const { return m_disposed; }
    // The first kept screen of the class or of one derived from it.
    std::shared_ptr<BaseScreen> getScreenByClass(const ScreenClass& screen) const;

    // Screens are active even while a dialog lies above.
    bool dontActivate = false;

    static Signal<QString> S_SCREEN_INITED; // the class's text; all managers
    Signal<> S_START_SHOW {"ScreenManager.S_START_SHOW"};
    Signal<const ScreenClass*> S_COMPLETE_SHOW {"ScreenManager.S_COMPLETE_SHOW"};

protected:
    void construct() override;

private:
    struct Request {
        const ScreenClass* screen = nullptr;
        std::shared_ptr<ScreenData> data {};
        int direction = DIRECTION_RIGHT_LEFT;
        double seconds = usualTime;
    };
    struct Kept {
        const ScreenClass* screen = nullptr;
        std::shared_ptr<BaseScreen> instance {};
    };

    bool isSameScreen(const Request& request) const;
    void leaveCurrent();
    void build();
    void present();
    void slide(double part);
    void complete();
    void announceSame();

    std::shared_ptr<BaseScreen> keptOrNew(const ScreenClass& screen);
    void forget(const ScreenClass* screen);
    void forgetAll();
    void cancelPending();
    void takePicture(std::shared_ptr<Picture>& holder, const char* name, bool keepBitmap);
    void freePictures();
    void activateCurrent();
    void drawBackground();
    void onBackPressed();
    void log(const QString& what, const QString& data = {}) const;

    QString m_name;
    std::shared_ptr<Sprite> m_view {};
    std::shared_ptr<Sprite> m_box {};
    bool m_hasBackground = true;
    int m_width = 320;
    int m_height = 240;
    std::shared_ptr<BaseScreen> m_current {};
    const ScreenClass* m_currentClass = nullptr;
    bool m_busy = false;
    bool m_isActive = true;
    bool m_ignoresBack = false;
    bool m_disposed = false;
    QString m_identity {};
    Request m_request {};
    Request m_shown {};
    std::optional<Request> m_waiting {};
    std::vector<Kept> m_kept {};
    std::shared_ptr<Picture> m_oldPicture {};
    std::shared_ptr<Picture> m_newPicture {};
};
