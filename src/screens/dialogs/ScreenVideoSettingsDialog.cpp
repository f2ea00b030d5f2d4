/*
 * Offers the camera qualities of a call as a column or two of buttons below a title row with a
 * cross. The table of choices drives it: createView() makes a button for each entry, and
 * layOutButtons() later pairs buttons and entries by index, so both must keep the same order. The
 * current quality is asked of CallManager whenever buttons are drawn or activated; it gets a grey
 * face and can't be tapped. A tap on another one hands its quality to CallManager and closes the
 * dialog.
 */
#include "screens/dialogs/ScreenVideoSettingsDialog.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/callManager/CallManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr Rgb pale = AppTheme::GREY_MEDIUM;
constexpr double lineHeight = 2;

struct QualityChoice {
    const char* quality;
    LangText label;
};
// The order here is the order on the screen.
const QualityChoice choices[] = {
    {CallManager::QUALITY_HIGH, Lang::btnHigh},
    {CallManager::QUALITY_MEDIUM, Lang::btnMedium},
    {CallManager::QUALITY_LOW, Lang::btnLow},
    {CallManager::QUALITY_FPS, Lang::btnSlideshow},
};

int finger() { return Config::FINGER_SIZE(); }
int margin() { return Config::DOUBLE_MARGIN(); }
int crossSide() { return Config::fingers(0.4); }

// Renders the whole button, caption included, for one width; a new width or a changed current
// quality needs a new bitmap.
std::shared_ptr<ImageBitmapData> faceOf(const QualityChoice& choice, int width)
{
    const bool isCurrent = CallManager::currentCameraQuality() == QLatin1String(choice.quality);
    return UI::renderButtonWithIcon({.text = choice.label,
        .width = double(width),
        .height = double(finger()),
        .textColor = AppTheme::WHITE,
        .fillColor = isCurrent ? pale : AppTheme::RED_MEDIUM,
        .sideColor = isCurrent ? AppTheme::GREY_DARK : AppTheme::RED_DARK,
        .borderRadius = double(AppTheme::BUTTON_CORNER_RADIUS()),
        .fontSize = 0.28 * finger()});
}
}

void ScreenVideoSettingsDialog::createView()
{
    BaseScreen::createView();
    m_title = make<Picture>();
    m_close = make<IconButton>(IconId::CloseButtonIcon, crossSide(), pale);
    m_close->tapCallback = bind<&ScreenVideoSettingsDialog::close>(this);
    _view->addChild(m_title);
    _view->addChild(m_close);
    for (const QualityChoice& choice : choices) {
        const auto button = make<BitmapButton>();
        button->setStandartButtonParams();
        // The parameter is what choose() receives on a tap, and what activateScreen() compares
        // with the current quality.
        button->callbackParam = choice.quality;
        button->tapCallback = bind<&ScreenVideoSettingsDialog::choose>(this);
        _view->addChild(button);
        m_buttons.push_back(button);
    }
}

void ScreenVideoSettingsDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.title = "Video settings dialog";
}

void ScreenVideoSettingsDialog::drawView()
{
    const int top = Config::APPLE_TOP_OFFSET() + margin();
    const int width = _width - 2 * margin();
    UI::replaceBitmap(*m_title,
        UI::renderText({.text = Lang::videoQuality,
            .width = double(width),
            .multiline = false,
            .align = Align::Left,
            .fontSize = 0.32 * finger(),
            .textColor = pale,
            .isTransparent = true}));
    m_title->setPosition(margin(), top + (finger() - m_title->height()) / 2);
    // Centres the cross in a row one finger high: with a finger of 50 and a cross of 20, 15 are
    // left above and below.
    const int beside = (finger() - crossSide()) / 2;
    m_close->setPosition(_width - margin() - m_close->width(), top + beside);
    m_close->setOverflow(beside, int(0.6 * beside), finger(), beside);
    // The line is drawn on the view itself, so the one from an earlier size has to go first.
    _view->graphics().clear();
    _view->graphics().fillRect(margin(), top + finger(), width, lineHeight, AppTheme::GREY_DARK);
    layOutButtons(top + finger() + lineHeight + 2 * margin());
}

// In two columns where one would be too high, as on a phone that lies on its side.
void ScreenVideoSettingsDialog::layOutButtons(int top)
{
    const int pitch = finger() + Config::MARGIN();
    // With top at 100, a pitch of 50 and four buttons, one column needs 300; a screen 290 high
    // gets two.
    const int columns = top + pitch * int(m_buttons.size()) > _height ? 2 : 1;
    // Each column brings one margin along and one more stands at the edge. For a screen of 320 and
    // a margin of 10, one column is 300 wide; two are 145 each, at 10 and 165, and end at 310.
    const int width = (_width - margin()) / columns - margin();
    for (int i = 0; i < int(m_buttons.size()); ++i) {
        BitmapButton& button = *m_buttons[std::size_t(i)];
        button.setBitmapData(faceOf(choices[i], width), true);
        // Fills row by row: in two columns, index 3 goes to the second column of the second row.
        button.setPosition(margin() + i % columns * (width + margin()), top + i / columns * pitch);
    }
}

void ScreenVideoSettingsDialog::activateScreen()
{
    BaseScreen::activateScreen();
    m_close->activate();
    // The current quality is left out, since choosing it again would change nothing.
    for (const auto& button : m_buttons)
        if (button->callbackParam != CallManager::currentCameraQuality())
            button->activate();
}

void ScreenVideoSettingsDialog::deactivateScreen()
{
    BaseScreen::deactivateScreen();
    m_close->deactivate();
    for (const auto& button : m_buttons)
        button->deactivate();
}

void ScreenVideoSettingsDialog::choose(const QString& quality)
{
    CallManager::changeQuality(quality);
    close();
}

void ScreenVideoSettingsDialog::close() { DialogManager::closeDialog(); }

void ScreenVideoSettingsDialog::dispose()
{
    if (_isDisposed)
        return;
    BaseScreen::dispose();
    m_close->dispose();
    for (const auto& button : m_buttons)
        button->dispose();
    // Takes the rendered title off its picture.
    UI::replaceBitmap(*m_title, nullptr);
}
