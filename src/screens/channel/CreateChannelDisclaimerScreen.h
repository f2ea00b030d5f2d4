#pragma once

#include "langs/LangText.h"
#include "screens/base/BaseScreen.h"

class Picture;
class ScrollPanel;
class StepButtons;
class TopBarScreen;

// Stands before the form for a new channel: only who has a payments account may start one, and he agrees to the rules.
class CreateChannelDisclaimerScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void clearView() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

private:
    enum class State {
        LoadUserStatus, // also after a failure: leaving and coming back asks again
        NeedPayments,
        Disclaimer,
    };
    void show(State state, const QString& text, const QString& next = {});
    void drawText();
    void clearText();
    void showError();
    void onAccountChecked(bool error, int exists);
    void onNext();
    void openPayments();

    State m_state = State::LoadUserStatus;
    QString m_text {};
    std::shared_ptr<TopBarScreen> m_topBar {};
    std::shared_ptr<ScrollPanel> m_panel {};
    std::vector<std::shared_ptr<Picture>> m_pieces {};
    std::shared_ptr<StepButtons> m_buttons {};
};
