#include "screens/AuthScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "bridges/MorvaneExtensionAndroid.h"
#include "data/CountriesData.h"
#include "gui/components/Layout.h"
#include "gui/components/Preloader.h"
#include "gui/components/ScrollPanel.h"
#include "gui/input/Input.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/Delayed.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "screens/auth/LoginPhone.h"
#include "screens/auth/ResendButton.h"
#include "sys/assets/makeIcon.h"
#include "sys/auth/Auth.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/php/PHP.h"
#include "sys/pointerManager/PointerManager.h"
#include "sys/pool/Pool.h"
#include "sys/softKeyboard/SoftKeyboard.h"
#include "type/Screens.h"
#include "utils/Convert.h"

#include <QRegularExpression>

namespace {
constexpr int codeLength = 6;
constexpr int secondsBeforeCall = 60;
constexpr double secondsBetweenCalls = 10;
constexpr double growTime = 0.3;
constexpr double halfAlpha = 0.5;
const QString dots = QStringLiteral("...");

double fingers(double part) { return Config::FINGER_SIZE() * part; }

std::shared_ptr<TextField> label(double size)
{
    const auto field = make<TextField>();
    field->setFormat({.size = size, .align = Align::Center});
    return field;
}

// "123456 is your code for Morvane"
QRegularExpression smsPattern()
{
    const QString brand = Config::SMS_BRAND();
    const QString anyCase = QStringLiteral("[%1%2]").arg(brand.left(1).toUpper(), brand.left(1).toLower());
    return QRegularExpression(QStringLiteral("^[0-9]{6}\\s.+") + anyCase + QRegularExpression::escape(brand.mid(1)),
        QRegularExpression::DotMatchesEverythingOption);
}
}

AuthScreen::AuthScreen()
    : m_callTimer(1000, true)
{
}

void AuthScreen::createView()
{
    BaseScreen::createView();
    m_callTimer.setCallback(bind<&AuthScreen::onCallTick>(this));

    m_panel = make<ScrollPanel>();
    m_panel->setBackground(false);
    m_panel->hideScrollBar();
    _view->addChild(m_panel->view());
    m_layout = make<Layout>(
        m_panel->containerBox(), QString::fromLatin1(Layout::UP_DOWN), int(fingers(0.1)), Layout::ALIGN_CENTER);

    m_picture = make<Picture>();
    m_input = Pool::getItem<Input>();
    m_input->setParams(Lang::selectYourCountryCode + dots, Input::MODE_BUTTON);
    m_input->S_TAPPED.add(bind<&AuthScreen::pickCountry>(this));
    m_input->S_INFOBOX_TAPPED.add(bind<&AuthScreen::pickCountry>(this));

    m_requestBtn = make<LoginButton>();
    m_requestBtn->cancelOnVerticalMovement = true;
    m_requestBtn->setOverflow(
        Config::MARGIN() / 2, Config::MARGIN(), Config::MARGIN(), Config::MARGIN() / 2);
    m_cancelBtn = make<LoginButton>();
    m_cancelBtn->tapCallback = bind<&AuthScreen::onCancel>(this);
    m_resendBtn = make<ResendButton>();
    m_resendBtn->onSend = bind<&AuthScreen::resendCode>(this);
    m_callBtn = make<LoginButton>();
    m_callBtn->tapCallback = bind<&AuthScreen::onRequestCall>(this);
    const int overflow = Config::MARGIN() / 2;
    for (const std::shared_ptr<BitmapButton>& button : {std::shared_ptr<BitmapButton>(m_cancelBtn),
             std::shared_ptr<BitmapButton>(m_resendBtn), std::shared_ptr<BitmapButton>(m_callBtn)}) {
        button->setOverflow(overflow, overflow, overflow, overflow);
        button->hide();
    }
    m_requestBtn->hide();

    m_countdown = label(fingers(0.25));
    m_privacy = label(fingers(0.23));
    m_privacy->setMultiline(true);
    m_privacy->setWordWrap(true);
    m_privacy->setAutoSize(AutoSize::Left);

    m_layout->add(m_picture);
    m_layout->add(m_input->view());
    m_layout->add(m_requestBtn);
    m_panel->containerBox()->addChild(m_privacy);
}

void AuthScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.title = QStringLiteral("Authorization");
    m_fullHeight = _height;
    m_buttonWidth = std::max(250, int(std::min(_width, _height) * 0.6));
    drawBackground();
    m_picture->setBitmap(makeIcon(IconId::IntroDogImage, int(fingers(4.5)), int(fingers(7))));
    drawButtons();
    drawPrivacy();
    m_panel->setWidthAndHeight(_width, _height);
    m_layout->update();
    m_layout->setY(int(_height * 0.38 - m_layout->height() / 2.0));
    askLocation();
}

void AuthScreen::drawBackground()
{
    const auto probe = makeIcon(IconId::IntroBackImage, _width, _height);
    const double scale = std::max(double(_width) / probe->width(), double(_height) / probe->height());
    const auto picture
        = makeIcon(IconId::IntroBackImage, int(std::ceil(probe->width() * scale)), int(std::ceil(probe->height() * scale)));
    _view->graphics().clear();
    ImageManager::drawGraphicImage(
        _view->graphics(), picture, {.box = QRectF(0, 0, _width, _height), .crop = true});
}

void AuthScreen::drawButtons()
{
    const int half = int(buttonWidth() / 2.0 - Config::MARGIN() / 2.0);
    m_cancelBtn->setText(Lang::textCancel, half);
    m_resendBtn->draw(half);
    m_callBtn->setText(Lang::requestCall, buttonWidth());
    drawMainButton();
}

void AuthScreen::drawMainButton()
{
    const bool code = isInCodeEntry();
    m_requestBtn->setText(code ? Lang::verifyCode : Lang::BTN_REQUEST_CODE, buttonWidth());
    if (code)
        m_requestBtn->tapCallback = bind<&AuthScreen::onVerify>(this);
    else
        m_requestBtn->tapCallback = bind<&AuthScreen::onRequestCode>(this);
}

void AuthScreen::drawLabel()
{
    if (isInCodeEntry())
        m_input->updateLabelVulue(Lang::enterVerifyCode);
    else if (m_input->getMode() == QLatin1String(Input::MODE_BUTTON))
        m_input->updateLabelVulue(Lang::selectYourCountryCode + dots);
    else
        m_input->updateLabelVulue(Lang::enterYourPhone + dots);
}

void AuthScreen::drawPrivacy()
{
    // Drawn as runs: in markup, a "<" of a language pack would break the text.
    const QStringList pieces = Lang::txtPrivacyMV.text().split(QStringLiteral("[U]"));
    m_privacy->setWidth(_width - 2 * Config::DOUBLE_MARGIN());
    m_privacy->setText(pieces.join(QString()));
    TextFormat link = m_privacy->format();
    link.colour = AppTheme::RED_MEDIUM;
    link.underline = true;
    int from = 0;
    for (int i = 0; i < pieces.size(); ++i) {
        const int to = from + int(pieces[i].size());
        if (i % 2 == 1)
            m_privacy->setFormat(link, from, to);
        from = to;
    }
}

void AuthScreen::drawViewLang()
{
    drawButtons();
    drawLabel();
    drawPrivacy();
    if (isInCodeEntry())
        showCallCountdown();
    drawView();
}

void AuthScreen::drawView()
{
    m_panel->setWidthAndHeight(_width, _height, false);
    const double share = _width > MobileGui::stage->height() ? 0.4 : 0.6;
    const int inputWidth = std::min(_width - 2 * Config::FINGER_SIZE(), int(_width * share));
    if (m_input->width() != inputWidth)
        m_input->setWidth(inputWidth);
    m_countdown->setWidth(_width - 4 * Config::MARGIN());

    m_layout->update();
    m_layout->setX((_width - m_layout->width()) / 2);
    // Cancel and Resend share a row; a call is offered in the row below them.
    m_cancelBtn->setX(m_requestBtn->x());
    m_resendBtn->setPosition(
        m_cancelBtn->x() + buttonWidth() / 2.0 + Config::MARGIN() / 2.0, m_cancelBtn->y());
    m_callBtn->setPosition(
        m_cancelBtn->x(), m_cancelBtn->y() + m_cancelBtn->height() + Config::MARGIN() / 2.0);
    placePrivacy();

    m_panel->update();
    if (m_requestBtn->getIsShown() && !m_panel->isItemVisible(*m_requestBtn))
        m_panel->scrollToPosition(
            int(m_requestBtn->y() + m_requestBtn->height() + Config::MARGIN() * 2.1 - m_panel->getHeight()));
}

void AuthScreen::placePrivacy()
{
    const double top = m_requestBtn->y() + m_requestBtn->height();
    m_privacy->setPosition(Config::DOUBLE_MARGIN(), int(top + (m_fullHeight - top - m_privacy->height()) / 2));
}

void AuthScreen::askLocation()
{
    PHP::call_gelLocation(answerTo<&AuthScreen::onLocation>(this));
}

void AuthScreen::onLocation(const PHPRespond& respond)
{
    if (_isDisposed || m_countryPicked || respond.error)
        return;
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
    if (!_isDisposed)
        applyCountry(country, false);
}

void AuthScreen::applyCountry(const std::shared_ptr<Country>& country, bool fillNumber)
{
    if (!country || country->phoneCode.isEmpty())
        return;
    CountriesData::setCurrentCountry(country);
    leaveCodeEntry();
    m_input->setMode(QString::fromLatin1(Input::MODE_DIGIT));
    m_input->setInfoBox({.text = QLatin1Char('+') + country->phoneCode});
    drawLabel();
    const QString stored = Auth::getMyPhone();
    if (fillNumber && !stored.isEmpty() && !std::isnan(Convert::parseNumber(stored)))
        m_input->setValue(stored);
    drawMainButton();
    m_requestBtn->show();
    updateMainButton();
    drawView();
    // The tag leaves the field active, also when the answer came under an open alert.
    _isActivated ? m_input->activate() : m_input->deactivate();
}

void AuthScreen::onRequestCode()
{
    const QString callingCode = m_input->getInfoBoxValue().mid(1);
    const LoginPhone phone = LoginPhone::read(m_input->value(), callingCode);
    if (phone.shown != m_input->value())
        m_input->setValue(phone.shown);
    if (phone.national.isNull())
        return;
    Auth::setMyPhone(phone.national);
    m_currentPhone = callingCode + phone.national;
    setWaiting(m_isWaitingForPhoneValidation, true);
    showSpinner();
    Auth::S_GET_SMS_CODE_RESPOND.add(bind<&AuthScreen::onCodeRequested>(this));
    Delayed::cancel(bind<&AuthScreen::requestCode>(this));
    Delayed::frames(1, bind<&AuthScreen::requestCode>(this));
}

void AuthScreen::requestCode()
{
    Auth::authorize_requestCode(m_currentPhone);
}

void AuthScreen::resendCode()
{
    Auth::authorize_requestCode(m_currentPhone);
}

void AuthScreen::onCodeRequested(bool error)
{
    // The answer to a resend changes nothing else, also when the user has gone back meanwhile.
    const bool wasAsked = m_isWaitingForPhoneValidation;
    m_resendBtn->onReply(error);
    if (!wasAsked)
        return;
    hideSpinner();
    setWaiting(m_isWaitingForPhoneValidation, false);
    if (!error)
        enterCodeEntry();
}

bool AuthScreen::isInCodeEntry() const
{
    return m_layout->getIsContain(m_cancelBtn);
}

void AuthScreen::enterCodeEntry()
{
    m_layout->add(m_cancelBtn);
    m_layout->add(m_resendBtn);
    m_layout->add(m_countdown);
    m_input->removeInfoBox();
    m_input->resetValue();
    drawLabel();
    drawMainButton();
    m_cancelBtn->show(growTime);
    m_resendBtn->show(growTime);
    m_countdown->setVisible(true);
    m_privacy->removeFromParent();
    startCallCountdown();
    listenForSms(true);
    drawView();
    if (_isActivated) {
        m_cancelBtn->activate();
        m_resendBtn->activate();
    } else {
        m_input->deactivate();
    }
}

// The one way back to the phone number.
void AuthScreen::leaveCodeEntry()
{
    m_callTimer.stop();
    Delayed::cancel(bind<&AuthScreen::unlockCall>(this));
    listenForSms(false);
    for (const std::shared_ptr<BitmapButton>& button : {std::shared_ptr<BitmapButton>(m_cancelBtn),
             std::shared_ptr<BitmapButton>(m_resendBtn), std::shared_ptr<BitmapButton>(m_callBtn)}) {
        button->hide();
        button->deactivate();
        m_layout->remove(button);
    }
    m_layout->remove(m_countdown);
    if (!m_privacy->parent())
        m_panel->containerBox()->addChild(m_privacy);
}

void AuthScreen::onCancel()
{
    Auth::S_SMS_CODE_VERIFICATION_RESPOND.remove(bind<&AuthScreen::onCodeChecked>(this));
    SoftKeyboard::closeKeyboard();
    m_input->resetValue();
    m_isWaitingForCodeValidation = false;
    hideSpinner();
    applyCountry(CountriesData::getCurrentCountry(), true);
}

void AuthScreen::onVerify()
{
    if (m_input->value().size() < codeLength) {
        setWidthAndHeight(_width, int(MobileGui::stage->height()));
        DialogManager::alert({.title = Lang::alertWrongCode, .text = Lang::textWrongCode});
        return;
    }
    m_cancelBtn->hide(growTime);
    m_resendBtn->hide(growTime);
    m_callBtn->hide(growTime);
    m_countdown->setVisible(false);
    showSpinner();
    setWaiting(m_isWaitingForCodeValidation, true);
    Auth::S_SMS_CODE_VERIFICATION_RESPOND.add(bind<&AuthScreen::onCodeChecked>(this));
    Delayed::cancel(bind<&AuthScreen::sendCode>(this));
    Delayed::frames(1, bind<&AuthScreen::sendCode>(this));
}

void AuthScreen::sendCode()
{
    Auth::authorize_sendCode(m_currentPhone, m_input->value());
}

void AuthScreen::onCodeChecked(bool error)
{
    setWaiting(m_isWaitingForCodeValidation, false);
    hideSpinner();
    if (!error || !isInCodeEntry())
        return;
    m_cancelBtn->show(growTime);
    m_resendBtn->show(growTime);
    if (!Auth::isCallableToObtainLoginCode())
        return;
    m_countdown->setVisible(true);
    if (m_layout->getIsContain(m_callBtn))
        m_callBtn->show(growTime);
}

void AuthScreen::startCallCountdown()
{
    m_callRest = secondsBeforeCall;
    showCallCountdown();
    m_callTimer.start();
}

void AuthScreen::showCallCountdown()
{
    m_countdown->setText(Lang::youCanRequestCall + QString::number(m_callRest) + QLatin1Char(' ') + Lang::textSeconds);
    m_countdown->setHeight(m_countdown->textHeight() + 4);
}

void AuthScreen::onCallTick()
{
    --m_callRest;
    showCallCountdown();
    if (m_callRest > 0)
        return;
    m_callTimer.stop();
    m_layout->remove(m_countdown);
    if (Auth::isCallableToObtainLoginCode())
        offerCall();
    drawView();
}

void AuthScreen::offerCall()
{
    if (!m_layout->getIsContain(m_callBtn)) {
        m_layout->add(m_callBtn);
        if (!m_isWaitingForCodeValidation)
            m_callBtn->show(growTime);
    }
    unlockCall();
}

void AuthScreen::onRequestCall()
{
    m_callBtn->deactivate();
    m_callBtn->setAlpha(halfAlpha);
    Delayed::cancel(bind<&AuthScreen::unlockCall>(this));
    Delayed::seconds(secondsBetweenCalls, bind<&AuthScreen::unlockCall>(this));
    startCallCountdown();
    Auth::authorize_requestCall(m_currentPhone);
}

void AuthScreen::unlockCall()
{
    if (_isDisposed || !Auth::isCallableToObtainLoginCode())
        return;
    m_callBtn->setAlpha(1);
    if (_isActivated)
        m_callBtn->activate();
}

void AuthScreen::listenForSms(bool listen)
{
    if (!MobileGui::androidExtension)
        return;
    auto& status = MobileGui::androidExtension->onStatus();
    listen ? status.add(bind<&AuthScreen::onNativeStatus>(this)) : status.remove(bind<&AuthScreen::onNativeStatus>(this));
}

void AuthScreen::onNativeStatus(const StatusEvent& event)
{
    if (event.code != QLatin1String("sms_recieved") || !smsPattern().match(event.level).hasMatch())
        return;
    // While a check is out a second message only fills the field.
    m_input->setValue(event.level.left(codeLength));
    if (m_isWaitingForCodeValidation)
        return;
    if (DialogManager::hasOpenedDialog)
        DialogManager::closeDialog();
    onVerify();
}

void AuthScreen::setWaiting(bool& flag, bool waiting)
{
    flag = waiting;
    updateMainButton();
}

void AuthScreen::updateMainButton()
{
    if (_isActivated && !m_isWaitingForPhoneValidation && !m_isWaitingForCodeValidation)
        m_requestBtn->activate();
    else
        m_requestBtn->deactivate();
}

void AuthScreen::showSpinner()
{
    hideSpinner();
    const double size = fingers(0.4);
    m_spinner = make<Preloader>(int(size));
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

void AuthScreen::onPrivacyTap()
{
    Application::openUrl(Config::URL_TERMS());
}

void AuthScreen::activateScreen()
{
    BaseScreen::activateScreen();
    if (_isDisposed)
        return;
    m_panel->enable();
    m_input->activate();
    updateMainButton();
    if (isInCodeEntry()) {
        m_cancelBtn->activate();
        m_resendBtn->activate();
        if (m_layout->getIsContain(m_callBtn) && m_callBtn->alpha() == 1)
            m_callBtn->activate();
    }
    PointerManager::addTap(m_privacy.get(), bind<&AuthScreen::onPrivacyTap>(this));
}

void AuthScreen::deactivateScreen()
{
    BaseScreen::deactivateScreen();
    m_panel->disable();
    m_input->deactivate();
    m_requestBtn->deactivate();
    m_cancelBtn->deactivate();
    m_resendBtn->deactivate();
    m_callBtn->deactivate();
    PointerManager::removeTap(m_privacy.get(), bind<&AuthScreen::onPrivacyTap>(this));
    SoftKeyboard::closeKeyboard();
}

void AuthScreen::onBack()
{
    DialogManager::alert({
        .title = Lang::textWarning,
        .text = Lang::areYouSureQuitApplication,
        .buttons = {Lang::textQuit, Lang::textCancel},
        .callback = &MobileGui::onQuitDialogCallback,
    });
}

void AuthScreen::dispose()
{
    if (_isDisposing)
        return;
    BaseScreen::dispose();
    m_callTimer.stop();
    listenForSms(false);
    Auth::S_GET_SMS_CODE_RESPOND.remove(bind<&AuthScreen::onCodeRequested>(this));
    Auth::S_SMS_CODE_VERIFICATION_RESPOND.remove(bind<&AuthScreen::onCodeChecked>(this));
    Delayed::cancel(bind<&AuthScreen::unlockCall>(this));
    hideSpinner();
    for (const std::shared_ptr<BitmapButton>& button : {std::shared_ptr<BitmapButton>(m_requestBtn),
             std::shared_ptr<BitmapButton>(m_cancelBtn), std::shared_ptr<BitmapButton>(m_resendBtn),
             std::shared_ptr<BitmapButton>(m_callBtn)})
        button->dispose();
    m_input->setInUse(false);
    m_layout->dispose();
    m_panel->dispose();
}
