#pragma once

#include "screens/base/BaseScreen.h"
#include "sys/auth/OwnProfile.h"

class Input;
class Picture;
class Preloader;
class RoundedButton;
class ScrollPanel;
class TopBarScreen;

// Where the signed-in user changes his own first and last name. Always leads back to the home screen.
class EditUserInfoScreen : public BaseScreen {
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
    // Lies in the screen's data, for who comes back after a call.
    struct Typed : Object {
        QString name {};
        QString surname {};
    };

    std::shared_ptr<Input> makeField(const QString& label);
    void drawFields(int width);
    void fillNames();
    void keepTyped();
    void takeName();
    void takeSurname();
    void save();
    void onChanged(const OwnProfile::ProfileChange& change);
    void updateActivity();

    QString m_name {}; // as accepted last
    QString m_surname {};
    QString m_filledName {}; // from the profile
    QString m_filledSurname {};
    QString m_requestId {}; // null unless a change is on its way

    std::shared_ptr<TopBarScreen> m_topBar {};
    std::shared_ptr<ScrollPanel> m_panel {};
    std::shared_ptr<Picture> m_heading {};
    std::shared_ptr<Input> m_nameField {};
    std::shared_ptr<Input> m_surnameField {};
    std::shared_ptr<Sprite> m_lines {};
    std::shared_ptr<RoundedButton> m_button {};
    std::shared_ptr<Preloader> m_spinner {};
};
