/*
 * Builds the panel, its close button and its optional title, and keeps the measures by which
 * subclasses place their content. drawView() lays out the header and leaves in `positionDrawing`
 * where the content may begin, with a first value for `contentHeight`. Once the subclass has put
 * in the final height, updateBack() paints the white background and centres the panel vertically;
 * the horizontal place is set by drawView() already.
 */
#include "screens/dialogs/PopupDialogBase.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/lightbox/UI.h"
#include "gui/tabs/MainColors.h"
#include "platform/Picture.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"

namespace {
constexpr Rgb titleColour = MainColors::DARK_BLUE;
constexpr Rgb lineColour = AppTheme::GREY_MEDIUM;

}

void PopupDialogBase::createView()
{
    BaseScreen::createView();
    padding = Config::MARGIN() * 2.5;
    container = make<Sprite>();
    titleBitmap = make<Picture>(nullptr, true);
    headerLine = make<Sprite>();
    container->addChild(titleBitmap);
    initCloseButton();
    container->addChild(headerLine);
    _view->addChild(container);
}

void PopupDialogBase::initCloseButton()
{
    const int side = Config::fingers(0.4);
    // Half of what the icon lacks to a full finger size.
    const int offset = int((Config::FINGER_SIZE() - side) * 0.5);
    buttonClose = make<IconButton>(getCloseButtonIcon(), side);
    buttonClose->setOverflow(offset, int(offset * 0.6), Config::FINGER_SIZE(), offset);
    buttonClose->tapCallback = bind<&PopupDialogBase::onCloseButtonClick>(this);
    container->addChild(buttonClose);
}

// Until setWidthAndHeight() gives another area, the panel is centred in the screen's own size.
// `contentWidth` is not set here.
void PopupDialogBase::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    screenWidth = _width;
    screenHeight = _height;
}

void PopupDialogBase::setWidthAndHeight(int width, int height)
{
    // The sizes are stored before the base call, so whatever it does already finds the new ones.
    screenWidth = width;
    screenHeight = height;
    contentWidth = width;
    BaseScreen::setWidthAndHeight(width, height);
}

QString PopupDialogBase::title() const
{
    const auto data = dataAs<DialogData>();
    return data ? data->title : QString();
}

double PopupDialogBase::titleHeight() const { return titleBitmap->height(); }

// The title's height counts only if there is a title; otherwise the close button sets how much the
// header takes. Needs the title to be drawn already, as its height is that of the bitmap.
double PopupDialogBase::getMaxContentHeight() const
{
    if (!title().isEmpty())
        return screenHeight - 4 * padding - titleHeight();
    return screenHeight - Config::MARGIN() * 2.4 - buttonClose->height() - 2 * padding;
}

void PopupDialogBase::drawView()
{
    headerHeight = 0.85 * Config::FINGER_SIZE();
    // The same margin is used above the button and to its right, which centres it in a header of
    // the standard height.
    const double margin = headerHeight * 0.5 - buttonClose->height() * 0.5;
    buttonClose->setPosition(int(contentWidth - buttonClose->width() - margin), int(margin));

    // The old title and line go first, as the view may be drawn again with other data.
    UI::replaceBitmap(*titleBitmap, nullptr);
    headerLine->graphics().clear();
    if (const QString text = title(); !text.isEmpty()) {
        // A title that isn't empty can only come from the data, so the pointer is not null here.
        const auto data = dataAs<DialogData>();
        drawTitle(text, data->showFullTitle);
        // Read after drawTitle(), which makes the header higher when the title wraps. The line
        // takes one unit, and the content starts below it.
        positionDrawing = int(headerHeight);
        headerLine->graphics().fillRect(padding, positionDrawing, contentWidth - 2 * padding, 1, lineColour);
        ++positionDrawing;
        contentHeight = int(3 * padding + titleHeight());
    } else {
        // Without a title the header ends at the lower edge of the close button.
        headerHeight = buttonClose->y() + buttonClose->height();
        positionDrawing = headerHeight;
        contentHeight = int(Config::MARGIN() * 2.4 + buttonClose->height() + padding);
    }
    container->setX(int(screenWidth * 0.5 - contentWidth * 0.5));
}

void PopupDialogBase::drawTitle(const QString& title, bool wraps)
{
    titleBitmap->setBitmap(TextUtils::createTextFieldData({
        .text = title,
        .width = contentWidth - 2 * padding - Config::MARGIN() - buttonClose->width(),
        .multiline = wraps,
        .align = Align::Left,
        .fontSize = double(Config::fingers(0.24)),
        .wordWrap = wraps,
        .textColor = titleColour,
        .isTransparent = true,
        .truncate = !wraps,
    }));
    titleBitmap->setX(padding);
    if (wraps) {
        // The header grows with the text and leaves equal room above and below. With a finger size
        // of 100 and a title 60 high it is 116 high: the title runs from 28 to 88, and 28 remain.
        headerHeight = 0.56 * Config::FINGER_SIZE() + titleHeight();
        titleBitmap->setY(Config::fingers(0.28));
    } else {
        titleBitmap->setY(int(headerHeight * 0.5 - titleHeight() * 0.5) + 1);
    }
}

void PopupDialogBase::updateBack()
{
    // A panel higher than the area is cut to it. In an area 700 high, a content height of 400 puts
    // the panel at 150, and 900 gives a panel of 700 at 0.
    const int height = std::min(contentHeight, screenHeight);
    Graphics& graphics = container->graphics();
    graphics.clear();
    graphics.fillRect(0, 0, contentWidth, height, AppTheme::WHITE);
    container->setY(int(screenHeight * 0.5 - height * 0.5));
}

void PopupDialogBase::activateScreen()
{
    BaseScreen::activateScreen();
    if (_isActivated)
        buttonClose->activate();
}

void PopupDialogBase::deactivateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::deactivateScreen();
    buttonClose->deactivate();
}

void PopupDialogBase::onCloseButtonClick() { DialogManager::closeDialog(); }

void PopupDialogBase::dispose()
{
    if (_isDisposed)
        return;
    BaseScreen::dispose();
    buttonClose->dispose();
    UI::destroy(titleBitmap);
    container->graphics().clear();
    container->removeFromParent();
}
