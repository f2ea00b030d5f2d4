#pragma once

#include "screens/promocodes/PromocodeScreenBase.h"

class BitmapButton;
class IconButton;
class Picture;

// Asks who is new for the code of the friend who has brought him: a panel that slides down from the top.
class EnterPromocodePopup : public PromocodeScreenBase {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void onBack() override { close(); }
    void dispose() override;

protected:
    void createView() override;
    std::shared_ptr<PromocodeFields> createFields() override;
    void drawView() override;
    void close() override;
    void showError(const QString& error) override;
    void showSuccess() override;
    void updateActivity() override;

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
    void onClosed();

    bool m_isFirstTime = true;
    int m_drawnWidth = 0;
    bool m_isClosing = false;
    QString m_text {}; // of the description
    std::shared_ptr<Sprite> m_backdrop {};
    std::shared_ptr<Sprite> m_panel {};
    std::shared_ptr<Sprite> m_ground {}; // as high as what lies on it
    std::shared_ptr<Picture> m_description {};
    std::shared_ptr<IconButton> m_help {};
    std::shared_ptr<BitmapButton> m_cancel {};
    std::shared_ptr<BitmapButton> m_send {};
};
