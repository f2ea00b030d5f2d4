#pragma once

#include "platform/Sprite.h"
#include "screens/base/ScreenManager.h"

class Stage;

// The shell's layers, bottom to top: main screens, image viewer and puzzle, service screens, dialogs; and the
// black ground that dims what lies below the topmost of them.
class Layers : public Object {
public:
    Layers(std::shared_ptr<Sprite> container, Stage* stage);

    const std::shared_ptr<ScreenManager>& main() const { return m_main; }
    const std::shared_ptr<ScreenManager>& service() const { return m_service.manager; }

    // For the stage's size left above the keyboard; tries again later while the stage has none.
    void layOut();
    // The session has ended: nothing of it stays on the screen.
    void clear();

protected:
    void construct() override;

private:
    struct Layer {
        std::shared_ptr<Sprite> box {};
        std::shared_ptr<ScreenManager> manager {};
        bool isShown() const { return manager->view()->parent() != nullptr; }
    };

    Layer makeLayer(const char* name);
    void layOutMain(bool isOnTop, int usableHeight);
    void layOutAbove(int usableHeight);
    void showDialog(const ScreenClass* dialog, const std::shared_ptr<ScreenData>& data, double opacity);
    void closeDialog();
    void showService(
        const ScreenClass* screen, const std::shared_ptr<ScreenData>& data, double seconds, double opacity);
    void closeService();
    void backToService();
    void empty(Layer& layer);
    void activateTopmost();
    void onCover();
    void onViewerOpened();
    void onViewerClosed();

    void dim(const Layer& layer, double opacity);
    void onDimmed();
    void showAll();
    void undim();
    void removeDimmer();

    std::shared_ptr<Sprite> m_container;
    Stage* m_stage;
    std::shared_ptr<ScreenManager> m_main {};
    std::shared_ptr<Sprite> m_dimmer {};
    bool m_isMainShort = false; // for a keyboard
    QSize m_laidOutFor {};
    Layer m_service {};
    Layer m_dialogs {};
};
