/*
 * Asks for the current payment password and twice for a new one, checks them and hands both to the
 * callback. createView() builds empty pictures, inputs and buttons; drawView() renders texts and
 * buttons for the present width and draws the white plate behind them. A tap on the change button
 * reports only if isAcceptable() agrees, otherwise the dialog shakes and stays open. Cancelling
 * just closes, and the 0 is reported by onBack(). The callback is taken out of its member when
 * called.
 */
#include "screens/dialogs/ScreenChangePayPassDialog.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/components/ScrollPanel.h"
#include "gui/input/Input.h"
#include "gui/lightbox/UI.h"
#include "gui/tabs/MainColors.h"
#include "gui/tools/shake.h"
#include "langs/Lang.h"
#include "platform/Nodes.h"
#include "platform/Picture.h"
#include "screens/payments/settings/PayPasswordRules.h"
#include "sys/assets/makeIcon.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"

namespace {
constexpr Rgb messageColour = MainColors::DARK_BLUE;

int barHeight() { return Config::FINGER_SIZE(); } // of the title and of a button
int corner() { return Config::DOUBLE_MARGIN(); }
int gap() { return Config::MARGIN(); }
int plateMargin() { return Config::MARGIN() / 2; }

// Renders one rule as white text on a rounded red plate with an icon, ready to be shown as a
// single picture.
std::shared_ptr<ImageBitmapData> rulePlate(const QString& text, double width)
{
    const int iconSide = Config::fingers(0.3);
    const auto icon = make<Picture>(makeIcon(IconId::IconInfoClip, iconSide, iconSide, AppTheme::WHITE));
    icon->setPosition(Config::MARGIN(), plateMargin());
    return UI::renderTextPlane(
        {
            .text = text,
            .width = width,
            .align = Align::Left,
            .fontSize = double(Config::fingers(0.24)),
            .wordWrap = true,
            .textColor = AppTheme::WHITE,
            .backgroundColor = AppTheme::RED_MEDIUM,
        },
        {
            .borderColor = AppTheme::RED_MEDIUM,
            .borderRadius = double(2 * Config::MARGIN()),
            .paddingH = double(Config::MARGIN()),
            .paddingV = double(plateMargin()),
            .icon = icon,
        });
}
}

// --- Building ---

void ScreenChangePayPassDialog::createView()
{
    BaseScreen::createView();
    m_panel = make<Sprite>();
    // Pictures start without a bitmap here and below, because their texts can be rendered only
    // when drawView() knows the width.
    m_title = make<Picture>(nullptr, true);
    m_content = make<ScrollPanel>();
    m_content->setBackground(false);
    m_panel->addChild(m_title);
    m_panel->addChild(m_content->view());
    _view->addChild(m_panel);

    m_message = make<Picture>(nullptr, true);
    m_content->addObject(m_message);
    m_current = addInput();
    // Created between the current and the new password, the same order in which drawContent()
    // stacks them.
    for (auto& rule : m_rules) {
        rule = make<Picture>(nullptr, true);
        m_content->addObject(rule);
    }
    m_new = addInput();
    m_repeated = addInput();
    m_cancel = addButton(bind<&ScreenChangePayPassDialog::onCancel>(this));
    m_change = addButton(bind<&ScreenChangePayPassDialog::onChange>(this));
}

std::shared_ptr<Input> ScreenChangePayPassDialog::addInput()
{
    const auto input = make<Input>();
    input->setRoundBG(true);
    m_content->addObject(input);
    return input;
}

std::shared_ptr<BitmapButton> ScreenChangePayPassDialog::addButton(const Callback<QString>& onTap)
{
    const auto button = make<BitmapButton>();
    button->setStandartButtonParams(BitmapButton::Press::Darkens);
    button->tapCallback = onTap;
    m_panel->addChild(button);
    return button;
}

void ScreenChangePayPassDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    // Data of another type leaves the callback empty.
    if (const auto own = dataAs<DialogData>())
        m_callback = own->callback;
    const QString mode = QString::fromLatin1(Input::MODE_PASSWORD);
    m_current->setParams(Lang::TEXT_ENTER_CURR_PASS, mode);
    m_new->setParams(Lang::TEXT_ENTER_NEW_PASS, mode);
    m_repeated->setParams(Lang::TEXT_REPEAT_NEW_PASS, mode);
}

// --- Layout ---

void ScreenChangePayPassDialog::drawView()
{
    if (_isDisposed)
        return;
    const double width = _width - 2 * Config::DOUBLE_MARGIN();
    // Rendered anew on each layout, because the text has to fit the present width.
    UI::replaceBitmap(*m_title, UI::renderTopBarDialogTitle(Lang::changePassword, width));
    m_title->setPosition(int((_width - m_title->width()) / 2), int((barHeight() - m_title->height()) / 2));

    // Comes before the room is judged, because it sets the sizes that the panel measures.
    const double content = drawContent(width);
    // With a height of 800, bars of 50, gaps of 10 and the buttons in one row, 800 - 50 - 50 - 20
    // = 680 is left for the content.
    const double room = _height - barHeight() - buttonsHeight() - 2 * gap();
    // As in an alert: where there is room for little, the field that is typed into has it.
    const bool hasFrame = room >= m_content->heightInFocus();
    for (const auto& part : Nodes {m_title, m_cancel, m_change})
        part->setVisible(hasFrame);
    const double top = hasFrame ? barHeight() : gap();
    // Content lower than the room makes the dialog smaller; higher content is cut to the room and
    // scrolls.
    const double height = std::min(content, hasFrame ? room : _height - 2 * gap());
    m_content->view()->setPosition(Config::DOUBLE_MARGIN(), top);
    m_content->setWidthAndHeight(int(width), int(height));

    // With the frame the plate ends where the buttons end. At full room the bar, content, two gaps
    // and buttons add up to exactly _height. Without the frame it ends one gap below the fields.
    const double bottom = hasFrame ? drawButtons(top + height + 2 * gap()) : top + height + gap();
    Graphics& graphics = m_panel->graphics();
    // Without this the plate of an earlier, perhaps higher layout would stay visible.
    graphics.clear();
    graphics.beginFill(AppTheme::WHITE);
    graphics.drawRoundRect(0, 0, _width, bottom, 2 * corner());
    graphics.endFill();
    // Centres the panel by its real height: 600 in a screen of 800 starts at 100.
    m_panel->setY(int((_height - bottom) / 2));
}

double ScreenChangePayPassDialog::drawContent(double width)
{
    UI::replaceBitmap(*m_message,
        TextUtils::createTextFieldData({
            .text = Lang::passwordMustBeChanged,
            .width = width,
            .fontSize = double(Config::fingers(0.32)),
            .wordWrap = true,
            .textColor = messageColour,
            .isTransparent = true,
        }));
    m_message->setX(int((width - m_message->width()) / 2));
    // One text for each entry of m_rules; the loop below counts on three of both.
    const QString texts[] {Lang::TEXT_MARKER_1, Lang::TEXT_MARKER_2, Lang::TEXT_MARKER_3};
    for (int i = 0; i < 3; ++i)
        UI::replaceBitmap(*m_rules[i], rulePlate(texts[i], width));

    double y = 0;
    // Keeps y as a fraction and cuts it only when a node is placed, so rounding does not add up
    // down the column. The gap is added after the last node too and is part of the returned
    // height.
    const auto place = [&y](Node& node, double height) {
        node.setY(int(y));
        y += height + gap();
    };
    const auto placeInput = [&](Input& input) {
        // The width is given first, and the height is read only after it.
        input.setWidth(int(width));
        place(*input.view(), input.height());
    };
    place(*m_message, m_message->height());
    placeInput(*m_current);
    for (const auto& rule : m_rules)
        place(*rule, rule->height());
    placeInput(*m_new);
    placeInput(*m_repeated);
    // The objects were added long before they got their sizes and places, so the panel has to be
    // told to take them in again.
    m_content->updateObjects();
    return y;
}

// Each half has to be at least two fingers wide. With a finger of 50, a width of 400 gives halves
// of 200 and one row; a width of 180 gives 90 and two rows.
bool ScreenChangePayPassDialog::buttonsShareARow() const { return _width / 2 >= 2 * Config::FINGER_SIZE(); }

// Has to agree with drawButtons(), since drawView() reserves this height before the buttons are
// drawn.
double ScreenChangePayPassDialog::buttonsHeight() const { return (buttonsShareARow() ? 1 : 2) * barHeight(); }

double ScreenChangePayPassDialog::drawButtons(double y)
{
    const bool sharesRow = buttonsShareARow();
    const double width = sharesRow ? _width / 2 : _width;
    // Renders one button. The flags left and right round its lower corners, to follow the corners
    // of the plate behind it.
    const auto draw = [&](BitmapButton& button, const QString& text, bool isMain, bool left, bool right) {
        button.setBitmapData(UI::renderDialogButton({
                                 .text = text,
                                 .width = width,
                                 .height = double(barHeight()),
                                 .textColor = isMain ? AppTheme::WHITE : messageColour,
                                 .fillColor = isMain ? AppTheme::RED_MEDIUM : AppTheme::WHITE,
                                 .borderColor = isMain ? AppTheme::RED_MEDIUM : AppTheme::GREY_MEDIUM,
                                 .bottomRightRadius = right ? double(corner()) : 0,
                                 .bottomLeftRadius = left ? double(corner()) : 0,
                             }),
            true);
    };
    // In a row this button has the lower left corner and the other one the lower right. Stacked,
    // the other one is at the bottom and gets both, and this one gets none.
    draw(*m_cancel, Lang::CANCEL, false, sharesRow, false);
    draw(*m_change, Lang::CHANGE, true, !sharesRow, true);
    m_cancel->setPosition(0, y);
    m_change->setPosition(sharesRow ? width : 0, sharesRow ? y : y + barHeight());
    return y + buttonsHeight();
}

// --- Answers ---

bool ScreenChangePayPassDialog::isAcceptable() const
{
    const QString current = m_current->value();
    const QString next = m_new->value();
    // All three fields count: the current and the new password must be filled in, the repetition
    // must match exactly, and the new one must differ from the current one and meet the length
    // rule.
    return !UI::isEmpty(current) && !UI::isEmpty(next) && next == m_repeated->value() && next != current
        && PayPasswordRules::isLongEnough(next);
}

void ScreenChangePayPassDialog::onChange()
{
    // A refusal leaves the fields and the callback as they are, so the user can correct the input
    // and try again.
    if (!isAcceptable()) {
        shake(_view);
        return;
    }
    // The member is emptied before the call, so whatever the callback sets off cannot report these
    // passwords a second time.
    std::exchange(m_callback, {})(1, m_current->value(), m_new->value());
    // The callback may have disposed of this dialog already; closing then could hit another one
    // that took its place.
    if (!_isDisposed)
        DialogManager::closeDialog();
}

// Makes no report of its own; that is left to onBack().
void ScreenChangePayPassDialog::onCancel() { DialogManager::closeDialog(); }

void ScreenChangePayPassDialog::onBack() { std::exchange(m_callback, {})(0); }

// --- Life ---

void ScreenChangePayPassDialog::activateScreen()
{
    BaseScreen::activateScreen();
    // The base class decides whether the screen becomes active. If it does not, the inputs and
    // buttons stay off as well.
    if (!_isActivated)
        return;
    for (const auto& input : {m_current, m_new, m_repeated})
        input->activate();
    m_content->enable();
    m_cancel->activate();
    m_change->activate();
}

void ScreenChangePayPassDialog::deactivateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::deactivateScreen();
    for (const auto& input : {m_current, m_new, m_repeated})
        input->deactivate();
    m_content->disable();
    m_cancel->deactivate();
    m_change->deactivate();
}

void ScreenChangePayPassDialog::dispose()
{
    if (_isDisposed)
        return;
    BaseScreen::dispose();
    // Dropped without a call: disposing reports nothing and releases what the callback holds.
    m_callback = {};
    for (const auto& input : {m_current, m_new, m_repeated})
        input->dispose();
    m_content->dispose();
    m_cancel->dispose();
    m_change->dispose();
}
