/*
 * Leads the user from a country to a phone number and on to the code sent to it, with one input
 * field and one main button whose meaning changes with the step. A country, guessed or picked,
 * goes through applyCountry, which shows the button; a granted request ends in enterCodeEntry, and
 * leaveCodeEntry undoes that. m_awaited holds the answer being waited for and, together with
 * _isActivated, decides whether the button works. The requests set off by the button leave one
 * frame after the tap, so their answers and their timers may meet a screen that has moved on or is
 * gone.
 */
#include "screens/AuthScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/CountriesData.h"
#include "gui/components/Layout.h"
#include "gui/components/Preloader.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/setActive.h"
#include "gui/input/Input.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "screens/auth/CodeEntry.h"
#include "screens/auth/LoginPhone.h"
#include "screens/auth/LoginSms.h"
#include "screens/auth/PrivacyText.h"
#include "sys/assets/makeIcon.h"
#include "sys/auth/Auth.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/php/PHP.h"
#include "sys/pool/Pool.h"
#include "sys/softKeyboard/SoftKeyboard.h"
#include "type/Screens.h"
#include "utils/Convert.h"

namespace {
// onVerify turns down five characters without asking the server; six or more are sent.
constexpr int codeLength = 6;
constexpr double secondsUntilAskedAnew = 5;

QString withDots(const LangText& text) { return text + QStringLiteral("..."); }
}

void AuthScreen::createView()
{
    BaseScreen::createView();
    m_panel = make<ScrollPanel>();
    m_panel->setBackground(false);
    _view->addChild(m_panel->view());
    m_layout = make<Layout>(
        m_panel->containerBox(), QString::fromLatin1(Layout::UP_DOWN), Config::fingers(0.1), Layout::ALIGN_CENTER);

    m_picture = make<Picture>();
    m_input = Pool::getItem<Input>();
    m_input->setParams(withDots(Lang::selectYourCountryCode), QString::fromLatin1(Input::MODE_BUTTON));
    // Before a country is known the whole field serves as a button to the picker; afterwards the
    // calling code in its info box leads there again.
    m_input->S_TAPPED.add(bind<&AuthScreen::pickCountry>(this));
    m_input->S_INFOBOX_TAPPED.add(bind<&AuthScreen::pickCountry>(this));

    m_requestBtn = make<LoginButton>();
    m_requestBtn->scrollAlong();
    m_requestBtn->setOverflow(Config::MARGIN() / 2, Config::MARGIN(), Config::MARGIN(), Config::MARGIN() / 2);
    // Stays hidden until applyCountry has a calling code, as no number can be put together without
    // one.
    m_requestBtn->hide();

    m_codeEntry = make<CodeEntry>(m_layout);
    m_codeEntry->onCancel = bind<&AuthScreen::onCancel>(this);
    m_codeEntry->onResend = bind<&AuthScreen::requestCode>(this);
    m_codeEntry->onCall = bind<&AuthScreen::requestCall>(this);
    m_codeEntry->onChange = bind<&AuthScreen::drawView>(this);
    m_sms = make<LoginSms>();
    m_sms->onCode = bind<&AuthScreen::onSmsCode>(this);

    // Goes beside the layout, not into it: drawView places it by the room left below the button.
    m_privacy = make<PrivacyText>();
    m_layout->add(m_picture);
    m_layout->add(m_input->view());
    m_layout->add(m_requestBtn);
    m_panel->containerBox()->addChild(m_privacy);
}

void AuthScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    const auto dog = beginIcon(IconId::IntroDogImage, {Config::fingers(4.5), Config::fingers(7)});
    _params.title = QStringLiteral("Authorization");
    m_picture->setBitmap(dog());
    askForCountry();
}

// A keypad takes height from the screen and gives it back: only a turned screen is another one.
void AuthScreen::drawOnceTurned()
{
    const int height = int(MobileGui::stage->height());
    if (_width == m_fullWidth && height == m_fullHeight)
        return;
    // Both start at 0, so the first draw gets this far as well.
    m_fullWidth = _width;
    m_fullHeight = height;
    // Six tenths of the shorter side but at least 250: a width of 400 gives 240 and so 250, one of
    // 1000 gives 600. Turning often leaves the shorter side as it was, and then neither text is
    // drawn again.
    if (const int side = std::max(250, int(std::min(_width, height) * 0.6));
        std::exchange(m_buttonWidth, side) != side) {
        m_codeEntry->draw(m_buttonWidth);
        drawMainButton();
    }
    m_layout->update();
    // What the code entry adds below moves nothing.
    const double content = m_requestBtn->y() + m_requestBtn->height() - m_picture->y();
    // The middle of the content lies at 38 percent of the height: with a height of 1000 and a
    // content of 400 the layout starts at 180. A content of 900 would start at -70 and is held at
    // 0.
    m_layout->setY(std::max(0, int(height * 0.38 - content / 2.0)));
    m_privacy->draw(_width - 2 * Config::DOUBLE_MARGIN());
    drawBackground();
}

void AuthScreen::drawBackground()
{
    const auto picture = drawIcon(IconId::IntroBackImage, m_fullWidth, m_fullHeight, true);
    _view->graphics().clear();
    ImageManager::drawGraphicImage(
        _view->graphics(), picture, {.box = QRectF(0, 0, m_fullWidth, m_fullHeight), .crop = true});
}

// Text and callback change together and follow the code entry, so this has to run after
// m_codeEntry has been entered or left, not before.
void AuthScreen::drawMainButton()
{
    const bool code = m_codeEntry->isEntered();
    m_requestBtn->setText(code ? Lang::verifyCode : Lang::BTN_REQUEST_CODE, m_buttonWidth);
    if (code)
        m_requestBtn->tapCallback = bind<&AuthScreen::onVerify>(this);
    else
        m_requestBtn->tapCallback = bind<&AuthScreen::onRequestCode>(this);
}

void AuthScreen::drawLabel()
{
    // Asked first, because the field keeps its digit mode while the code is typed and the mode
    // alone would give the label of the phone number.
    if (m_codeEntry->isEntered())
        m_input->updateLabelVulue(Lang::enterVerifyCode);
    else if (m_input->getMode() == QLatin1String(Input::MODE_BUTTON))
        m_input->updateLabelVulue(withDots(Lang::selectYourCountryCode));
    else
        m_input->updateLabelVulue(withDots(Lang::enterYourPhone));
}

void AuthScreen::drawViewLang()
{
    // A new language leaves the size as it is, so drawOnceTurned would return early and keep the
    // old words. What it draws with text is therefore drawn here.
    m_codeEntry->draw(m_buttonWidth);
    drawMainButton();
    drawLabel();
    m_privacy->draw(_width - 2 * Config::DOUBLE_MARGIN());
    drawView();
}

void AuthScreen::drawView()
{
    // Comes first, as it sets the full height used further down.
    drawOnceTurned();
    m_panel->setWidthAndHeight(_width, _height, false);
    // On its side the screen gives the field four tenths of the width, upright six. With a finger
    // of 50 and an upright width of 400 that is 240, below the limit of 300 that keeps a finger
    // free on both sides.
    const double share = _width > MobileGui::stage->height() ? 0.4 : 0.6;
    const int inputWidth = std::min(_width - 2 * Config::FINGER_SIZE(), int(_width * share));
    if (m_input->width() != inputWidth)
        m_input->setWidth(inputWidth);

    m_codeEntry->setScreenWidth(_width);
    m_layout->update();
    m_layout->setX((_width - m_layout->width()) / 2);
    m_codeEntry->place(*m_requestBtn);
    const double below = m_requestBtn->y() + m_requestBtn->height();
    // The text sits in the middle of the free room: with a full height of 1000, a button ending at
    // 600 and a text of 100 it starts at 750. Once less than a finger is free it keeps half a
    // finger's distance and may reach below the stage.
    const double free = m_fullHeight - below - m_privacy->height();
    m_privacy->setPosition(Config::DOUBLE_MARGIN(), int(below + std::max(free / 2, 0.5 * Config::FINGER_SIZE())));

    // Comes before the test of what is visible. The scrolling brings the button's lower edge into
    // view but stops at the top of the field: an edge at 700, a margin of 20 and a panel of 400
    // ask for 342, and a field at 300 makes it 300.
    m_panel->update();
    // Above a keypad on a small phone's side there is hardly room for both: the number must be seen.
    if (m_requestBtn->getIsShown() && !m_panel->isItemVisible(*m_requestBtn))
        m_panel->scrollToPosition(
            int(std::min(below + Config::MARGIN() * 2.1 - m_panel->getHeight(), m_input->view()->y())));
    m_panel->hideScrollBar(); // each layout shows it
}

void AuthScreen::askForCountry() { PHP::call_gelLocation(answerTo<&AuthScreen::onLocation>(this)); }

void AuthScreen::onLocation(const PHPRespond& respond)
{
    // Opening the picker is enough to make the guess unwelcome, and from then on a failed request
    // is not repeated either.
    if (_isDisposed || m_countryPicked)
        return;
    // Other errors are not tried again; the field then remains a button to the picker.
    if (respond.isNetworkError())
        Delayed::seconds(secondsUntilAskedAnew, bind<&AuthScreen::askForCountry>(this));
    if (respond.error)
        return;
    // A country set before beats the server's guess, which is read only if there is none.
    const auto chosen = CountriesData::getCurrentCountry();
    applyCountry(chosen ? chosen : Country::read(respond.data), true);
}

void AuthScreen::pickCountry()
{
    m_countryPicked = true;
    const auto data = make<CountryPickerData>();
    data->onCountrySelected = answerTo<&AuthScreen::onCountryPicked>(this);
    DialogManager::showDialog(Screens::ScreenCountryPicker, data);
}

void AuthScreen::onCountryPicked(const std::shared_ptr<Country>& country)
{
    // The stored number is not filled in, since the user may pick another country for a number
    // already typed.
    if (!_isDisposed)
        applyCountry(country, false);
}

void AuthScreen::applyCountry(const std::shared_ptr<Country>& country, bool fillNumber)
{
    // Without a calling code the step, the field and the button stay as they were.
    if (!country || country->phoneCode.isEmpty())
        return;
    CountriesData::setCurrentCountry(country);
    // Comes before the label and the button are drawn, because both ask whether a code is being
    // entered.
    leaveCodeEntry();
    m_input->setMode(QString::fromLatin1(Input::MODE_DIGIT));
    m_input->setInfoBox({.text = QLatin1Char('+') + country->phoneCode});
    drawLabel();
    const QString stored = Auth::getMyPhone();
    // A stored text that does not parse as a number is kept out of the digit field.
    if (fillNumber && !stored.isEmpty() && !std::isnan(Convert::parseNumber(stored)))
        m_input->setValue(stored);
    drawMainButton();
    m_requestBtn->show();
    updateMainButton();
    drawView();
    // The tag leaves the field active, also when the answer came under an open alert.
    if (!_isActivated)
        m_input->deactivate();
}

void AuthScreen::onRequestCode()
{
    // Cuts the plus sign: "+41" gives "41". It is read anew for m_currentPhone, because
    // applyCountry in between may have put another code there.
    const auto callingCode = [this] { return m_input->getInfoBoxValue().mid(1); };
    const LoginPhone phone = LoginPhone::read(m_input->value(), callingCode());
    applyCountry(phone.country, false);
    if (phone.shown != m_input->value())
        m_input->setValue(phone.shown);
    // The corrected text is already shown by now, but nothing is stored or requested without a
    // national part.
    if (phone.national.isNull())
        return;
    Auth::setMyPhone(phone.national);
    m_currentPhone = callingCode() + phone.national;
    // Set before the request leaves: it turns the button off against a second tap and lets
    // onCodeRequested tell this answer from that to a resend.
    await(Reply::ToNumber);
    showSpinner();
    hear<Auth::S_GET_SMS_CODE_RESPOND>(bind<&AuthScreen::onCodeRequested>(this));
    // Leaves one request waiting at most, so that m_codeRequests goes up once for it.
    Delayed::cancel(bind<&AuthScreen::requestCode>(this));
    Delayed::frames(1, bind<&AuthScreen::requestCode>(this));
}

// A resend from the code entry comes straight here, without spinner and without a change of
// m_awaited. It uses the number kept by onRequestCode, since the field now holds the code.
void AuthScreen::requestCode()
{
    ++m_codeRequests;
    Auth::authorize_requestCode(m_currentPhone);
}

void AuthScreen::onCodeRequested(bool error)
{
    // The answer to a resend changes nothing else, also when the user has gone back meanwhile.
    const bool wasAsked = m_awaited == Reply::ToNumber;
    // If a resend is under way when the user goes back and requests again, the count is 2. A
    // refusal brings it to 1 and the spinner keeps turning; the next answer then decides.
    --m_codeRequests;
    m_codeEntry->onReply(error);
    // Nothing tells which one was refused: the other may still be granted.
    if (!wasAsked || (error && m_codeRequests > 0))
        return;
    hideSpinner();
    await(Reply::None);
    if (!error)
        enterCodeEntry();
}

void AuthScreen::enterCodeEntry()
{
    // First of all, since the label and the button depend on it. The same field then loses calling
    // code and number to make room for the code.
    m_codeEntry->enter();
    m_input->removeInfoBox();
    m_input->resetValue();
    drawLabel();
    drawMainButton();
    m_privacy->removeFromParent();
    // Listening starts only now because onSmsCode writes into the field whatever it holds;
    // leaveCodeEntry and dispose end it.
    m_sms->listen();
    drawView();
    if (!_isActivated)
        m_input->deactivate();
}

// The one way back to the phone number.
void AuthScreen::leaveCodeEntry()
{
    // applyCountry also comes here when no code was being entered, so the privacy text is put back
    // only if it has no parent.
    m_sms->stop();
    m_codeEntry->leave();
    if (!m_privacy->parent())
        m_panel->containerBox()->addChild(m_privacy);
}

void AuthScreen::onCancel()
{
    // A late verdict on the abandoned code must not touch the phone step.
    Auth::S_SMS_CODE_VERIFICATION_RESPOND.remove(bind<&AuthScreen::onCodeChecked>(this));
    SoftKeyboard::closeKeyboard();
    m_input->resetValue();
    // Set without await, as applyCountry updates the button once the step has changed.
    m_awaited = Reply::None;
    hideSpinner();
    // Brings back the number that onRequestCode stored.
    applyCountry(CountriesData::getCurrentCountry(), true);
}

void AuthScreen::onVerify()
{
    if (m_input->value().size() < codeLength) {
        // Gives the screen the full height again, which a keypad may have reduced, before the
        // alert opens.
        setWidthAndHeight(_width, int(MobileGui::stage->height()));
        DialogManager::alert({.title = Lang::alertWrongCode, .text = Lang::textWrongCode});
        return;
    }
    // Comes back in onCodeChecked if the code is refused.
    m_codeEntry->hide();
    showSpinner();
    await(Reply::ToCode);
    Auth::S_SMS_CODE_VERIFICATION_RESPOND.add(bind<&AuthScreen::onCodeChecked>(this));
    Delayed::cancel(bind<&AuthScreen::sendCode>(this));
    Delayed::frames(1, bind<&AuthScreen::sendCode>(this));
}

// Reads the field when the frame has passed, not at the tap.
void AuthScreen::sendCode() { Auth::authorize_sendCode(m_currentPhone, m_input->value()); }

void AuthScreen::onCodeChecked(bool error)
{
    await(Reply::None);
    hideSpinner();
    // An accepted code leaves the entry hidden, and nothing further is started here.
    if (error && m_codeEntry->isEntered())
        m_codeEntry->show();
}

void AuthScreen::requestCall() { Auth::authorize_requestCall(m_currentPhone); }

void AuthScreen::onSmsCode(const QString& code)
{
    m_input->setValue(code);
    // A second message while a code is checked only fills the field.
    if (m_awaited == Reply::ToCode)
        return;
    // This may be the alert about a code that was too short.
    if (DialogManager::hasOpenedDialog)
        DialogManager::closeDialog();
    onVerify();
}

void AuthScreen::await(Reply reply)
{
    m_awaited = reply;
    updateMainButton();
}

// An answer that arrives while the screen is inactive does not wake the button; activateScreen
// asks again.
void AuthScreen::updateMainButton() { setActive(_isActivated && m_awaited == Reply::None, m_requestBtn); }

void AuthScreen::showSpinner()
{
    // A second call replaces the spinner instead of adding another to the button.
    hideSpinner();
    const int size = Config::fingers(0.4);
    m_spinner = make<Preloader>(size);
    m_spinner->setPosition(m_requestBtn->width() - size - 10, m_requestBtn->height() / 2);
    m_requestBtn->addChild(m_spinner);
    m_spinner->show();
}

void AuthScreen::hideSpinner()
{
    if (m_spinner)
        m_spinner->dispose();
    m_spinner = nullptr;
}

void AuthScreen::activateScreen()
{
    BaseScreen::activateScreen();
    if (_isDisposed)
        return;
    m_panel->enable();
    m_input->activate();
    updateMainButton();
    m_codeEntry->activate();
    m_privacy->activate();
}

void AuthScreen::deactivateScreen()
{
    // m_awaited is left alone, so a request under way still holds the button back after the
    // return.
    BaseScreen::deactivateScreen();
    m_panel->disable();
    m_input->deactivate();
    m_requestBtn->deactivate();
    m_codeEntry->deactivate();
    m_privacy->deactivate();
    SoftKeyboard::closeKeyboard();
}

void AuthScreen::onBack() { MobileGui::askToQuit(); }

void AuthScreen::dispose()
{
    if (_isDisposing)
        return;
    BaseScreen::dispose();
    m_sms->stop();
    // The timers hold this screen and must not fire once it is disposed.
    Delayed::cancel(bind<&AuthScreen::askForCountry>(this));
    Delayed::cancel(bind<&AuthScreen::requestCode>(this));
    Delayed::cancel(bind<&AuthScreen::sendCode>(this));
    Auth::S_SMS_CODE_VERIFICATION_RESPOND.remove(bind<&AuthScreen::onCodeChecked>(this));
    hideSpinner();
    m_codeEntry->dispose();
    m_requestBtn->dispose();
    // It came from the pool and is given back there, not disposed like the others.
    m_input->setInUse(false);
    m_layout->dispose();
    m_panel->dispose();
}
