#pragma once

#include "screens/base/BaseScreen.h"

class BottomButtons;
class Picture;
class Preloader;
class PromocodeFields;
class ScrollPanel;
class TopBarScreen;

// Takes the code of the friend who has brought the user to the app.
class EnterPromocodeScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void onBack() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

private:
    std::shared_ptr<Picture> addText();
    void drawText(Picture& picture, const QString& text, int size, Rgb colour, double y);
    void clearError();
    void send();
    void onResult(bool success, const QString& error);
    void showSuccess();
    void setLocked(bool locked);
    void updateActivity();

    bool m_isLocked = false;
    bool m_isAccepted = false;
    std::shared_ptr<TopBarScreen> m_topBar {};
    std::shared_ptr<ScrollPanel> m_panel {};
    std::shared_ptr<Picture> m_instruction {};
    std::shared_ptr<PromocodeFields> m_fields {};
    std::shared_ptr<Picture> m_error {};
    std::shared_ptr<BottomButtons> m_buttons {};
    std::shared_ptr<Preloader> m_spinner {};
};
