#pragma once

#include "platform/Timer.h"
#include "screens/base/BaseScreen.h"

#include <optional>

class Country;
class Input;
class Layout;
class LoginButton;
class Picture;
class Preloader;
class ResendButton;
class ScrollPanel;
class TextField;
struct PHPRespond;
struct StatusEvent;

// Signs in by phone number and code.
class AuthScreen : public BaseScreen {
public:
    AuthScreen();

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
    void askLocation();
    void onLocation(const PHPRespond& respond);
    void pickCountry();
    void onCountryPicked(const std::shared_ptr<Country>& country);
    void applyCountry(const std::shared_ptr<Country>& country, bool fillNumber);

    void onRequestCode();
    void requestCode();
    void onCodeRequested(bool error);
    void resendCode();

    void enterCodeEntry();
    void leaveCodeEntry();
    void onCancel();
    void onVerify();
    void sendCode();
    void onCodeChecked(bool error);

    void startCallCountdown();
    void onCallTick();
    void showCallCountdown();
    void offerCall();
    void onRequestCall();
    void unlockCall();
    void listenForSms(bool listen);
    void onNativeStatus(const StatusEvent& event);

    bool isInCodeEntry() const;
    void setWaiting(bool& flag, bool waiting);
    void updateMainButton();
    void showSpinner();
    void hideSpinner();
    void drawBackground();
    void drawButtons();
    void drawMainButton();
    void drawLabel();
    void drawPrivacy();
    void placePrivacy();
    void onPrivacyTap();
    int buttonWidth() const { return m_buttonWidth; }

    std::shared_ptr<ScrollPanel> m_panel {};
    std::shared_ptr<Layout> m_layout {};
    std::shared_ptr<Picture> m_picture {};
    std::shared_ptr<Input> m_input {};
    std::shared_ptr<LoginButton> m_requestBtn {};
    std::shared_ptr<LoginButton> m_cancelBtn {};
    std::shared_ptr<ResendButton> m_resendBtn {};
    std::shared_ptr<LoginButton> m_callBtn {};
    std::shared_ptr<TextField> m_countdown {};
    std::shared_ptr<TextField> m_privacy {};
    std::shared_ptr<Preloader> m_spinner {};

    QString m_currentPhone {};
    bool m_isWaitingForPhoneValidation = false;
    bool m_isWaitingForCodeValidation = false;
    bool m_countryPicked = false;
    bool m_listensForSms = false;
    Timer m_callTimer;
    int m_callRest = 0; // seconds until a call is offered
    int m_fullHeight = 0; // the privacy text keeps its place when the keypad comes
    int m_buttonWidth = 0;
};
