/*
 * Looks up a person by phone number, first among the contacts and then on the server, and shows a
 * card, an invitation or an error below the input band. setState() drives what is seen: it clears
 * the old result, shows the parts of the new state and then updates which of them react to touch.
 * The server's reply passes through onReply(), which drops it if the state or the number has
 * changed meanwhile. asItStands() and restore() carry the search over a visit to another screen.
 * The band must be built before the result parts, which are placed by its height.
 */
#include "screens/phoneSearch/PhoneSearchScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/button/IconButton.h"
#include "gui/button/RoundedButton.h"
#include "gui/components/Preloader.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/setActive.h"
#include "gui/input/Input.h"
#include "gui/lightbox/UI.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Nodes.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "screens/phoneSearch/UserSearchResult.h"
#include "sys/assets/makeIcon.h"
#include "sys/auth/Auth.h"
#include "sys/contactsManager/ContactsManager.h"
#include "sys/crypter/Crypter.h"
#include "sys/errors/ErrorLocalizer.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "sys/phonebookManager/phoneWithCode.h"
#include "sys/php/PHP.h"
#include "sys/softKeyboard/SoftKeyboard.h"
#include "sys/theme/AppTheme.h"
#include "type/Screens.h"
#include "utils/Convert.h"
#include "utils/PhoneNumbers.h"
#include "utils/TextUtils.h"
#include "utils/digitsOf.h"
#include "utils/findFirst.h"
#include "vo/users/ContactVO.h"

namespace {
constexpr int shortestNumber = 6;
constexpr int longestIgnored = 7; // numbers up to this length are not searched for

constexpr double fadeTime = 0.5;
constexpr double firstDelay = 0.3;
constexpr double cardDelay = 0.2;
constexpr double actionDelay = 0.4;

int margin() { return 2 * Config::MARGIN(); }
int plusSide() { return Config::fingers(0.25); }
int magnifierHeight() { return Config::fingers(0.4); }
// Rounded down to an even number, 45 to 44 for example, so that half of it is whole; the spinner
// is placed by its centre.
int spinnerSide() { return Config::fingers(0.5) / 2 * 2; }
int lineThickness() { return std::max(1, Config::fingers(0.02)); }
int inputTextSize() { return Config::fingers(0.4); }
int messageSize() { return Config::fingers(0.3); }
int cardHeight() { return Config::fingers(1.5); }

// Into its place from a little above.
void slideIn(const std::shared_ptr<Node>& part, double delay)
{
    // The present y is taken as the goal, so the part must already stand in its final place: with
    // y 100 and a margin of 10 it jumps to 90 and glides back to 100. Called during a running
    // tween, it would take a halfway point for the goal.
    const double y = part->y();
    part->setY(y - Config::MARGIN());
    Tween::to(part, {.time = fadeTime, .delay = delay, .y = y});
}

void fadeIn(const std::shared_ptr<Node>& part, double delay)
{
    part->setAlpha(0);
    const double y = part->y();
    part->setY(y - Config::MARGIN());
    Tween::to(part, {.time = fadeTime, .delay = delay, .y = y, .alpha = 1});
}

void showButton(const std::shared_ptr<RoundedButton>& button, double delay, bool animate)
{
    button->hide();
    // Without animation, as after a turn of the phone or on coming back, the button appears at
    // once and keeps its y.
    if (!animate) {
        button->show();
        return;
    }
    button->show(fadeTime, delay, true, 1, 0);
    slideIn(button, delay);
}
}

// --- Building ---

void PhoneSearchScreen::createView()
{
    BaseScreen::createView();
    m_panel = make<ScrollPanel>();
    m_topBar = make<TopBarScreen>();
    _view->addChild(m_panel->view());
    _view->addChild(m_topBar);
}

void PhoneSearchScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    // Null data is replaced by an empty record, because the lines below and dispose() read and
    // write _data.
    BaseScreen::initScreen(data ? data : make<ScreenData>());
    _params.title = m_title;
    m_topBar->setData(m_title);
    createBand();
    createResult();
    // Started early, so that the list may be there by the time the user searches.
    ContactsManager::load({});
    // A call took it away later than a profile did.
    const auto left = std::dynamic_pointer_cast<PhoneSearchData>(_data->additionalData);
    // dispose() leaves its record in additionalData, while the one from openProfile() comes back
    // as the screen data itself. With neither, the search starts afresh.
    if (const auto back = left ? left : dataAs<PhoneSearchData>())
        restore(*back);
    else
        setState(State::Start);
}

int PhoneSearchScreen::fitWidth() const { return _width - 2 * margin(); }

void PhoneSearchScreen::createBand()
{
    const auto box = m_panel->containerBox();
    m_input = make<Input>();
    m_input->setParams(Lang::enterPhoneNumber, QString::fromLatin1(Input::MODE_PHONE));
    m_input->updateTextFormat({.size = double(inputTextSize()), .colour = AppTheme::GREY_DARK});
    m_input->setBackgroundColor(AppTheme::GREY_LIGHT);
    m_input->setBorderVisibility(false);
    m_input->setRoundBG(false);
    m_input->setRoundRectangleRadius(0);
    m_input->S_CHANGED.add(bind<&PhoneSearchScreen::onEdit>(this));
    m_input->S_FOCUS_OUT.add(bind<&PhoneSearchScreen::onFocusOut>(this));

    m_magnifier = make<IconButton>(IconId::SearchButtonIconWhite, magnifierHeight(), AppTheme::GREY_DARK);
    const int touch = Config::FINGER_SIZE() / 2;
    m_magnifier->setOverflow(touch, touch, touch, touch);
    m_magnifier->tapCallback = bind<&PhoneSearchScreen::search>(this);
    m_spinner = make<Preloader>(spinnerSide(), IconId::CircleLoaderShape);

    const int inputY = margin();
    // With a margin of 20 and an input 60 high, the centre line is at 50 and the band is 100 high.
    // The plus, the magnifier and the spinner are all centred on that line.
    const int centre = inputY + m_input->height() / 2;
    m_bandHeight = inputY + m_input->height() + margin();
    const auto plus = make<Picture>(makeIcon(IconId::StripPlus, plusSide(), plusSide(), AppTheme::GREY_DARK));
    plus->setPosition(margin(), centre - plusSide() / 2);
    m_magnifier->setY(int(centre - m_magnifier->height() / 2));
    m_spinner->setY(centre);
    m_input->view()->setPosition(margin() + plusSide() - Config::MARGIN(), inputY);
    for (const auto& part : Nodes {m_input->view(), plus, m_magnifier, m_spinner})
        box->addChild(part);
    fitBand();
}

void PhoneSearchScreen::fitBand()
{
    // drawView() compares this with the present width to learn whether the layout must be fitted
    // again.
    m_fittedWidth = _width;
    m_magnifier->setX(_width - margin() - m_magnifier->width());
    m_spinner->setX(m_magnifier->x() + m_magnifier->width() / 2);
    const double lineEnd = m_magnifier->x() - Config::MARGIN();
    m_input->setWidth(int(lineEnd - m_input->view()->x()));
    Graphics& ground = m_panel->containerBox()->graphics();
    // The band is painted anew for each width, so the old rectangles have to go first.
    ground.clear();
    ground.fillRect(0, 0, _width, m_bandHeight, AppTheme::GREY_LIGHT);
    ground.fillRect(margin(), m_bandHeight - margin(), lineEnd - margin(), lineThickness(), AppTheme::GREY_DARK);
}

void PhoneSearchScreen::createResult()
{
    m_continue = makeButton(Lang::BTN_CONTINUE, bind<&PhoneSearchScreen::search>(this));
    m_continue->setY(m_bandHeight + margin());
    m_invite = makeButton(Lang::textInvite, bind<&PhoneSearchScreen::invite>(this));
    m_message = make<Picture>();
    m_card = make<UserSearchResult>();
    m_card->setX(margin());
    m_panel->containerBox()->addChild(m_message);
}

std::shared_ptr<RoundedButton> PhoneSearchScreen::makeButton(const QString& label, const Callback<>& onTap)
{
    const auto button = make<RoundedButton>(
        RoundedLook {.label = label, .topColor = AppTheme::GREEN_MEDIUM, .bottomColor = AppTheme::GREEN_DARK});
    button->setStandartButtonParams(BitmapButton::Press::Darkens);
    button->cancelOnVerticalMovement = true;
    button->tapCallback = bound(button.get(), [onTap] { onTap(); });
    fitButton(*button);
    button->hide();
    m_panel->containerBox()->addChild(button);
    return button;
}

void PhoneSearchScreen::fitButton(RoundedButton& button)
{
    button.setSizeLimits(Config::fingers(3.5), fitWidth());
    // The button is drawn before it is centred, since its width is known only from the label and
    // the new limits.
    button.draw();
    button.setX(int((_width - button.getWidth()) / 2));
}

// The phone was turned.
void PhoneSearchScreen::fitAnew()
{
    fitBand();
    for (const auto& button : {m_continue, m_invite, m_action})
        if (button)
            fitButton(*button);
    // These states have text or a card laid out for the old width, so they are shown again without
    // animation. The exchange sets m_state to None first, as setState() would otherwise return at
    // once on finding the same state. In the other states it is enough to centre the message.
    if (m_state == State::Found || m_state == State::FoundInContacts || m_state == State::NotFound)
        setState(std::exchange(m_state, State::None), false);
    else
        m_message->setX(int((_width - m_message->width()) / 2));
}

void PhoneSearchScreen::drawView()
{
    m_topBar->drawView(_width);
    // Only a change of width needs a new fit; a change of height just resizes the panel below.
    if (_width != m_fittedWidth)
        fitAnew();
    const int top = TopBarScreen::trueHeight();
    m_panel->view()->setY(top);
    m_panel->setWidthAndHeight(_width, _height - top);
}

// --- Searching ---

// A "+" stands before the field.
QString PhoneSearchScreen::number() const
{
    // Fewer than six digits give an empty string. Otherwise the digits are first tried as a full
    // international number behind a plus, and only if that is not valid does phoneWithCode() take
    // them as a number without a country code.
    const QString digits = digitsOf(m_input->value());
    if (digits.size() < shortestNumber)
        return {};
    const QString abroad = PhoneNumbers::valid(u'+' + digits, {});
    return abroad.isNull() ? phoneWithCode(digits) : abroad;
}

void PhoneSearchScreen::search()
{
    const QString wanted = number();
    // An empty result from number() stops here too, as does the user's own number.
    if (wanted.size() <= longestIgnored || wanted == QString::number(Auth::phone()))
        return;
    if (const auto contact = ContactsManager::getUserByPhone(wanted)) {
        // The list frees its records whenever it is read anew.
        m_found = make<ContactVO>(QJsonObject {{"uid", contact->uid()}});
        // The user's own record counts as not found, just as it does in onReply().
        setState(contact->uid() == Auth::uid() ? State::NotFound : State::FoundInContacts);
        return;
    }
    // The state is set before the request goes out, because onReply() accepts an answer only in
    // the Search state.
    setState(State::Search);
    PHP::getUserByPhone(
        Crypter::getBaseNumber(Convert::parseNumber(wanted)), [self = shared(this), wanted](const PHPRespond& respond) {
            // The reply is captured by value, since load() may run this after the reference has
            // gone. On an error the contacts are not needed, so it runs at once.
            const auto go = [=] { self->onReply(wanted, respond); };
            // Their first list may still be on its way, and it alone tells who is a contact.
            respond.error || ContactsManager::getContacts() ? go() : ContactsManager::load(go);
        });
}

void PhoneSearchScreen::onReply(const QString& wanted, const PHPRespond& respond)
{
    // The answer to a number that the user has changed since tells him nothing.
    if (_isDisposed || m_state != State::Search || wanted != number())
        return;
    if (respond.error) {
        setState(State::Error);
        // The message comes after setState(), which clears the old one and shows nothing of its
        // own for Error.
        showMessage(ErrorLocalizer::getText(respond.errorMsg), m_continue->y() + margin(), {}, true);
        return;
    }
    const QJsonObject user = respond.data.toObject();
    if (user.isEmpty() || user["uid"].toString() == Auth::uid()) {
        setState(State::NotFound);
        return;
    }
    m_found = make<ContactVO>(user);
    // A user who comes without a number gets the one that was searched for.
    if (m_found->userVO() && m_found->userVO()->phone().isEmpty())
        m_found->userVO()->setDataFromPhonebookObject({{"phone", wanted}});
    // The bank's list of contacts has no numbers.
    const auto* contacts = ContactsManager::getContacts();
    // If the contacts could not be had, the person is treated as a stranger.
    const bool isContact = contacts && findByUid(*contacts, m_found->uid());
    setState(isContact ? State::FoundInContacts : State::Found);
}

std::shared_ptr<PhoneSearchData> PhoneSearchScreen::asItStands() const
{
    const auto data = make<PhoneSearchData>();
    const bool isAdded = m_state == State::AddedToContacts || m_state == State::AddedToPhone;
    // Once the person was added, the screen comes back as if he had been found among the contacts,
    // since the two Added states draw no card of their own.
    data->state = isAdded ? State::FoundInContacts : m_state;
    data->contact = m_found;
    data->name = m_card->shownName();
    data->number = m_input->value();
    return data;
}

void PhoneSearchScreen::restore(const PhoneSearchData& data)
{
    const bool isFound = data.state == State::Found || data.state == State::FoundInContacts;
    // A search that was running, failed or found nobody is not resumed: only the typed number
    // returns, with the Start state.
    if (!isFound || !data.contact) {
        if (!data.number.isEmpty())
            m_input->setValue(m_lastNumber = data.number);
        setState(State::Start, false);
        return;
    }
    m_found = data.contact;
    if (const double phone = m_found->getPhone(); phone > 0)
        m_input->setValue(m_lastNumber = Convert::numberText(phone));
    // The card's name is handed back only when the contact has none itself.
    if (m_found->name().isEmpty() && !data.name.isEmpty())
        m_card->giveName(m_found->uid(), data.name);
    setState(data.state, false);
}

// Each edit drops the result and makes a pending reply void; while the state is already Start,
// setState() returns at once.
void PhoneSearchScreen::onEdit() { setState(State::Start); }

void PhoneSearchScreen::onFocusOut()
{
    const QString typed = m_input->value().trimmed();
    // A field left empty gets the last number back: type 123456, clear it, leave the field, and
    // 123456 stands there again.
    if (!typed.isEmpty())
        m_lastNumber = typed;
    else if (!m_lastNumber.isEmpty())
        m_input->setValue(m_lastNumber);
}

void PhoneSearchScreen::invite() { PhonebookManager::invite(nullptr, number()); }

void PhoneSearchScreen::openProfile()
{
    const auto data = make<ScreenData>();
    data->additionalData = m_card->getData();
    data->backScreen = &m_kind;
    // Taken before the screen changes, so that the way back from the profile leads to the same
    // card.
    data->backScreenData = asItStands();
    MobileGui::changeMainScreen(Screens::UserProfileScreen, data);
}

// --- What is shown ---

void PhoneSearchScreen::setState(State state, bool animate)
{
    if (state == m_state)
        return;
    m_state = state;
    // The card stays where it is in these two states; only the spinner, the action button and the
    // message go. This has to return before clearResult(), which would remove the card.
    if (state == State::AddedToContacts || state == State::AddedToPhone) {
        setSpinner(false);
        hideAction();
        UI::replaceBitmap(*m_message, nullptr);
        updateActivity();
        return;
    }
    clearResult();
    setSpinner(state == State::Search);
    if (state == State::Start) {
        m_found = nullptr;
        showButton(m_continue, firstDelay, animate);
    } else if (state == State::Search) {
        SoftKeyboard::closeKeyboard();
        // Stores the number being searched, so it can be brought back even if the field never lost
        // the focus.
        onFocusOut();
    } else if (state == State::FoundInContacts) {
        showPerson(m_found, Lang::userAlreadyInContacts, animate);
    } else if (state == State::Found) {
        showPerson(m_found, Lang::contactFound, animate);
    } else if (state == State::NotFound) {
        showInvitation(animate);
    }
    m_panel->update();
    updateActivity();
}

void PhoneSearchScreen::clearResult()
{
    for (const auto& button : {m_continue, m_invite}) {
        // Tweens are stopped first, or they would go on moving and fading parts that are hidden or
        // reused.
        Tween::stop(button.get());
        button->hide();
        button->setVisible(false);
    }
    // A stopped slide may have left the button a little too high, and its y is the anchor from
    // which the messages, and through them the card and the invitation, are placed.
    m_continue->setY(m_bandHeight + margin());
    hideAction();
    Tween::stop(m_message.get());
    UI::replaceBitmap(*m_message, nullptr);
    Tween::stop(m_card.get());
    m_card->clean();
    m_card->removeFromParent();
}

void PhoneSearchScreen::showPerson(const std::shared_ptr<ContactVO>& contact, const QString& message, bool animate)
{
    showMessage(message, m_continue->y() + margin(), {}, animate);
    // Worked out from the button and not read from the message, because fadeIn() has already
    // lifted the message by one margin.
    const double messageBottom = m_continue->y() + margin() + m_message->height();
    m_card->draw(contact, fitWidth(), cardHeight());
    m_card->tap = bind<&PhoneSearchScreen::openProfile>(this);
    m_card->setAlpha(1);
    m_card->setY(int(messageBottom) + margin());
    m_panel->containerBox()->addChild(m_card);
    // setState() has stored the new state by now, so the action fits it. An action with a null
    // label gets no button.
    const Action action = actionFor(m_state);
    if (!action.label.isNull()) {
        m_action = makeButton(action.label, action.onTap);
        m_action->setY(m_card->y() + cardHeight() + Config::MARGIN());
        showButton(m_action, actionDelay, animate);
    }
    // Comes last, because it lifts the card, and the action button above was placed by the card's
    // final y.
    if (animate)
        fadeIn(m_card, cardDelay);
}

void PhoneSearchScreen::showInvitation(bool animate)
{
    const double y = m_continue->y() + margin();
    showMessage(LangManager::replace(u"%@", Lang::startChatByPhoneDataNULL, {number()}), y, {}, animate);
    m_invite->setY(int(y + m_message->height()) + 3 * Config::MARGIN());
    showButton(m_invite, cardDelay, animate);
}

void PhoneSearchScreen::showMessage(const QString& text, double y, std::optional<Rgb> colour, bool animate)
{
    Tween::stop(m_message.get());
    UI::replaceBitmap(*m_message,
        TextUtils::createTextFieldData({
            .text = text,
            .width = double(fitWidth() - Config::FINGER_SIZE()),
            .fontSize = double(messageSize()),
            .wordWrap = true,
            .textColor = colour.value_or(AppTheme::GREY_MEDIUM),
        }));
    // A fade that was cut short may have left the picture half transparent.
    m_message->setAlpha(1);
    m_message->setPosition(int((_width - m_message->width()) / 2), int(y));
    if (animate)
        fadeIn(m_message, 0);
}

void PhoneSearchScreen::raiseCard(double delay, const Callback<>& onEnd)
{
    // The fade-in may still be running; it is stopped and the card made opaque before the move up
    // to the lower edge of the band.
    Tween::stop(m_card.get());
    m_card->setAlpha(1);
    Tween::to(m_card, {.time = fadeTime, .delay = delay, .y = double(m_bandHeight), .onEnd = onEnd});
}

void PhoneSearchScreen::showMessageBelowCard(const QString& text, std::optional<Rgb> colour)
{
    // Uses the card's y at this moment, so a card still on its way up would have the message
    // placed too low.
    showMessage(text, m_card->y() + cardHeight() + 3 * Config::MARGIN(), colour, true);
}

void PhoneSearchScreen::hideAction()
{
    if (m_action)
        std::exchange(m_action, nullptr)->dispose();
    // The flag is reset so that the next action button starts out enabled.
    m_isActionEnabled = true;
}

void PhoneSearchScreen::setSpinner(bool shown)
{
    // Both stand in the same place, so one is always hidden while the other shows.
    m_magnifier->setVisible(!shown);
    m_spinner->setShown(shown);
}

// --- Life ---

void PhoneSearchScreen::setActionEnabled(bool enabled)
{
    m_isActionEnabled = enabled;
    // While the action is disabled its button is hidden altogether, and the spinner takes the
    // magnifier's place to show that work is going on.
    if (m_action)
        m_action->setVisible(enabled);
    setSpinner(!enabled);
    updateActivity();
}

void PhoneSearchScreen::updateActivity()
{
    // Nothing reacts unless the screen itself is active, so deactivateScreen() can call this same
    // method to switch every part off.
    const auto set = [this](const auto& part, bool isOn) { setActive(isOn && _isActivated, part); };
    const bool hasCard = m_card->getData() != nullptr;
    set(m_continue, m_state == State::Start);
    set(m_magnifier, m_state != State::Search);
    set(m_invite, m_state == State::NotFound);
    set(m_card, hasCard);
    set(m_action, m_isActionEnabled);
}

void PhoneSearchScreen::activateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::activateScreen();
    m_topBar->activate();
    m_panel->enable();
    m_input->activate();
    updateActivity();
}

void PhoneSearchScreen::deactivateScreen()
{
    BaseScreen::deactivateScreen();
    m_topBar->deactivate();
    m_panel->disable();
    m_input->deactivate();
    updateActivity();
}

void PhoneSearchScreen::dispose()
{
    // A second run would overwrite the saved search with what is read from parts already disposed.
    if (_isDisposing)
        return;
    // Saved before anything is disposed, since asItStands() reads the name from the card and the
    // number from the input.
    _data->additionalData = asItStands();
    BaseScreen::dispose();
    hideAction();
    m_card->dispose();
    m_spinner->dispose();
    for (const auto& button : {m_continue, m_invite})
        button->dispose();
    m_magnifier->dispose();
    UI::replaceBitmap(*m_message, nullptr);
    m_input->dispose();
    m_topBar->dispose();
    m_panel->dispose();
}
