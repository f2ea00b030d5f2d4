/*
 * Shows a full screen with an instruction, the code fields and an error in a scrolling column,
 * above a pair of buttons. drawView() lays all of it out from the current size and can be called
 * at any time after createView(). It chooses by m_mark: while that is null the form is drawn,
 * afterwards the mark of success. An error is kept as text so that it outlives a redraw, and it
 * goes with the next edit. Sending and the state of the request belong to the base class.
 */
#include "screens/promocodes/EnterPromocodeScreen.h"

#include "Config.h"
#include "gui/components/Preloader.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/setActive.h"
#include "gui/lightbox/UI.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "platform/Nodes.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "screens/promocodes/BottomButtons.h"
#include "screens/promocodes/PromocodeFields.h"
#include "screens/promocodes/acceptedMark.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"

namespace {
constexpr Rgb placeholderColour = AppTheme::GREY_MEDIUM_LIGHT;
constexpr Rgb lineColour = 0x333333;
constexpr double fadeTime = 0.3;

int margin() { return 2 * Config::MARGIN(); }
int textSize() { return Config::fingers(0.35); }
int errorSize() { return Config::fingers(0.32); }
}

void EnterPromocodeScreen::createView()
{
    PromocodeScreenBase::createView();
    m_panel = make<ScrollPanel>();
    m_topBar = make<TopBarScreen>();
    m_buttons = make<BottomButtons>(Lang::textBack, Lang::textSend);
    m_buttons->onLeft = bind<&EnterPromocodeScreen::close>(this);
    m_buttons->onRight = bind<&EnterPromocodeScreen::send>(this);
    // addText() puts the picture into m_panel, so the panel has to exist by now.
    m_instruction = addText();
    m_panel->addObject(fields());
    m_error = addText();
    // The bar and the buttons come after the panel and so cover what scrolls beneath them.
    for (const auto& part : Nodes {m_panel->view(), m_topBar, m_buttons, spinner()})
        _view->addChild(part);
}

std::shared_ptr<PromocodeFields> EnterPromocodeScreen::createFields()
{
    const auto fields = make<PromocodeFields>(
        PromocodeFields::Look {.text = AppTheme::BLACK, .placeholder = placeholderColour, .line = lineColour});
    fields->onEdit = bind<&EnterPromocodeScreen::clearError>(this);
    return fields;
}

std::shared_ptr<Picture> EnterPromocodeScreen::addText()
{
    const auto text = make<Picture>();
    m_panel->addObject(text);
    return text;
}

void EnterPromocodeScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PromocodeScreenBase::initScreen(data);
    m_topBar->setData(Lang::referralProgram);
}

void EnterPromocodeScreen::drawText(Picture& picture, const QString& text, int size, Rgb colour, double y)
{
    // Positions here are the panel's own, which starts one margin() in from the screen's edge. The
    // text wraps a finger narrower than the panel and is centred in it.
    const int width = _width - 2 * margin();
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
    // Before the panel is sized, because that needs the buttons' position.
    m_buttons->draw(_width, _height);
    spinner()->setPosition(_width / 2, _height / 2);
    const int width = _width - 2 * margin();
    // Accepted: the mark is made again for the current width, and the form is left alone.
    if (m_mark) {
        m_mark->removeChildren();
        m_mark->addChild(drawAcceptedMark(IconId::doneRoundIcon3, AppTheme::BLACK, AppTheme::WHITE, width));
    } else {
        // Each part stands below the one before, so the instruction goes first, then the fields,
        // then the error.
        drawText(*m_instruction, Lang::enterInviteCode, textSize(), AppTheme::BLACK, Config::FINGER_SIZE());
        fields()->setPosition(int((width - fields()->width()) / 2),
            int(m_instruction->y() + m_instruction->height()) + Config::FINGER_SIZE() / 2);
        drawError();
    }
    const int top = TopBarScreen::trueHeight();
    m_panel->view()->setPosition(margin(), top);
    // The room kept free below runs from the buttons' upper edge to the screen's, plus a margin:
    // for a height of 800, buttons at 700 and a margin of 10 it is 110.
    m_panel->setSizeAbove(*m_buttons, _height - int(m_buttons->y()) + Config::MARGIN(), width, _height - top);
    scrollToError();
}

// --- The code ---

void EnterPromocodeScreen::drawError()
{
    if (!m_errorText.isEmpty())
        drawText(*m_error, m_errorText, errorSize(), AppTheme::RED_DARK,
            fields()->y() + fields()->height() + 4 * Config::MARGIN());
}

// On a phone that lies on its side it would begin below the buttons. What is typed into goes first.
void EnterPromocodeScreen::scrollToError()
{
    if (!m_errorText.isEmpty() && m_panel->heightInFocus() == 0)
        m_panel->scrollToBottom();
}

void EnterPromocodeScreen::clearError()
{
    // The text goes along with its picture; otherwise the next drawView() would bring the error
    // back.
    m_errorText.clear();
    UI::replaceBitmap(*m_error, nullptr);
}

void EnterPromocodeScreen::showError(const QString& error)
{
    m_errorText = error;
    drawError();
    // The column has grown by the error, and the panel must know its new height before it scrolls
    // to the bottom.
    m_panel->update();
    scrollToError();
}

void EnterPromocodeScreen::showSuccess()
{
    UI::replaceBitmap(*m_instruction, nullptr);
    clearError();
    Tween::to(fields(), {.time = fadeTime, .alpha = 0});
    // Still empty: drawView() below sees that it exists and fills it. It lies in the view, not in
    // the panel, so it does not scroll.
    m_mark = make<Sprite>();
    m_mark->setPosition(margin(), 2 * Config::FINGER_SIZE());
    m_mark->setAlpha(0);
    _view->addChild(m_mark);
    // Waits until the fields have faded out.
    Tween::to(m_mark, {.time = fadeTime, .delay = fadeTime, .alpha = 1});
    m_buttons->showLast(Lang::textOk);
    // Comes last, as it also gives the remaining button the width that showLast() leaves to
    // draw().
    drawView();
}

// --- Life ---

void EnterPromocodeScreen::updateActivity()
{
    PromocodeScreenBase::updateActivity();
    setActive(takesInput(), m_topBar, m_buttons);
}

void EnterPromocodeScreen::close() { ServiceScreenManager::closeView(); }

void EnterPromocodeScreen::dispose()
{
    // A second call must not dispose of the parts again.
    if (_isDisposing)
        return;
    PromocodeScreenBase::dispose();
    m_buttons->dispose();
    m_topBar->dispose();
    m_panel->dispose();
}
