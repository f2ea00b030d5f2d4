/*
 * Asks for a new PIN in a box with a picture above a scrolling panel, and reports 1 and the PIN,
 * or 0 on the way back. drawView() lays out the panel first and then sees whether enough height is
 * left for the picture. A change in the field runs check(), which updates the OK button and the
 * strength bar, while onOk() tests the PIN again for itself. onOk() and onBack() share m_callback,
 * and the first of them to run empties it.
 */
#include "screens/dialogs/ScreenSetPinDialog.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/button/RoundedButton.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/setActive.h"
#include "gui/input/Input.h"
#include "gui/lightbox/UI.h"
#include "gui/progress/StrenghtIndicator.h"
#include "gui/tools/shake.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"

namespace {
constexpr int shortestPin = 6;
// Only the ratio of the two counts; drawPicture() scales it to the width of the screen.
constexpr QSize pictureDesign {386, 330};
constexpr double pictureShare = 0.57; // of the width: so much of the picture stays free above the panel
constexpr double leastHeight = 0.87; // of the width
constexpr double outlineAlpha = 0.5;
constexpr Rgb okShadow = 0x62943F;

int finger() { return Config::FINGER_SIZE(); }
int gap() { return int(2.9 * Config::MARGIN()); }
int frame() { return Config::fingers(0.3); } // of the outline around the field
int closeMargin() { return int(2.4 * Config::MARGIN()); }

std::shared_ptr<Pixels> render(const QString& text, double width, double size)
{
    return TextUtils::createTextFieldData({
        .text = text,
        .width = width,
        .fontSize = size,
        .wordWrap = true,
        .textColor = AppTheme::GREY_DARK,
        .isTransparent = true,
    });
}
}

// --- Building ---

void ScreenSetPinDialog::createView()
{
    BaseScreen::createView();
    m_box = make<Sprite>();
    m_picture = make<Picture>();
    m_panel = make<ScrollPanel>();
    m_panel->setBackground(false);
    m_close = make<IconButton>(IconId::CloseButtonIcon, Config::fingers(0.4));
    m_close->setOverflow(closeMargin(), closeMargin(), closeMargin(), closeMargin());
    m_close->tapCallback = &DialogManager::closeDialog;
    // Later children lie above earlier ones: the panel overlaps the lower part of the picture, and
    // the close button stays on top of both.
    const std::shared_ptr<Node> bottomToTop[] {m_picture, m_panel->view(), m_close};
    for (const auto& part : bottomToTop)
        m_box->addChild(part);
    _view->addChild(m_box);

    m_title = make<Picture>();
    m_outline = make<Sprite>();
    m_input = make<Input>();
    m_strength = make<StrenghtIndicator>();
    m_hint = make<Picture>();
    m_ok = make<RoundedButton>(RoundedLook {
        .label = Lang::textOk,
        .topColor = AppTheme::GREEN_MEDIUM,
        .bottomColor = okShadow,
        .icon = IconId::SecurityIcon,
    });
    m_ok->tapCallback = bind<&ScreenSetPinDialog::onOk>(this);
    m_panel->addObject(m_title);
    m_panel->addObject(m_outline);
    m_panel->addObject(m_input);
    m_panel->addObject(m_strength);
    m_panel->addObject(m_hint);
    m_panel->addObject(m_ok);
}

void ScreenSetPinDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    if (const auto own = dataAs<DialogData>())
        m_callback = own->callback;
    m_input->setParams();
    m_input->setLabelText(Lang::enterPIN, AppTheme::GREY_MEDIUM);
}

// --- Layout ---

void ScreenSetPinDialog::drawPicture()
{
    // The picture depends on the width alone, so a change of height, as by a keyboard, does not
    // draw it again.
    if (m_picture->bitmap() && int(m_picture->width()) == _width)
        return;
    // The division drops the fraction, and the 1 makes up for it: a width of 400 gives 341 + 1 =
    // 342.
    UI::replaceBitmap(*m_picture,
        drawIcon(IconId::SecurityImage, _width, _width * pictureDesign.height() / pictureDesign.width() + 1));
}

int ScreenSetPinDialog::layOutContent()
{
    // With a finger of 100 the field is 400 wide in a window of 640, but 300 in one of 500, where
    // a finger stays free on either side.
    const int inputWidth = std::min(4 * finger(), _width - 2 * finger());
    const int barWidth = std::min(3 * finger(), _width - 2 * finger());
    UI::replaceBitmap(*m_title, render(Lang::setPin, _width - 2 * Config::DOUBLE_MARGIN(), 0.65 * finger()));
    UI::replaceBitmap(*m_hint, render(Lang::enterPinText, inputWidth, 0.25 * finger()));
    m_input->setWidth(inputWidth);
    m_strength->setWidth(barWidth);
    m_ok->setSizeLimits(int(3.5 * finger()), _width - 2 * gap());
    // Has to precede getWidth() and getHeight() below, which place the button by its drawn size.
    m_ok->draw();

    int y = finger();
    // Centres a part at the running y and moves y to its lower edge. The gaps between the parts
    // are added separately.
    const auto place = [&](Node& part, double width, double height) {
        part.setPosition(int((_width - width) / 2), y);
        y += int(height);
    };
    place(*m_title, m_title->width(), m_title->height());
    // The outline reaches a frame beyond the field on each side, so y skips the frame as well as
    // the gap, here and again after the field. With the field at 200 and a frame of 30 the outline
    // starts at 170.
    y += frame() + gap();
    m_outline->setPosition((_width - inputWidth) / 2 - frame(), y - frame());
    m_outline->graphics().clear();
    m_outline->graphics().beginFill(AppTheme::GREY_SEMI_LIGHT, outlineAlpha);
    m_outline->graphics().drawRoundRect(0, 0, inputWidth + 2 * frame(), m_input->height() + 2 * frame(), 2 * frame());
    m_outline->graphics().endFill();
    place(*m_input->view(), inputWidth, m_input->height());
    y += frame() + gap();
    place(*m_strength, barWidth, m_strength->height());
    y += int(0.75 * gap());
    place(*m_hint, m_hint->width(), m_hint->height());
    y += gap();
    place(*m_ok, m_ok->getWidth(), m_ok->getHeight());
    // Where not all fits, the space at the end gives way first.
    const int below = std::clamp(_height - y, Config::MARGIN(), finger() + gap());
    // With a margin of 10, a finger of 100 and a gap of 29, the space is between 10 and 129.
    // Content that runs past the window still gets 10, so the height returned can exceed _height;
    // drawView() cuts it down and the panel scrolls.
    m_panel->setRoomBelow(below);
    return y + below;
}

void ScreenSetPinDialog::drawView()
{
    if (_isDisposed)
        return;
    drawPicture();
    const int panelHeight = std::min(layOutContent(), _height);
    // With a width of 400 and a panel of 450 the box asks for 450 + 228 = 678. A screen of 800
    // grants that, and the picture shows. On one of 500 only 50 are left above the panel, less
    // than the 114 required, so the picture is hidden and the box shrinks to 450.
    const double withPicture = std::max(panelHeight + pictureShare * _width, leastHeight * _width);
    const int highest = int(std::min(withPicture, double(_height)));
    // In a wide window and above the phone's keyboard there is no room for both.
    m_picture->setVisible(highest - panelHeight > pictureShare * _width / 2);
    const int height = m_picture->visible() ? highest : panelHeight;
    // The panel stands at the lower end of the box; without the picture this is 0.
    m_panel->view()->setY(height - panelHeight);
    m_panel->setWidthAndHeight(_width, panelHeight);
    // Where not all can be seen, the field and what comes after it can.
    if (!m_panel->fitInScrollArea())
        m_panel->scrollToPosition(int(m_input->view()->y()) - gap());
    m_close->setPosition(_width - closeMargin() - m_close->width(), closeMargin());
    m_box->graphics().clear();
    m_box->graphics().fillRect(0, 0, _width, height, AppTheme::WHITE);
    // The picture keeps its ratio whatever the height of the box, so what reaches beyond the box
    // is cut off.
    m_box->setClip(QRectF(0, 0, _width, height));
    m_box->setY((_height - height) / 2);
    check();
}

// --- The PIN ---

QString ScreenSetPinDialog::pin() const
{
    const QString typed = m_input->value().trimmed();
    // The field may give back its default value as its text; that counts as no PIN.
    return typed == m_input->getDefValue() ? QString() : typed;
}

void ScreenSetPinDialog::check()
{
    const bool isValid = pin().size() >= shortestPin;
    m_ok->setAlpha(isValid ? 1 : 0.5);
    // drawView() runs check() too, and the screen may be inactive then: _isActivated keeps the
    // button from being switched on.
    setActive(isValid && _isActivated, m_ok);
    m_strength->setStrenghtLevel(TextUtils::getPassStrenghtLevel(pin()));
}

void ScreenSetPinDialog::onOk()
{
    // Read before the callback runs, because that may dispose of the screen and its field.
    const QString typed = pin();
    if (typed.size() < shortestPin)
        return shake(_view);
    std::exchange(m_callback, {})(1, typed);
    // The callback may have closed this dialog already. closeDialog() is not told which dialog is
    // meant, so it is called only while this one is still there.
    if (!_isDisposed)
        DialogManager::closeDialog();
}

// After an answer from onOk() the callback is empty, so the listener does not get a 0 on top of
// the PIN.
void ScreenSetPinDialog::onBack() { std::exchange(m_callback, {})(0); }

// --- Life ---

void ScreenSetPinDialog::activateScreen()
{
    BaseScreen::activateScreen();
    if (!_isActivated)
        return;
    // Removed in deactivateScreen() by an equal bind; the two have to name the same method.
    m_input->S_CHANGED.add(bind<&ScreenSetPinDialog::check>(this));
    m_panel->enable();
    m_input->activate();
    m_close->activate();
    // So that a tap without a PIN is answered, too: by a shake.
    m_ok->activate();
}

void ScreenSetPinDialog::deactivateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::deactivateScreen();
    m_input->S_CHANGED.remove(bind<&ScreenSetPinDialog::check>(this));
    m_input->deactivate();
    m_close->deactivate();
    m_ok->deactivate();
    m_panel->disable();
}

void ScreenSetPinDialog::dispose()
{
    if (_isDisposed)
        return;
    BaseScreen::dispose();
    // Releases the listener and what it has captured, even if no answer was given.
    m_callback = {};
    m_input->dispose();
    m_strength->dispose();
    m_ok->dispose();
    m_close->dispose();
    m_panel->dispose();
    // These three hold bitmaps that were rendered here for the current size.
    for (const auto& picture : {m_picture, m_title, m_hint})
        UI::destroy(picture);
}
