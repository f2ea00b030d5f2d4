/*
 * Shows a title, a scrolling text and a row or column of buttons, and hands one answer to the
 * callback. initScreen() takes the callback from the data and creates the buttons; drawView() then
 * sizes the buttons, builds the text, decides how much of the frame fits and places everything.
 * Button taps, the close button, the timer and the Enter key lead to answer(), while onBack()
 * reports 0 if nothing was reported before. The callback is emptied as it is called, and this is
 * what keeps the report to one.
 */
#include "screens/dialogs/ScreenAlertDialog.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/components/ScrollPanel.h"
#include "gui/lightbox/UI.h"
#include "gui/tabs/MainColors.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "platform/Device.h"
#include "platform/Nodes.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "screens/dialogs/DialogButton.h"
#include "screens/dialogs/reportAndClose.h"
#include "sys/echo/echo.h"
#include "sys/pointerManager/PointerManager.h"
#include "sys/signals/follow.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"

#include <cmath>

namespace {
constexpr Rgb textColour = MainColors::DARK_BLUE;
constexpr int highestPiece = 1500;
constexpr int mostPixels = 16777000; // of one piece of the text
}

void ScreenAlertDialog::createView()
{
    buttonsPadding = Config::MARGIN() * 1.6;
    PopupDialogBase::createView();
    content = make<ScrollPanel>();
    content->setBackgroundColor(AppTheme::WHITE);
    container->addChild(content->view());
}

void ScreenAlertDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
    echo(QStringLiteral("ScreenAlertDialog"), QStringLiteral("initScreen"));
    PopupDialogBase::initScreen(data);
    // Data of another type leaves the defaults: no callback, no tap on the content, no extra
    // padding.
    if (const auto own = dataAs<DialogData>()) {
        paddingRight = own->paddingRight;
        callback = own->callback;
        onContentTap = own->onContentTap;
    }
    // The order matters: `buttons` is filled in it, and repositionButtons() relies on the main
    // button being the first entry.
    createFirstButton();
    createSecondButton();
    createThirdButton();
    createFourthButton();
}

// --- Buttons ---

QString ScreenAlertDialog::caption(int index) const
{
    const auto data = dataAs<DialogData>();
    return data ? data->buttons.value(index) : QString();
}

std::shared_ptr<RoundedButton> ScreenAlertDialog::addButton(
    const QString& caption, bool isMain, const Callback<QString>& onTap)
{
    const auto button = make<DialogButton>(caption, isMain);
    button->tapCallback = onTap;
    // Buttons are children of the view and not of the container, which is why repositionButtons()
    // adds the container's y.
    _view->addChild(button);
    buttons.push_back(button);
    return button;
}

void ScreenAlertDialog::createFirstButton()
{
    const QString own = caption(0);
    button0 = addButton(own.isEmpty() ? QString(Lang::textOk) : own, true, bind<&ScreenAlertDialog::btn0Clicked>(this));
}

std::shared_ptr<RoundedButton> ScreenAlertDialog::addOtherButton(int index, const Callback<QString>& onTap)
{
    // Tests for null and not for empty: a caption that is empty but not null still gets a button.
    if (caption(index).isNull())
        return nullptr;
    ++btnsCount;
    return addButton(caption(index), false, onTap);
}

void ScreenAlertDialog::createSecondButton()
{
    button1 = addOtherButton(1, bind<&ScreenAlertDialog::btn1Clicked>(this));
}

void ScreenAlertDialog::createThirdButton() { addOtherButton(2, bind<&ScreenAlertDialog::btn2Clicked>(this)); }

void ScreenAlertDialog::createFourthButton() { addOtherButton(3, bind<&ScreenAlertDialog::btn3Clicked>(this)); }

// --- Layout ---

void ScreenAlertDialog::drawView()
{
    PopupDialogBase::drawView();
    // Starts each layout from scratch, so that buttons once stacked can return to a row when the
    // width allows it.
    currentLayout = BUTTONS_NO_LAYOUT;
    resizeButtons(BUTTONS_NO_LAYOUT);
    updateButtonsAreaHeight();

    // Has to come before the checks below, which measure the content.
    recreateContent(padding);
    if (currentLayout == BUTTONS_VERTICAL && getMaxContentHeight() < content->heightInFocus())
        putButtonsInRow();
    // On a phone that lies on its side the keyboard leaves room for the field that is typed into, and no more.
    const bool hasFrame = getMaxContentHeight() >= content->heightInFocus();
    const int edge = Config::MARGIN();
    // The title says what to type: it stays where nothing else has to go for it.
    const bool hasTitle = hasFrame || positionDrawing + edge + content->itemsHeight() + 1 + edge <= _height;
    // Three cases: with the whole frame the text starts a full padding below the title, with the
    // title alone a small margin below it, and with neither at the top margin of the screen.
    const int top = int(hasFrame ? positionDrawing + padding : hasTitle ? positionDrawing + edge : edge);
    const int room = hasFrame ? int(getMaxContentHeight()) : _height - top - edge;
    showFrame(hasTitle, hasFrame);
    content->view()->setPosition(padding, top);
    // The panel is at most one unit higher than its content, and never negative when the margins
    // use up the room.
    realContentHeight = std::clamp(room, 0, content->itemsHeight() + 1);
    content->setWidthAndHeight(int(_width - 2 * padding), int(realContentHeight));
    if (hasFrame)
        updateContentHeight();
    else
        contentHeight = top + int(realContentHeight) + edge;
    updateBack();
    updateScrollArea();
    // Puts the end of the part to be seen first at the lower edge: with 500 of text down to there
    // and a panel of 300 it scrolls to 200. If that part fits, the text stays at its beginning.
    if (m_heightInSight > 0)
        content->scrollToPosition(std::max(0, m_heightInSight - content->getHeight()));
    contentBottomPadding = padding;
    // Comes last, because it reads the panel's position, realContentHeight and
    // contentBottomPadding set above.
    repositionButtons();
}

void ScreenAlertDialog::showFrame(bool hasTitle, bool hasButtons)
{
    for (const auto& part : Nodes {titleBitmap, headerLine, buttonClose})
        part->setVisible(hasTitle);
    for (const auto& button : buttons)
        button->setVisible(hasButtons);
}

void ScreenAlertDialog::resizeButtons(ButtonsLayout layout)
{
    // Anything but vertical is tried as a row first. If a caption is cropped there, the method
    // calls itself once with the vertical layout, which is kept even if captions are still
    // cropped.
    currentLayout = layout == BUTTONS_VERTICAL ? BUTTONS_VERTICAL : BUTTONS_HORIZONTAL;
    limitButtons();
    const bool isCropped
        = std::any_of(buttons.begin(), buttons.end(), [](const auto& button) { return button->isTextCropped(); });
    if (isCropped && currentLayout == BUTTONS_HORIZONTAL) {
        resizeButtons(BUTTONS_VERTICAL);
        return;
    }
    drawButtons();
}

void ScreenAlertDialog::limitButtons()
{
    // The width left for captions once gaps and side paddings are off. With a width of 600, gaps
    // of 16, paddings of 20 and three buttons it is 600 - 32 - 40 = 528, so each gets 176 in a row
    // or 528 in a column.
    const int row = int(_width - int(buttonsPadding) * (btnsCount - 1) - 2 * padding);
    for (const auto& button : buttons)
        button->setSizeLimits(Config::fingers(3.5), currentLayout == BUTTONS_HORIZONTAL ? row / btnsCount : row);
}

void ScreenAlertDialog::drawButtons()
{
    int widest = 0;
    for (const auto& button : buttons)
        widest = std::max(widest, button->getWidth());
    for (const auto& button : buttons) {
        // The same value for both limits gives all buttons the width of the widest, so
        // repositionButtons() can go by button0 alone.
        button->setSizeLimits(widest, widest);
        button->draw();
    }
}

// Though captions may end in dots: one above the other they would take the room of the field that is typed into.
void ScreenAlertDialog::putButtonsInRow()
{
    currentLayout = BUTTONS_HORIZONTAL;
    limitButtons();
    drawButtons();
    // getMaxContentHeight() subtracts this height, so it has to be current before drawView()
    // measures again.
    updateButtonsAreaHeight();
}

void ScreenAlertDialog::updateButtonsAreaHeight()
{
    if (currentLayout == BUTTONS_NO_LAYOUT)
        buttonsAreaHeight = 0;
    else if (currentLayout == BUTTONS_HORIZONTAL)
        buttonsAreaHeight = button0->height();
    else
        buttonsAreaHeight = button0->height() * btnsCount + padding * (btnsCount - 1);
}

void ScreenAlertDialog::freeText()
{
    // The list is emptied before the pictures are destroyed, so a second call finds nothing to
    // destroy twice.
    for (const auto& picture : std::exchange(m_text, {}))
        UI::destroy(picture);
}

void ScreenAlertDialog::recreateContent(double padding)
{
    content->removeAllObjects();
    freeText();
    const auto data = dataAs<DialogData>();
    if (!data || data->text.isEmpty())
        return;
    // At least 1, because the height of a piece is found by dividing by this width.
    const double width
        = std::max(1.0, _width - 2 * padding - paddingRight - ScrollPanel::getScrollBarWidth() - Config::MARGIN());
    TextLook look {
        .text = data->text,
        .width = width,
        .align = Align::Left,
        .fontSize = double(Config::fingers(0.3)),
        .wordWrap = true,
        .textColor = textColour,
        .isTransparent = true,
        .isHtml = data->htmlText,
    };
    double y = 0;
    // Splits a long text into pictures stacked without a gap. At a width of 400 the pixel limit
    // would allow 41942, so 1500 holds; at 20000 it allows only 838.
    for (const auto& piece :
        TextUtils::createTextFieldImage(look, int(std::min(double(highestPiece), mostPixels / width)), false)) {
        const auto picture = make<Picture>(piece, true);
        picture->setY(y);
        y += piece->height();
        content->addObject(picture);
        m_text.push_back(picture);
    }
    // Lays out the part to be seen first with the same width and font as the whole text, so that
    // its height can serve as a scroll position in it.
    look.text = data->inSight;
    m_heightInSight = look.text.isEmpty() ? 0 : int(std::ceil(TextUtils::layOut(look).height()));
}

void ScreenAlertDialog::addStrip(double y)
{
    const auto strip = make<Sprite>();
    // Nothing to see: the rectangle is there to give the strip its height.
    strip->graphics().fillRect(0, 0, 1, Config::DOUBLE_MARGIN(), AppTheme::WHITE, 0);
    strip->setY(y);
    content->addObject(strip);
}

double ScreenAlertDialog::getMaxContentHeight() const
{
    // What the text may take: with a height of 800, paddings of 20, a header of 60 and buttons of
    // 50 it is 800 - 60 - 60 - 50 = 630.
    return _height - 3 * padding - headerHeight - buttonsAreaHeight;
}

void ScreenAlertDialog::updateContentHeight()
{
    // The same sum as in getMaxContentHeight(), with the height of the content in place of the
    // room left for it.
    contentHeight = int(3 * padding + headerHeight + buttonsAreaHeight + content->itemsHeight());
}

void ScreenAlertDialog::updateScrollArea()
{
    // Called by drawView() and activateScreen(), so a layout made while the dialog is inactive
    // does not switch scrolling on.
    _isActivated ? content->enable() : content->disable();
    content->update();
}

void ScreenAlertDialog::repositionButtons()
{
    const double top = container->y() + content->view()->y() + realContentHeight + contentBottomPadding;
    const double width = button0->width();
    if (currentLayout == BUTTONS_VERTICAL) {
        // Runs from the last button to the first, which puts the main one at the bottom of the
        // column.
        double y = int(top);
        for (auto button = buttons.rbegin(); button != buttons.rend(); ++button) {
            (*button)->setPosition(int(_width * 0.5 - width * 0.5), int(y));
            y += (*button)->height() + buttonsPadding;
        }
        return;
    }
    const auto count = double(buttons.size());
    // Centres the row. Two buttons of 150 with a gap of 16 in a width of 600 start at 300 - 158 =
    // 142, and the next one is at 308. The main button ends up on the right.
    double x = int(_width * 0.5 - (width * count + buttonsPadding * (count - 1)) * 0.5);
    for (auto button = buttons.rbegin(); button != buttons.rend(); ++button) {
        (*button)->setPosition(int(x), int(top));
        x += width + buttonsPadding;
    }
}

// --- Answers ---

void ScreenAlertDialog::fireCallbackFunctionWithValue(int value) { std::exchange(callback, {})(value, {}, {}); }

void ScreenAlertDialog::answer(int value)
{
    reportAndClose(*this, [this, value] {
        // Empty once a report has been made, for instance by onBack().
        if (callback)
            fireCallbackFunctionWithValue(value);
    });
}

void ScreenAlertDialog::onCloseButtonClick() { answer(0); }

void ScreenAlertDialog::onTimer() { answer(0); }

void ScreenAlertDialog::onKey(KeyEvent& event)
{
    if (event.code != KeyEvent::enter || Device::facts().isPhone || !takesEnter())
        return;
    event.preventDefault();
    event.stop();
    // Goes through the virtual method, so a derived dialog handles Enter as it handles a tap on
    // its first button.
    btn0Clicked();
}

void ScreenAlertDialog::onBack()
{
    Delayed::cancel(bind<&ScreenAlertDialog::onTimer>(this));
    // After an answer the callback is already gone, so going back then reports nothing more.
    if (callback)
        fireCallbackFunctionWithValue(0);
}

void ScreenAlertDialog::onPanelTap(PointerEvent& event)
{
    // The container holds more than the text, so only taps that hit something inside the scroll
    // panel count.
    if (content->containerBox() && content->containerBox()->contains(event.target.get()))
        onContentTap();
}

// --- Life ---

void ScreenAlertDialog::activateScreen()
{
    PopupDialogBase::activateScreen();
    if (!_isActivated)
        return;
    updateScrollArea();
    for (const auto& button : buttons)
        button->activate();
    follow(Stage::current()->onKeyDown(), bind<&ScreenAlertDialog::onKey>(this), true);
    // Listened to only with a handler present, so onPanelTap() can call it without asking.
    if (onContentTap)
        PointerManager::addTap(container.get(), bind<&ScreenAlertDialog::onPanelTap>(this));
    const auto data = dataAs<DialogData>();
    // Cancelled first, so that activating again starts the full time anew and leaves no second
    // timer behind.
    Delayed::cancel(bind<&ScreenAlertDialog::onTimer>(this));
    if (data && data->closeTimer > 0)
        Delayed::seconds(data->closeTimer, bind<&ScreenAlertDialog::onTimer>(this));
}

void ScreenAlertDialog::deactivateScreen()
{
    if (_isDisposed)
        return;
    PopupDialogBase::deactivateScreen();
    content->disable();
    for (const auto& button : buttons)
        button->deactivate();
    follow(Stage::current()->onKeyDown(), bind<&ScreenAlertDialog::onKey>(this), false);
    Delayed::cancel(bind<&ScreenAlertDialog::onTimer>(this));
    PointerManager::removeTap(container.get(), bind<&ScreenAlertDialog::onPanelTap>(this));
}

void ScreenAlertDialog::dispose()
{
    if (_isDisposed)
        return;
    PopupDialogBase::dispose();
    for (const auto& button : buttons)
        button->dispose();
    freeText();
    content->dispose();
    // Dropped without a report, which also releases whatever the callback holds on to.
    callback = {};
}
