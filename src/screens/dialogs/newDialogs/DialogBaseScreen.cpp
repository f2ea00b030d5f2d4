/*
 * Stacks a top bar and a scroll panel in a container on a white rounded background, and centres it
 * vertically. createView() builds the parts, initScreen() gives the bar its title and close
 * handler, and drawView() sizes everything from the top down. Derived dialogs change the layout
 * through the virtual heights, which are read in the middle of drawing.
 */
#include "screens/dialogs/newDialogs/DialogBaseScreen.h"

#include "Config.h"
#include "gui/components/ScrollPanel.h"
#include "screens/dialogs/newDialogs/TopBarDialog.h"
#include "screens/dialogs/reportAndClose.h"
#include "sys/theme/AppTheme.h"

namespace {
double corner() { return Config::fingers(0.3); }

int barRoom() { return Config::DIALOG_MARGIN() / 2; } // beside the content, for the scroll bar
}

void DialogBaseScreen::createView()
{
    BaseScreen::createView();
    container = make<Sprite>();
    topBar = make<TopBarDialog>();
    topBar->setX(Config::DIALOG_MARGIN());
    scrollPanel = make<ScrollPanel>();
    scrollPanel->setBackground(false);
    scrollPanel->view()->setX(Config::DIALOG_MARGIN());
    container->addChild(topBar);
    container->addChild(scrollPanel->view());
    _view->addChild(container);
}

void DialogBaseScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    const auto own = dataAs<DialogData>();
    topBar->init(own ? own->title : QString(), bind<&DialogBaseScreen::onCloseTap>(this));
}

// Leaves a DIALOG_MARGIN on both sides, the left one being the x given to the bar and the panel in
// createView().
int DialogBaseScreen::componentsWidth() const { return _width - 2 * Config::DIALOG_MARGIN(); }

void DialogBaseScreen::drawView()
{
    if (_isDisposed)
        return;
    topBar->draw(componentsWidth());
    // The bar has to be drawn before its height counts, and the panel needs its y before
    // getMaxContentHeight(), which subtracts it.
    scrollPanel->view()->setY(topBar->trueHeight() + Config::DOUBLE_MARGIN() + headHeight());
    // The panel is as high as its items but no higher than the limit, beyond which they scroll.
    // Its extra width reaches into the right margin, so the bar takes nothing from the content.
    scrollPanel->setWidthAndHeight(
        componentsWidth() + barRoom(), std::min(getMaxContentHeight(), scrollPanel->itemsHeight() + 1));

    // Reads the panel's y and height, so it follows both; setContainerVerticalPosition() then
    // needs the result.
    m_backgroundHeight = calculateBGHeight();
    Graphics& graphics = container->graphics();
    graphics.clear();
    graphics.beginFill(AppTheme::WHITE);
    graphics.drawRoundRect(0, 0, _width, m_backgroundHeight, 2 * corner());
    graphics.endFill();
    setContainerVerticalPosition();
}

// A background of 400 on a height of 600 starts at 100.
void DialogBaseScreen::setContainerVerticalPosition() { container->setY(int((_height - m_backgroundHeight) * 0.5)); }

int DialogBaseScreen::calculateBGHeight() const
{
    return int(scrollPanel->view()->y()) + scrollPanel->getHeight() + Config::MARGIN();
}

// The counterpart of calculateBGHeight(): with a height of 600, the panel at 80 and a margin of
// 10, the limit is 510, and the background then comes to 80 + 510 + 10, just the full height.
int DialogBaseScreen::getMaxContentHeight() const { return int(_height - scrollPanel->view()->y() - Config::MARGIN()); }

void DialogBaseScreen::activateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::activateScreen();
    topBar->activate();
    scrollPanel->enable();
}

void DialogBaseScreen::deactivateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::deactivateScreen();
    topBar->deactivate();
    scrollPanel->disable();
}

// Closing answers 0 with empty values, provided the data is a DialogData; otherwise nothing is
// reported.
void DialogBaseScreen::onCloseTap()
{
    reportAndClose(*this, [this] {
        if (const auto data = dataAs<DialogData>())
            data->callback(0, {}, {});
    });
}

void DialogBaseScreen::dispose()
{
    if (_isDisposed)
        return;
    BaseScreen::dispose();
    topBar->dispose();
    scrollPanel->dispose();
    container->removeFromParent();
}
