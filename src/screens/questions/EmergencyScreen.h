#pragma once

#include "screens/base/BaseScreen.h"

class Picture;
class QuestionsBoard;
class TopBarScreen;

// The question service as a screen of its own.
class EmergencyScreen : public BaseScreen {
public:
    // The strip above the questions is there again, although the user has closed it.
    static void resetClosed();

    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void drawViewLang() override;
    void activateScreen() override;
    void deactivateScreen() override;
    void clearView() override;
    void dispose() override;
    void onBack() override;

protected:
    void createView() override;
    void drawView() override;

private:
    void openSupport();

    std::shared_ptr<QuestionsBoard> m_board {};
    std::shared_ptr<TopBarScreen> m_topBar {};
    std::shared_ptr<Picture> m_logo {};
};
