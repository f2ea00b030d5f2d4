/*
 * Takes the payee's phone number in two parts: a tag with "+" and the calling code, and a field
 * with the rest. A picked country sets the tag alone, while a paste or a phone book entry arrives
 * whole and is split by fill. What fill has put there is remembered, so number() can tell an
 * untouched number from an edited one. The callbacks of the dialogs check for disposal first,
 * since an answer may come after the form is gone.
 */
#include "screens/payments/ReceiverPhone.h"

#include "Config.h"
#include "data/CountriesData.h"
#include "gui/button/IconButton.h"
#include "gui/components/setActive.h"
#include "gui/input/InputWithPrompt.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "screens/payments/offerPaste.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "sys/phonebookManager/phoneWithCode.h"
#include "type/Screens.h"
#include "utils/PhoneNumbers.h"
#include "utils/digitsOf.h"

namespace {
int bookSide() { return Config::fingers(0.36); }
}

void ReceiverPhone::construct()
{
    MobileClip::construct();
    _view = make<Sprite>();
    m_input = make<InputWithPrompt>();
    m_input->setMode(Input::MODE_BUTTON);
    m_input->setLabelText(Lang::enterDestinationPhone);
    m_input->setInfoBox({.text = Lang::textCode});
    m_input->S_TAPPED.add(bind<&ReceiverPhone::pickCountry>(this));
    m_input->S_INFOBOX_TAPPED.add(bind<&ReceiverPhone::pickCountry>(this));
    m_input->S_LONG_TAPPED.add(bind<&ReceiverPhone::onPaste>(this));
    _view->addChild(m_input->view());
    m_phoneBook = make<IconButton>(IconId::MainMenuIconContacts, bookSide());
    m_phoneBook->setOverflow(
        Config::DOUBLE_MARGIN(), Config::DOUBLE_MARGIN(), Config::DOUBLE_MARGIN(), Config::DOUBLE_MARGIN());
    m_phoneBook->tapCallback = bind<&ReceiverPhone::onPhoneBook>(this);
    _view->addChild(m_phoneBook);
}

void ReceiverPhone::setWidth(int width)
{
    // Field and button share one row: at a width of 400, with a side of 40 and a double margin of
    // 20, the field gets 340 and the button starts at 360.
    m_input->setWidth(width - Config::DOUBLE_MARGIN() - bookSide());
    m_phoneBook->setPosition(width - bookSide(), (height() - bookSide()) / 2);
}

int ReceiverPhone::height() const { return m_input->height(); }

void ReceiverPhone::drawViewLang()
{
    m_input->setLabelText(Lang::enterDestinationPhone);
    // A tag that begins with "+" holds a chosen code and must survive a change of language; only
    // the placeholder is translated.
    if (m_input->getMode() == Input::MODE_BUTTON && !m_input->getInfoBoxValue().startsWith(u'+'))
        m_input->setInfoBox({.text = Lang::textCode});
    updateInput();
}

// --- The number ---

QString ReceiverPhone::shown() const { return m_input->getInfoBoxValue() + m_input->value(); }

QString ReceiverPhone::number() const
{
    const QString typed = m_input->value();
    if (UI::isEmpty(typed))
        return QStringLiteral("");
    // An untouched number skips the validation and goes out as it was filled in. Otherwise the
    // code is passed without its "+", so a tag of "+41" gives "41". A null result falls back to
    // tag and field joined.
    const QString valid
        = shown() == m_filled ? QString() : PhoneNumbers::valid(typed, m_input->getInfoBoxValue().mid(1));
    return valid.isNull() ? shown() : u'+' + valid;
}

void ReceiverPhone::setNumber(const QString& digits)
{
    m_input->setMode(Input::MODE_DIGIT);
    fill(digits);
}

// Of an unknown country all digits stand in the field, so that box and field together are still the number.
void ReceiverPhone::fill(const QString& digits)
{
    const auto country = CountriesData::getCountryByPhoneNumber(digits);
    const QString code = country ? country->phoneCode : QString();
    setCode(code);
    // For "41791234567" and the code "41" the field gets "791234567" and the tag "+41".
    m_input->setValue(digits.mid(digits.indexOf(code) + code.size()));
    // Read back only after both parts are set, because number() compares this with what they show
    // later.
    m_filled = shown();
    updateInput();
}

void ReceiverPhone::setCode(const QString& code) { m_input->setInfoBox({.text = u'+' + code}); }

void ReceiverPhone::pickCountry()
{
    const auto data = make<CountryPickerData>();
    data->onCountrySelected = answerTo<&ReceiverPhone::onCountry>(this);
    DialogManager::showDialog(Screens::ScreenCountryPicker, data);
}

void ReceiverPhone::onCountry(const std::shared_ptr<Country>& country)
{
    if (_isDisposed || !country)
        return;
    // A different code makes shown() differ from m_filled, so a number filled in earlier is
    // validated again, now with this country.
    setCode(country->phoneCode);
    m_input->setMode(Input::MODE_DIGIT);
    updateInput();
}

void ReceiverPhone::onPhoneBook()
{
    if (!PhonebookManager::isHasPermissionToContacts()) {
        PhonebookManager::openRequestContactsAcsessDialog();
        return;
    }
    const auto data = make<PhonePickerData>();
    // The captured pointer keeps the object alive while the picker holds the callback, so the
    // question is only whether it was disposed. An empty choice leaves the present number alone.
    data->onPhoneSelected = [keep = shared(this)](const QString& number) {
        if (!keep->_isDisposed && !number.isEmpty())
            keep->fill(digitsOf(number));
    };
    DialogManager::showDialog(Screens::ScreenPhonePicker, data);
}

void ReceiverPhone::onPaste()
{
    const QString text = Application::clipboardText();
    const QString number = phoneWithCode(text);
    if (text.isEmpty())
        return;
    // A number of no known country still brings up the offer, but as one that can't be taken. The
    // number is captured now, so a later change of the clipboard doesn't alter what is pasted.
    offerPaste(CountriesData::getCountryByPhoneNumber(number) != nullptr, [keep = shared(this), number] {
        if (!keep->_isDisposed)
            keep->setNumber(number);
    });
}

// --- Input ---

void ReceiverPhone::activate()
{
    m_isActive = true;
    updateInput();
}

void ReceiverPhone::deactivate()
{
    m_isActive = false;
    updateInput();
}

// The tag with the calling code switches the input on by itself.
void ReceiverPhone::updateInput() { setActive(m_isActive, m_input, m_phoneBook); }

void ReceiverPhone::dispose()
{
    // A second call must not dispose the children again.
    if (_isDisposed)
        return;
    m_input->dispose();
    m_phoneBook->dispose();
    MobileClip::dispose();
}
