#include "screens/promocodes/EnterPromocodeScreen.h"

#include "Config.h"
#include "gui/components/Preloader.h"
#include "gui/components/ScrollPanel.h"
#include "gui/lightbox/UI.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "screens/promocodes/BottomButtons.h"
#include "screens/promocodes/PromocodeFields.h"
#include "screens/promocodes/acceptedMark.h"
#include "sys/promocodes/ReferralProgram.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"

namespace {
constexpr Rgb placeholderColour = 0xCCCCCC;
constexpr Rgb lineColour = 0x333333;
constexpr double fadeTime = 0.3;

int side() { return 2 * Config::MARGIN(); }
int textSize() { return Config::fingers(0.35); }
int errorSize() { return Config::fingers(0.32); }
}

void EnterPromocodeScreen::createView()
{
    BaseScreen::createView();
    m_panel = make<ScrollPanel>();
    m_topBar = make<TopBarScreen>();
    m_buttons = make<BottomButtons>(Lang::textBack, Lang::textSend);
    m_buttons->onLeft = bind<&EnterPromocodeScreen::onBack>(this);
    m_buttons->onRight = bind<&EnterPromocodeScreen::send>(this);
    m_spinner = make<Preloader>();
    m_instruction = addText();
    m_fields = make<PromocodeFields>(
        PromocodeFields::Look {.text = AppTheme::BLACK, .placeholder = placeholderColour, .line = lineColour});
    m_fields->onEdit = bind<&EnterPromocodeScreen::clearError>(this);
    m_panel->addObject(m_fields);
    m_error = addText();
    for (const std::shared_ptr<Node>& part :
        std::initializer_list<std::shared_ptr<Node>> {m_panel->view(), m_topBar, m_buttons, m_spinner})
        _view->addChild(part);
}

std::shared_ptr<Picture> EnterPromocodeScreen::addText()
{
    const auto text = make<Picture>();
    m_panel->addObject(text);
    return text;
}

void EnterPromocodeScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.title = QStringLiteral("Enter promocode screen");
    m_topBar->setData(Lang::referralProgram);
    ReferralProgram::S_CODE_SEND_RESULT.add(bind<&EnterPromocodeScreen::onResult>(this));
}

void EnterPromocodeScreen::drawText(Picture& picture, const QString& text, int size, Rgb colour, double y)
{
    const int width = _width - 2 * side();
    UI::replaceBitmap(picture,
        TextUtils::createTextFieldData({
            .text = text,
            .width = double(width - Config::FINGER_SIZE()),
            .fontSize = double(size),
            .wordWrap = true,
            .textColor = colour,
        }));
    picture.setPosition(int((width - picture.width()) / 2), int(y));
}

void EnterPromocodeScreen::drawView()
{
    _view->graphics().clear();
    _view->graphics().fillRect(0, 0, _width, _height, AppTheme::WHITE);
    m_topBar->drawView(_width);
    m_buttons->draw(_width, _height);
    m_spinner->setPosition(_width / 2, _height / 2);
    const int width = _width - 2 * side();
    if (!m_isAccepted) {
        drawText(*m_instruction, Lang::enterInviteCode, textSize(), AppTheme::BLACK, Config::FINGER_SIZE());
        m_fields->setPosition(int((width - m_fields->width()) / 2),
            int(m_instruction->y() + m_instruction->height()) + Config::FINGER_SIZE() / 2);
    }
    const int top = TopBarScreen::trueHeight();
    m_panel->view()->setPosition(side(), top);
    m_panel->setWidthAndHeight(width, int(m_buttons->y()) - top - Config::MARGIN());
}

// --- The code ---

void EnterPromocodeScreen::clearError() { UI::replaceBitmap(*m_error, nullptr); }

void EnterPromocodeScreen::send()
{
    if (m_isAccepted || !ReferralProgram::isAvaliable()) {
        onBack();
        return;
    }
    if (!m_fields->isReady())
        return;
    setLocked(true);
    ReferralProgram::sendCode(m_fields->code());
}

void EnterPromocodeScreen::onResult(bool success, const QString& error)
{
    if (success)
        showSuccess();
    else if (!error.isEmpty())
        drawText(*m_error, error, errorSize(), AppTheme::RED_DARK,
            m_fields->y() + m_fields->height() + 4 * Config::MARGIN());
    m_panel->update();
    setLocked(false);
}

void EnterPromocodeScreen::showSuccess()
{
    m_isAccepted = true;
    UI::replaceBitmap(*m_instruction, nullptr);
    clearError();
    Tween::to(m_fields, {.time = fadeTime, .alpha = 0});
    const auto mark = drawAcceptedMark(IconId::doneRoundIcon3, AppTheme::BLACK, AppTheme::WHITE, _width - 2 * side());
    mark->setPosition(side(), 2 * Config::FINGER_SIZE());
    mark->setAlpha(0);
    _view->addChild(mark);
    Tween::to(mark, {.time = fadeTime, .delay = fadeTime, .alpha = 1});
    m_buttons->showLast(Lang::textOk);
    m_buttons->draw(_width, _height);
}

// --- Life ---

void EnterPromocodeScreen::setLocked(bool locked)
{
    m_isLocked = locked;
    if (locked)
        m_spinner->show();
    else if (m_spinner->isShown())
        m_spinner->hide();
    updateActivity();
}

void EnterPromocodeScreen::updateActivity()
{
    const bool isOn = _isActivated && !m_isLocked;
    isOn ? m_topBar->activate() : m_topBar->deactivate();
    isOn ? m_buttons->activate() : m_buttons->deactivate();
    isOn && !m_isAccepted ? m_fields->activate() : m_fields->deactivate();
}

void EnterPromocodeScreen::activateScreen()
{
    BaseScreen::activateScreen();
    updateActivity();
}

void EnterPromocodeScreen::deactivateScreen()
{
    BaseScreen::deactivateScreen();
    updateActivity();
}

void EnterPromocodeScreen::onBack() { ServiceScreenManager::closeView(); }

void EnterPromocodeScreen::dispose()
{
    if (_isDisposing)
        return;
    BaseScreen::dispose();
    ReferralProgram::S_CODE_SEND_RESULT.remove(bind<&EnterPromocodeScreen::onResult>(this));
    m_fields->dispose();
    m_buttons->dispose();
    m_spinner->dispose();
    m_topBar->dispose();
    m_panel->dispose();
}
