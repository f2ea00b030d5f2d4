/*
 * Declares a full-screen form for a promocode that fills in the hooks of its base class: it makes
 * the fields, draws them, and shows an error or success.
 */
#pragma once

#include "screens/promocodes/PromocodeScreenBase.h"

class BottomButtons;
class Picture;
class ScrollPanel;
class TopBarScreen;

// Takes the code of the friend who has brought the user to the app.
class EnterPromocodeScreen : public PromocodeScreenBase {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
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
    std::shared_ptr<Picture> addText();
    // Centres the text across the panel; y is counted from the top of the panel's content.
    void drawText(Picture& picture, const QString& text, int size, Rgb colour, double y);
    void drawError();
    void scrollToError();
    void clearError();

    std::shared_ptr<TopBarScreen> m_topBar {};
    std::shared_ptr<ScrollPanel> m_panel {};
    std::shared_ptr<Picture> m_instruction {};
    std::shared_ptr<Picture> m_error {};
    // Kept beside its picture so that it can be drawn again for another width; empty when no error
    // is shown.
    QString m_errorText {};
    std::shared_ptr<Sprite> m_mark {}; // once the code is accepted
    std::shared_ptr<BottomButtons> m_buttons {};
};
