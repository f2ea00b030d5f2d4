#pragma once

#include "screens/base/BaseScreen.h"

class BitmapButton;
class IconButton;
class Picture;
class Preloader;
class PromocodeFields;

// Asks who is new for the code of the friend who has brought him: a panel that slides down from the top.
class EnterPromocodePopup : public BaseScreen {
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
    std::shared_ptr<BitmapButton> makePill(const Callback<>& onTap);
    void drawPill(BitmapButton& pill, const QString& text, bool isFilled) const;
    int pillWidth() const;
    void drawDescription();
    void place(double seconds);
    double panelHeight() const;

    void onEdit();
    void changeDescription();
    void onHelp();
    void send();
    void onResult(bool success, const QString& error);
    void showSuccess();
    void close();
    void onClosed();
    void setLocked(bool locked);
    void updateActivity();

    bool m_isFirstTime = true;
    bool m_isLocked = false;
    bool m_isAccepted = false;
    bool m_isClosing = false;
    QString m_text {}; // of the description
    std::shared_ptr<Sprite> m_backdrop {};
    std::shared_ptr<Sprite> m_panel {};
    std::shared_ptr<Sprite> m_ground {}; // as high as what lies on it
    std::shared_ptr<Picture> m_description {};
    std::shared_ptr<IconButton> m_help {};
    std::shared_ptr<PromocodeFields> m_fields {};
    std::shared_ptr<BitmapButton> m_cancel {};
    std::shared_ptr<BitmapButton> m_send {};
    std::shared_ptr<Preloader> m_spinner {};
};
