/*
 * Builds a box with a title band, a scrolling panel for prompt and number field, and two buttons,
 * and fits it into the height there is. createView() makes the parts once; drawView() measures the
 * buttons and the content, drops what has no room and then paints the box around the rest. It ends
 * with check(), which also runs on changes of the field and shows by the paleness of the OK button
 * whether the number will do. The callback is copied from the data in initScreen() and is spent by
 * the first answer.
 */
#include "screens/dialogs/ScreenCreateChatByPhoneDialog.h"

#include "Config.h"
#include "gui/components/ScrollPanel.h"
#include "gui/input/Input.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "screens/dialogs/DialogButton.h"
#include "screens/dialogs/reportAndClose.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/theme/AppTheme.h"
#include "utils/PhoneValidator.h"
#include "utils/TextUtils.h"

namespace {
constexpr Rgb ground = 0xDEDEDE;
constexpr Rgb bandColour = AppTheme::GREY_MEDIUM; // white can be read on it
constexpr qsizetype shortestNumber = 6;
constexpr double paleness = 0.5;

int corner() { return Config::fingers(0.3); }
int gap() { return Config::DOUBLE_MARGIN(); }

std::shared_ptr<Pixels> render(const QString& text, int width, Rgb colour)
{
    return TextUtils::createTextFieldData({
        .text = text,
        .width = double(width),
        .align = Align::Center,
        .fontSize = 0.32 * Config::FINGER_SIZE(),
        .wordWrap = true,
        .textColor = colour,
        .isTransparent = true,
    });
}
}

void ScreenCreateChatByPhoneDialog::createView()
{
    BaseScreen::createView();
    m_box = make<Sprite>();
    m_title = make<Picture>();
    m_panel = make<ScrollPanel>();
    m_panel->setBackground(false);
    m_text = make<Picture>();
    m_input = make<Input>();
    m_input->setParams(Lang::typePhone, Input::MODE_PHONE);
    m_input->setRoundBG(true);
    m_cancel = make<DialogButton>(Lang::textCancel, false);
    // Cancel only closes the dialog and leaves m_callback uncalled.
    m_cancel->tapCallback = &DialogManager::closeDialog;
    m_ok = make<DialogButton>(Lang::textOk, true);
    m_ok->tapCallback = bind<&ScreenCreateChatByPhoneDialog::onOk>(this);

    m_panel->addObject(m_text);
    m_panel->addObject(m_input);
    m_box->addChild(m_title);
    m_box->addChild(m_panel->view());
    m_box->addChild(m_cancel);
    m_box->addChild(m_ok);
    _view->addChild(m_box);
}

void ScreenCreateChatByPhoneDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    if (const auto own = dataAs<DialogData>())
        m_callback = own->callback;
}

// --- Layout ---

int ScreenCreateChatByPhoneDialog::layOutContent(int width)
{
    // The text wraps, so its height is known only once it has been rendered for this width; the
    // field is placed below it after that. The height returned counts a gap above the text, one
    // between the two and one below the field.
    UI::replaceBitmap(*m_text, render(Lang::typePhoneNumber, width, AppTheme::BLACK));
    m_text->setPosition(int((width - m_text->width()) / 2), gap());
    m_input->setWidth(width);
    m_input->view()->setY(int(m_text->y() + m_text->height()) + gap());
    return int(m_input->view()->y()) + m_input->height() + gap();
}

void ScreenCreateChatByPhoneDialog::drawBox(int width, int height, int bandHeight)
{
    Graphics& graphics = m_box->graphics();
    graphics.clear();
    const auto fill = [&graphics, width](Rgb colour, int y, int pieceHeight, int round) {
        graphics.beginFill(colour);
        graphics.drawRoundRect(0, y, width, pieceHeight, round);
        graphics.endFill();
    };
    fill(ground, 0, height, corner());
    if (bandHeight == 0)
        return;
    // The band is to be round at the top and straight at the bottom. With a band of 100 and a
    // corner of 30, a round shape is painted from 0 to 130, and the strip of ground from 100 to
    // 130 then covers its lower corners.
    fill(bandColour, 0, bandHeight + corner(), corner());
    fill(ground, bandHeight, corner(), 0);
}

void ScreenCreateChatByPhoneDialog::drawView()
{
    if (_isDisposed)
        return;
    const int width = _width - 2 * Config::DIALOG_MARGIN();
    const int inside = width - 2 * gap();
    for (const auto& button : {m_cancel, m_ok}) {
        // Both buttons share the inner width less one gap: 600 with a gap of 20 gives 290 each.
        // They are drawn first because the height of m_ok is needed below.
        button->setSizeLimits((inside - gap()) / 2, (inside - gap()) / 2);
        button->draw();
    }
    const int content = layOutContent(inside);
    const int buttons = m_ok->getHeight() + gap();
    // Above a keyboard the number matters more than the title, and than the buttons.
    const bool hasBand = _height - buttons - Config::FINGER_SIZE() > m_input->height() + 2 * gap();
    // With a finger of 100, buttons of 120, a field of 80 and gaps of 20, the band needs a height
    // above 340. Below that the buttons still stay as long as the 120 they take leave the panel
    // its heightInFocus().
    const bool hasButtons = hasBand || _height - buttons >= m_panel->heightInFocus();
    const int below = hasButtons ? buttons : 0;
    const int band = hasBand ? Config::FINGER_SIZE() : 0;
    // Content that is too high gets only the room left over, and the panel scrolls it. This also
    // keeps the box from growing beyond _height, so its centred position is never negative.
    const int room = std::min(content, _height - below - band);
    const int height = band + room + below;

    UI::replaceBitmap(*m_title, render(Lang::startNewChat, inside, AppTheme::WHITE));
    m_title->setPosition(int((width - m_title->width()) / 2), int((band - m_title->height()) / 2));
    m_title->setVisible(hasBand);
    m_panel->view()->setPosition(gap(), band);
    m_panel->setWidthAndHeight(inside, room);
    m_panel->updateObjects();
    m_cancel->setVisible(hasButtons);
    m_ok->setVisible(hasButtons);
    m_cancel->setPosition(gap(), band + room);
    m_ok->setPosition(width - gap() - m_ok->getWidth(), band + room);
    drawBox(width, height, band);
    m_box->setPosition(Config::DIALOG_MARGIN(), (_height - height) / 2);
    // Sets the paleness for what is in the field already, before any change is signalled.
    check();
}

// --- The number ---

void ScreenCreateChatByPhoneDialog::check()
{
    const QString typed = m_input->value();
    const bool isGood = typed.size() >= shortestNumber && PhoneValidator::isValidPhoneNumber(typed);
    // Only the look changes here, the button still takes taps. onOk() makes its own check, of the
    // length alone.
    m_ok->setAlpha(isGood ? 1 : paleness);
}

void ScreenCreateChatByPhoneDialog::onOk()
{
    const QString typed = m_input->value();
    if (typed.size() < shortestNumber)
        return;
    // The callback is emptied before it is called, so it can't be called twice. The lambda holds
    // typed by reference and therefore has to run before onOk() returns.
    reportAndClose(*this, [&] { std::exchange(m_callback, {})(1, typed, {}); });
}

// --- Life ---

void ScreenCreateChatByPhoneDialog::activateScreen()
{
    BaseScreen::activateScreen();
    if (!_isActivated)
        return;
    // deactivateScreen() builds the same bind again to remove it, so two binds of one method and
    // object have to compare equal.
    m_input->S_CHANGED.add(bind<&ScreenCreateChatByPhoneDialog::check>(this));
    m_input->activate();
    m_cancel->activate();
    m_ok->activate();
    m_panel->enable();
}

void ScreenCreateChatByPhoneDialog::deactivateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::deactivateScreen();
    m_input->S_CHANGED.remove(bind<&ScreenCreateChatByPhoneDialog::check>(this));
    m_input->deactivate();
    m_cancel->deactivate();
    m_ok->deactivate();
    m_panel->disable();
}

void ScreenCreateChatByPhoneDialog::dispose()
{
    if (_isDisposed)
        return;
    BaseScreen::dispose();
    // Lets go of whatever the callback has captured.
    m_callback = {};
    m_input->dispose();
    m_cancel->dispose();
    m_ok->dispose();
    m_panel->dispose();
    for (const auto& picture : {m_title, m_text})
        UI::destroy(picture);
}
