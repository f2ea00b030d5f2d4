/*
 * Declares the tab that shows the question board. Its parts are made in createView, and the other
 * methods count on that having run.
 */
#pragma once

#include "screens/base/BaseScreen.h"

class BanStatusClip;
class QuestionsBoard;
class StatusClip;

// The question service as a tab of the home screen.
class InnerQuestionsScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void drawViewLang() override;
    void activateScreen() override;
    void deactivateScreen() override;
    void clearView() override;
    void dispose() override;
    QString getAdditionalDebugInfo() const override;

protected:
    void createView() override;
    void drawView() override;

private:
    // Handed to the ban strip as its callback.
    void openSettings();
    void onLoadStart();
    void onLoadEnd();

    std::shared_ptr<QuestionsBoard> m_board {};
    std::shared_ptr<StatusClip> m_statusClip {};
    std::shared_ptr<BanStatusClip> m_banStrip {};
};
