#pragma once

#include "screens/base/BaseScreen.h"

class CodeEntry;
class Country;
class Input;
class Layout;
class LoginButton;
class LoginSms;
class Picture;
class Preloader;
class PrivacyText;
class ScrollPanel;
struct PHPRespond;

// Signs in by phone number and code.
class AuthScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void drawViewLang() override;
    void activateScreen() override;
    void deactivateScreen() override;
    void onBack() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

private:
    // The country is known by what the server guesses, by what was chosen, or not yet.
    void askForCountry();
    void onLocation(const PHPRespond& respond);
    void pickCountry();
    void onCountryPicked(const std::shared_ptr<Country>& country);
    void applyCountry(const std::shared_ptr<Country>& country, bool fillNumber);

    void onRequestCode();
    void requestCode();
    void onCodeRequested(bool error);

    void enterCodeEntry();
    void leaveCodeEntry();
    void onCancel();
    void onVerify();
    void sendCode();
    void onCodeChecked(bool error);
    void requestCall();
    void onSmsCode(const QString& code);

    enum class Reply { None, ToNumber, ToCode };
    void await(Reply reply); // the main button is off meanwhile
    void updateMainButton();
    void showSpinner();
    void hideSpinner();
    void drawOnceTurned();
    void drawBackground();
    void drawMainButton();
    void drawLabel();

    std::shared_ptr<ScrollPanel> m_panel {};
    std::shared_ptr<Layout> m_layout {};
    std::shared_ptr<Picture> m_picture {};
    std::shared_ptr<Input> m_input {};
    std::shared_ptr<LoginButton> m_requestBtn {};
    std::shared_ptr<CodeEntry> m_codeEntry {};
    std::shared_ptr<PrivacyText> m_privacy {};
    std::shared_ptr<LoginSms> m_sms {};
    std::shared_ptr<Preloader> m_spinner {};

    QString m_currentPhone {};
    Reply m_awaited = Reply::None;
    int m_codeRequests = 0; // under way
    bool m_countryPicked = false;
    int m_fullWidth = 0;
    int m_fullHeight = 0; // the privacy text keeps its place when the keypad comes
    int m_buttonWidth = 0;
};
