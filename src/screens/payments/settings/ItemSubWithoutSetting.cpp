/*
 * Lets the user edit one limit as a whole number and sends it to the server. Leaving the field
 * moves the state between Open and Changed, onSave() moves it to Waiting, and settle() ends it as
 * Saved or, through reset(), as Open. The state decides which of the mark, the loader and the
 * buttons show and whether the input works. m_value holds the last number accepted from the field,
 * while stored() reads the account's setting afresh at each call.
 */
#include "screens/payments/settings/ItemSubWithoutSetting.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/input/Input.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Delayed.h"
#include "platform/Nodes.h"
#include "platform/Picture.h"
#include "screens/dialogs/loader/DotLoader.h"
#include "screens/payments/settings/SettingText.h"
#include "sys/assets/makeIcon.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"
#include "sys/toastMessage/ToastMessage.h"
#include "utils/Convert.h"

#include <cmath>

namespace {
int markSide() { return Config::fingers(0.4); }

// Without one the limits are the server's.
std::shared_ptr<SettingPWP> oneClickSetting()
{
    const auto& account = PayManager::accountInfo();
    return account && account->setting ? account->setting : make<SettingPWP>();
}
}

void ItemSubWithoutSetting::construct()
{
    Sprite::construct();
    m_caption = make<Picture>();
    m_input = make<Input>();
    m_input->setParams(Lang::textAmount, Input::MODE_DIGIT_DECIMAL);
    m_input->setBorderVisibility(false);
    m_input->S_FOCUS_IN.add(bind<&ItemSubWithoutSetting::onFocusIn>(this));
    m_input->S_FOCUS_OUT.add(bind<&ItemSubWithoutSetting::onFocusOut>(this));
    m_mark = make<Picture>();
    m_loader = make<DotLoader>();
    m_save = make<IconButton>(IconId::StatusCompleteIcon, markSide());
    m_save->tapCallback = bind<&ItemSubWithoutSetting::onSave>(this);
    m_cancel = make<IconButton>(IconId::StatusRejectcon, markSide());
    m_cancel->tapCallback = bind<&ItemSubWithoutSetting::onCancel>(this);
    m_wait = make<PayWait>(bind<&ItemSubWithoutSetting::onWait>(this));
    for (const auto& part : Nodes {m_caption, m_input->view(), m_mark, m_loader, m_save, m_cancel})
        addChild(part);
    // Has to come last, as setState() touches the input, the buttons, the mark and the loader.
    reset();
}

// --- Values ---

int ItemSubWithoutSetting::stored() const
{
    return m_limit == Limit::Payment ? oneClickSetting()->PWP_LIMIT_AMOUNT() : oneClickSetting()->PWP_LIMIT_DAILY();
}

int ItemSubWithoutSetting::most() const
{
    return m_limit == Limit::Payment ? SettingPWP::maxPWPLimitAmount() : SettingPWP::maxPWPLimitDaily();
}

void ItemSubWithoutSetting::reset()
{
    m_value = stored();
    m_input->setValue(QString::number(m_value));
    setState(State::Open);
}

void ItemSubWithoutSetting::follow()
{
    // In Waiting a reset would replace m_value, which settle() still has to compare with the
    // stored limit.
    if (m_state == State::Open && !m_isFocused)
        reset();
}

void ItemSubWithoutSetting::onFocusOut()
{
    m_isFocused = false;
    // While a save is under way m_value must stay the number that was sent.
    if (m_isDisposed || m_state == State::Waiting)
        return;
    double typed = std::trunc(Convert::parseNumber(m_input->value()));
    // An empty field or a number that is not finite falls back to the last accepted value, which
    // need not be the stored one.
    if (m_input->value().isEmpty() || !std::isfinite(typed))
        typed = m_value;
    if (typed > most()) {
        ToastMessage::display(LangManager::replace(u"%@", Lang::maxValueDecsription, {QString::number(most())}));
        typed = most();
    }
    // The fraction is gone by now, so 12.9 becomes 12. The cap above comes before this conversion
    // because an int could not hold a very large number.
    m_value = int(typed);
    m_input->setValue(QString::number(m_value));
    // Typing the stored number again counts as no change and hides the buttons.
    setState(m_value == stored() ? State::Open : State::Changed);
}

// --- Saving ---

void ItemSubWithoutSetting::onSave()
{
    // During typing m_value is still the old number, as only onFocusOut() takes over the new one.
    // A second save has to wait for the first to end.
    if (m_isFocused || m_wait->isRunning())
        return;
    // Set before the start, because settle() ignores any state but Waiting. If nothing could be
    // sent, the state goes back to Changed and the number stays for another try.
    setState(State::Waiting);
    const bool isSent = m_wait->start([this](const QString& callID) {
        return m_limit == Limit::Payment ? PayManager::callPostAccountSettings(callID, -1, m_value)
                                         : PayManager::callPostAccountSettings(callID, -1, -1, m_value);
    });
    if (!isSent)
        setState(State::Changed);
}

void ItemSubWithoutSetting::onCancel()
{
    if (!m_isFocused)
        reset();
}

void ItemSubWithoutSetting::onWait()
{
    // The setting takes the reply right after the end of the wait.
    if (!m_wait->isRunning())
        Delayed::frames(1, bind<&ItemSubWithoutSetting::settle>(this));
}

void ItemSubWithoutSetting::settle()
{
    // A frame has passed since it was scheduled, so the item may be disposed of, already settled
    // or waiting again.
    if (m_isDisposed || m_state != State::Waiting || m_wait->isRunning())
        return;
    // Success is judged by the stored limit. If 100 was stored and 150 was sent, a stored 150
    // gives Saved; if it is still 100, the field goes back to 100.
    if (m_value == stored())
        setState(State::Saved);
    else
        reset();
}

// --- Looks ---

QString ItemSubWithoutSetting::caption() const
{
    const bool isSwiss = PayAPIManager::isCurrentlySwiss();
    if (m_limit == Limit::Payment)
        return isSwiss ? Lang::transactionLimitsMaxSwiss : Lang::transactionLimitsMax;
    return isSwiss ? Lang::dailyLimitMaxSwiss : Lang::dailyLimitMax;
}

void ItemSubWithoutSetting::setState(State state)
{
    m_state = state;
    const bool isChanged = state == State::Changed;
    m_save->setVisible(isChanged);
    m_cancel->setVisible(isChanged);
    m_loader->setVisible(state == State::Waiting);
    if (state == State::Waiting)
        m_loader->startAnim();
    else
        m_loader->stopAnim();
    // The mark, the loader and the two buttons take turns, so no state shows more than one of
    // these groups. The mark is green only right after a save.
    m_mark->setVisible(state == State::Open || state == State::Saved);
    m_mark->setBitmap(makeIcon(IconId::doneRoundIcon2, markSide(), markSide(),
        state == State::Saved ? AppTheme::GREEN_MEDIUM : AppTheme::GREY_MEDIUM));
    updateInput();
}

void ItemSubWithoutSetting::draw(int width)
{
    const int margin = Config::DOUBLE_MARGIN();
    UI::replaceBitmap(*m_caption, SettingText {caption()}.render(width - 2 * margin));
    m_caption->setX(margin);
    m_input->view()->setPosition(margin, margin);
    m_input->setWidth(std::max(1, (width - 2 * margin) / 2));
    graphics().clear();
    graphics().fillRect(margin, margin + m_input->height(), m_input->width(), 1, AppTheme::GREY_DARK);

    double right = width - margin;
    const auto placeLast = [&](Node& part) {
        part.setPosition(int(right - part.width()), int(margin + (m_input->height() - part.height()) / 2));
    };
    // The mark, the loader and the cancel button can share the place at the right edge because
    // they never show together. With a width of 400, a margin of 20 and buttons of 40, cancel is
    // at 340 and save at 280.
    placeLast(*m_mark);
    placeLast(*m_loader);
    placeLast(*m_cancel);
    right = m_cancel->x() - margin;
    placeLast(*m_save);
}

double ItemSubWithoutSetting::height() const { return Config::DOUBLE_MARGIN() + m_input->height() + 1; }

// --- Life ---

void ItemSubWithoutSetting::updateInput()
{
    if (m_isActive && m_state != State::Waiting) {
        m_input->activate();
        m_save->activate();
        m_cancel->activate();
    } else {
        m_input->deactivate();
        m_save->deactivate();
        m_cancel->deactivate();
    }
}

void ItemSubWithoutSetting::activate()
{
    m_isActive = true;
    updateInput();
}

// An empty field needs the forced focus-out too, to get its last number back. It is done only on
// the way out of the active state, so a second call does not repeat it.
void ItemSubWithoutSetting::deactivate()
{
    // A dialog takes the keypad away, and no focus-out follows.
    if (m_isActive && (m_isFocused || m_input->value().isEmpty()))
        m_input->forceFocusOut();
    m_isActive = false;
    updateInput();
}

void ItemSubWithoutSetting::dispose()
{
    if (m_isDisposed)
        return;
    // Set before the parts go, so that a focus-out during their disposal or a delayed settle()
    // does nothing.
    m_isDisposed = true;
    m_input->dispose();
    m_loader->dispose();
    m_save->dispose();
    m_cancel->dispose();
    UI::destroy(m_caption);
}
