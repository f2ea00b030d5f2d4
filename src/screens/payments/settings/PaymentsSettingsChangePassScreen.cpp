#include "screens/payments/settings/PaymentsSettingsChangePassScreen.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/button/renderMainButton.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/setActive.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "screens/payments/settings/FieldInputComponent.h"
#include "screens/payments/settings/PayPasswordRules.h"
#include "screens/payments/settings/SettingText.h"
#include "sys/assets/makeIcon.h"
#include "sys/dialogManager/alertWhenFree.h"
#include "sys/payments/PayManager.h"
#include "sys/payments/PayWait.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr double ruleTextSize = 0.21;
constexpr double paleButton = 0.5;
constexpr int aroundButton = 10;
int markSide() { return Config::fingers(0.36); }
}

// A mark, and what it is about.
class PaymentsSettingsChangePassScreen::Rule : public Sprite {
public:
    enum class State { NotJudged, Met, Broken };

    explicit Rule(LangText text)
        : m_text(text)
    {
    }

    State state() const { return m_state; }
    void setState(State state)
    {
        m_state = state;
        const IconId icon = state == State::Met ? IconId::StatusCompleteIcon
            : state == State::Broken            ? IconId::StatusRejectcon
                                                : IconId::IconAttention3;
        m_mark->setBitmap(makeIcon(icon, markSide(), markSide()));
    }
    void judge(bool isMet) { setState(isMet ? State::Met : State::Broken); }

    void draw(int width)
    {
        const int left = 2 * Config::DOUBLE_MARGIN() + markSide();
        UI::replaceBitmap(*m_caption, SettingText {m_text, ruleTextSize, AppTheme::GREY_DARK}.render(width - left));
        m_mark->setX(Config::DOUBLE_MARGIN());
        m_caption->setPosition(left, int((markSide() - m_caption->height()) / 2));
    }
    double height() const override { return markSide(); }
    void dispose() { UI::destroy(m_caption); }

protected:
    void construct() override
    {
        Sprite::construct();
        m_mark = make<Picture>();
        m_caption = make<Picture>();
        addChild(m_mark);
        addChild(m_caption);
        setState(State::NotJudged);
    }

private:
    LangText m_text;
    State m_state = State::NotJudged;
    std::shared_ptr<Picture> m_mark {};
    std::shared_ptr<Picture> m_caption {};
};

void PaymentsSettingsChangePassScreen::createView()
{
    PaymentsBaseScreen::createView();
    m_current = make<FieldInputComponent>(Lang::TEXT_ENTER_CURR_PASS);
    m_next = make<FieldInputComponent>(Lang::TEXT_ENTER_NEW_PASS);
    m_confirm = make<FieldInputComponent>(Lang::confirmPassword);
    m_next->onChange = bind<&PaymentsSettingsChangePassScreen::checkRules>(this);
    m_next->onMasked = bind<&PaymentsSettingsChangePassScreen::onNextMasked>(this);
    m_confirm->onChange = bind<&PaymentsSettingsChangePassScreen::checkRules>(this);
    m_confirm->onMasked = bind<&PaymentsSettingsChangePassScreen::onConfirmMasked>(this);
    for (const auto& field : {m_current, m_next, m_confirm})
        m_panel->addObject(field);
    m_rules = {
        make<Rule>(Lang::TEXT_MARKER_1),
        make<Rule>(Lang::TEXT_MARKER_2),
        make<Rule>(Lang::TEXT_MARKER_3),
        make<Rule>(Lang::passNotMatch),
    };
    for (std::size_t i = 0; i < 3; ++i)
        m_panel->addObject(m_rules[i]);

    m_button = make<BitmapButton>();
    m_button->setStandartButtonParams(BitmapButton::Press::Grows);
    m_button->scrollAlong();
    m_button->setOverflow(aroundButton, aroundButton, aroundButton, aroundButton);
    m_button->tapCallback = bind<&PaymentsSettingsChangePassScreen::change>(this);
    m_panel->addObject(m_button);

    m_wait = make<PayWait>(bind<&PaymentsSettingsChangePassScreen::updateInput>(this));
    hear<PayManager::S_PASS_CHANGE_RESPOND>(bind<&PaymentsSettingsChangePassScreen::onRespond>(this));
}

QString PaymentsSettingsChangePassScreen::title() const { return Lang::changePassword; }

// --- Rules ---

void PaymentsSettingsChangePassScreen::onNextMasked(bool masked) { m_confirm->setMasked(masked); }

void PaymentsSettingsChangePassScreen::onConfirmMasked(bool masked) { m_next->setMasked(masked); }

void PaymentsSettingsChangePassScreen::checkRules()
{
    const QString password = m_next->value();
    const QString confirmed = m_confirm->value();
    if (password.isEmpty()) {
        for (std::size_t i = 0; i < 3; ++i)
            m_rules[i]->setState(Rule::State::NotJudged);
    } else {
        m_rules[0]->judge(PayPasswordRules::isLongEnough(password));
        m_rules[1]->judge(PayPasswordRules::isVaried(password));
        m_rules[2]->judge(PayPasswordRules::isNoNumber(password));
    }
    m_rules[3]->judge(!confirmed.isEmpty() && password == confirmed);
    if (const bool shows = !confirmed.isEmpty(); shows != m_showsMatch) {
        m_showsMatch = shows;
        if (shows)
            m_panel->addObject(m_rules[3]);
        else
            m_panel->removeObject(m_rules[3]);
        layOut();
        m_panel->update();
    }
    updateInput();
}

void PaymentsSettingsChangePassScreen::updateInput()
{
    if (_isDisposing)
        return;
    const bool isActive = _isActivated && !m_wait->isRunning();
    setActive(isActive, m_next, m_confirm, m_current);
    const bool isGood
        = std::ranges::all_of(m_rules, [](const auto& rule) { return rule->state() == Rule::State::Met; });
    setActive(isActive && isGood, m_button);
    m_button->setAlpha(isGood && !m_wait->isRunning() ? 1 : paleButton);
}

// --- The change ---

void PaymentsSettingsChangePassScreen::change()
{
    if (!PayPasswordRules::isLongEnough(m_current->value())) {
        DialogManager::alert({.title = Lang::textAlert, .text = Lang::TEXT_ENTER_CURR_PASS});
        return;
    }
    if (!m_wait->isRunning())
        m_wait->start([this](const QString& callID) {
            return PayManager::callChangePassword(m_current->value(), m_next->value(), callID);
        });
}

void PaymentsSettingsChangePassScreen::onRespond(const PayRespond& respond)
{
    if (_isDisposed || respond.isRefusal() || !m_wait->isFor(respond.callID()))
        return;
    if (respond.error)
        alertWhenFree({.title = Lang::textAlert, .text = respond.errorMsg});
    onBack();
}

// --- Looks ---

void PaymentsSettingsChangePassScreen::drawView()
{
    if (_isDisposing)
        return;
    for (const auto& field : {m_current, m_next, m_confirm})
        field->draw(_width);
    for (const auto& rule : m_rules)
        rule->draw(_width);
    m_button->setBitmapData(renderMainButton(Lang::changePassword, _width - 2 * Config::DOUBLE_MARGIN()), true);
    layOut();
    PaymentsBaseScreen::drawView();
}

void PaymentsSettingsChangePassScreen::layOut()
{
    double y = Config::DOUBLE_MARGIN();
    for (const auto& field : {m_current, m_next, m_confirm}) {
        field->setY(y);
        y += field->height();
    }
    for (std::size_t i = 0; i < (m_showsMatch ? 4 : 3); ++i) {
        m_rules[i]->setY(y + Config::MARGIN());
        y = m_rules[i]->y() + m_rules[i]->height();
    }
    m_button->setPosition(Config::DOUBLE_MARGIN(), y + 2 * Config::DOUBLE_MARGIN());
}

// --- Life ---

void PaymentsSettingsChangePassScreen::activateScreen()
{
    if (_isDisposed)
        return;
    PaymentsBaseScreen::activateScreen();
    updateInput();
    if (!m_wait->isRunning())
        m_current->setFocus();
}

void PaymentsSettingsChangePassScreen::deactivateScreen()
{
    if (_isDisposed)
        return;
    PaymentsBaseScreen::deactivateScreen();
    updateInput();
}

void PaymentsSettingsChangePassScreen::dispose()
{
    if (_isDisposing)
        return;
    for (const auto& field : {m_current, m_next, m_confirm})
        field->deactivate();
    PaymentsBaseScreen::dispose();
    for (const auto& field : {m_current, m_next, m_confirm})
        field->dispose();
    for (const auto& rule : m_rules)
        rule->dispose();
    m_button->dispose();
}
