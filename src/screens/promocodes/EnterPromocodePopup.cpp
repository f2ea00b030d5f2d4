/*
 * Runs a panel that slides in from above, takes a promocode, and slides out again before the
 * screen is closed. drawView() builds everything for one width, and place() sets the ground, the
 * fields and the buttons by the height of the description. As the code is edited the description
 * may change: it fades out, is redrawn, the panel takes its new height, and it fades in. On
 * success the same panel shows a mark and one button. Sending, the fields and the spinner come
 * from the base class.
 */
#include "screens/promocodes/EnterPromocodePopup.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/components/Preloader.h"
#include "gui/components/setActive.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/Delayed.h"
#include "platform/Nodes.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "screens/promocodes/PromocodeFields.h"
#include "screens/promocodes/acceptedMark.h"
#include "sys/notificationManager/InnerNotificationManager.h"
#include "sys/promocodes/ReferralProgram.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/theme/AppTheme.h"
#include "sys/toastMessage/ToastMessage.h"
#include "utils/TextUtils.h"

namespace {
constexpr Rgb ground = 0x2D384E;
constexpr Rgb placeholderColour = 0x4C5F85;
constexpr Rgb green = 0x77BF43;
constexpr double backdropAlpha = 0.2;
constexpr double slideTime = 0.3;
constexpr double changeTime = 0.2; // of the description

int margin() { return 2 * Config::MARGIN(); }
int helpHeight() { return Config::FINGER_SIZE() / 2; }
int textSize() { return Config::fingers(0.35); }
int buttonTextSize() { return Config::fingers(0.26); }
int top() { return Config::PLATFORM_APPLE() ? 3 * Config::MARGIN() + Config::APPLE_TOP_OFFSET() : margin(); }
}

// --- Building ---

void EnterPromocodePopup::createView()
{
    PromocodeScreenBase::createView();
    m_backdrop = make<Sprite>();
    m_panel = make<Sprite>();
    m_ground = make<Sprite>();
    m_description = make<Picture>();
    m_help = make<IconButton>(IconId::HelpIcon2, helpHeight());
    m_help->tapCallback = bind<&EnterPromocodePopup::onHelp>(this);
    m_cancel = makePill(bind<&EnterPromocodePopup::close>(this));
    m_send = makePill(bind<&EnterPromocodePopup::send>(this));
    _view->addChild(m_backdrop);
    _view->addChild(m_panel);
    // The order is the stacking: the ground lies under the rest and the spinner above it.
    for (const auto& part : Nodes {m_ground, m_description, m_help, fields(), m_cancel, m_send, spinner()})
        m_panel->addChild(part);
}

std::shared_ptr<PromocodeFields> EnterPromocodePopup::createFields()
{
    const auto fields = make<PromocodeFields>(
        PromocodeFields::Look {.text = AppTheme::WHITE, .placeholder = placeholderColour, .line = AppTheme::WHITE});
    fields->onEdit = bind<&EnterPromocodePopup::onEdit>(this);
    return fields;
}

std::shared_ptr<BitmapButton> EnterPromocodePopup::makePill(const Callback<>& onTap)
{
    const auto pill = make<BitmapButton>();
    pill->setStandartButtonParams();
    pill->tapCallback = bound(pill.get(), [onTap] { onTap(); });
    return pill;
}

void EnterPromocodePopup::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PromocodeScreenBase::initScreen(data);
    // Paired with unpause() in dispose(); notifications wait as long as this screen lives.
    InnerNotificationManager::pause();
}

// Six margins: two at each edge and two between the pills. A width of 460 with a margin of 10
// gives 200 each, at 20 and 240.
int EnterPromocodePopup::pillWidth() const { return (_width - 6 * Config::MARGIN()) / 2; }

void EnterPromocodePopup::drawPill(BitmapButton& pill, const QString& text, bool isFilled) const
{
    // An unfilled pill keeps its green at zero alpha and is seen by its white outline alone.
    ButtonImage look {.backgroundColor = green, .backgroundAlpha = isFilled ? 1.0 : 0.0};
    look.outlineColor = isFilled ? green : AppTheme::WHITE;
    look.overridedWidth = pillWidth();
    pill.setBitmapData(
        TextUtils::createbutton({.text = text, .color = AppTheme::WHITE, .size = double(buttonTextSize())}, look),
        true);
}

// Only for another width: a keyboard that takes height from the screen does not reach the panel.
void EnterPromocodePopup::drawView()
{
    // After success a redraw would put the text for sending back on the pill that now closes, so
    // the accepted view stays as it was drawn.
    if (std::exchange(m_drawnWidth, _width) == _width || isAccepted())
        return;
    m_backdrop->graphics().clear();
    // Takes the height of the whole stage, because a later change of height alone does not get
    // past the check above.
    m_backdrop->graphics().fillRect(0, 0, _width, Stage::current()->height(), AppTheme::BLACK, backdropAlpha);
    m_ground->graphics().clear();
    // One unit high on purpose: place() stretches it to the panel's height, which lets the height
    // be animated without drawing again.
    m_ground->graphics().fillRect(0, 0, _width, 1, ground);
    m_help->setPosition(_width - margin() - m_help->width(), top());
    // Until the first activation the text is the general one; later redraws keep what onEdit() has
    // chosen for the code typed.
    if (m_isFirstTime)
        m_text = ReferralProgram::getPromocodeDescription();
    drawDescription();
    drawPill(*m_cancel, Lang::textCancel, false);
    drawPill(*m_send, Lang::textSend, true);
    fields()->setX(margin());
    m_cancel->setX(margin());
    m_send->setX(margin() + pillWidth() + margin());
    // Needs the description and the pills drawn already, since their heights make up the panel's.
    place(0);
    // Waits just above the upper edge until activateScreen() slides it in.
    if (m_isFirstTime)
        m_panel->setY(-panelHeight());
    spinner()->setPosition(_width / 2, panelHeight() / 2);
}

void EnterPromocodePopup::drawDescription()
{
    UI::replaceBitmap(*m_description,
        TextUtils::createTextFieldData({
            .text = m_text,
            .width = _width - 5 * Config::MARGIN() - m_help->width(),
            .align = Align::Left,
            .fontSize = double(textSize()),
            .wordWrap = true,
            .textColor = AppTheme::WHITE,
            .backgroundColor = ground,
        }));
    m_description->setPosition(Config::DOUBLE_MARGIN(), top());
}

double EnterPromocodePopup::panelHeight() const
{
    // Adds up the column from top to bottom; place() goes through the same gaps from the bottom
    // up, so the two must be changed together.
    return m_description->y() + m_description->height() + Config::DOUBLE_MARGIN() + fields()->height()
        + 3 * Config::MARGIN() + m_send->height() + Config::DOUBLE_MARGIN();
}

void EnterPromocodePopup::place(double seconds)
{
    const double height = panelHeight();
    // For a height of 400, a double margin of 20 and pills 50 high the pills stand at 330, and
    // fields 40 high at 260.
    const double buttonsY = height - Config::DOUBLE_MARGIN() - m_send->height();
    Tween::to(m_ground, {.time = seconds, .height = height});
    Tween::to(m_cancel, {.time = seconds, .y = buttonsY});
    Tween::to(m_send, {.time = seconds, .y = buttonsY});
    Tween::to(fields(), {.time = seconds, .y = buttonsY - 3 * Config::MARGIN() - fields()->height()});
}

// --- The code ---

void EnterPromocodePopup::onEdit()
{
    const QString text = ReferralProgram::getPromocodeDescription(fields()->code());
    // An edit that leaves the description the same must not make it blink.
    if (text == m_text)
        return;
    m_text = text;
    // Drops the change still pending from an earlier edit. Quick typing thus ends in one change,
    // with the latest m_text.
    Delayed::cancel(bind<&EnterPromocodePopup::changeDescription>(this));
    Tween::stop(m_description.get());
    Tween::to(m_description, {.time = changeTime, .alpha = 0});
    Delayed::seconds(changeTime, bind<&EnterPromocodePopup::changeDescription>(this));
}

void EnterPromocodePopup::changeDescription()
{
    // The timer may fire after the code was accepted or the screen disposed of, when the
    // description must not come back.
    if (_isDisposed || isAccepted())
        return;
    drawDescription();
    place(changeTime);
    // Waits until place() has made room. From the edit on: faded out at 0.2 s, moved by 0.4 s,
    // visible again at 0.6 s.
    Tween::to(m_description, {.time = changeTime, .delay = changeTime, .alpha = 1});
}

void EnterPromocodePopup::onHelp() { Application::openLink(Lang::referralProgramHelpURL); }

void EnterPromocodePopup::showError(const QString& error) { ToastMessage::display(error); }

void EnterPromocodePopup::showSuccess()
{
    m_cancel->hide();
    m_help->hide();
    m_send->hide();
    // A fade still running from an edit would work against the one started here.
    Tween::stop(m_description.get());
    Tween::to(m_description, {.time = slideTime, .alpha = 0});
    Tween::to(fields(), {.time = slideTime, .alpha = 0});
    const auto mark = drawAcceptedMark(IconId::doneRoundIcon2, AppTheme::WHITE, ground, _width - 2 * margin());
    mark->setPosition(margin(), top());
    mark->setAlpha(0);
    m_panel->addChild(mark);
    // Begins when the description and the fields have faded, as they take up the same place.
    Tween::to(mark, {.time = slideTime, .delay = slideTime, .alpha = 1});
    // The pill for sending becomes the one for closing. Its callback stays, so a tap on it still
    // calls send().
    drawPill(*m_send, Lang::textClose, false);
    // Centred after drawPill(), since the position depends on the width of the new image.
    m_send->setX(int((_width - m_send->width()) / 2));
    m_send->show(slideTime, slideTime, true, 1, 0);
}

// --- Life ---

void EnterPromocodePopup::close()
{
    // Back, the cancel pill and the base class can each ask to close; the first call counts and
    // the others are ignored.
    if (std::exchange(m_isClosing, true))
        return;
    // Reads m_isClosing, set just above, and so turns the buttons off while the panel slides away.
    updateActivity();
    // The panel may still be sliding in.
    Tween::stop(m_panel.get());
    Tween::to(m_panel, {.time = slideTime, .y = -panelHeight(), .onEnd = bind<&EnterPromocodePopup::onClosed>(this)});
    Tween::to(m_backdrop, {.time = slideTime, .alpha = 0});
}

void EnterPromocodePopup::onClosed()
{
    // The screen may have been disposed of during the slide; closing then would hit another view.
    if (!_isDisposed)
        ServiceScreenManager::closeView();
}

void EnterPromocodePopup::updateActivity()
{
    PromocodeScreenBase::updateActivity();
    const bool isOn = takesInput() && !m_isClosing;
    // After success the cancel pill and the help are hidden and stay off, while the other pill is
    // still needed to close.
    setActive(isOn && !isAccepted(), m_cancel, m_help);
    setActive(isOn, m_send);
}

void EnterPromocodePopup::activateScreen()
{
    PromocodeScreenBase::activateScreen();
    // Slides in once; a later activation finds the panel in its place.
    if (std::exchange(m_isFirstTime, false))
        Tween::to(m_panel, {.time = slideTime, .y = 0});
}

void EnterPromocodePopup::dispose()
{
    // Keeps unpause() to one call, to match the one pause().
    if (_isDisposing)
        return;
    PromocodeScreenBase::dispose();
    Delayed::cancel(bind<&EnterPromocodePopup::changeDescription>(this));
    InnerNotificationManager::unpause();
    // The help button is converted so that the list has a single element type.
    for (const auto& button : {m_cancel, m_send, std::shared_ptr<BitmapButton>(m_help)})
        button->dispose();
    UI::replaceBitmap(*m_description, nullptr);
}
