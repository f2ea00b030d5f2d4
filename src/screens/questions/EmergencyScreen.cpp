/*
 * Puts a board of questions below a top bar with a logo and three buttons: support chat, rules and
 * a new question. The views are made in createView(), get their data in initScreen() and their
 * places in drawView(). Activation is handed on to board and bar, and clearView() disposes of
 * both. The way back depends on the screen data.
 */
#include "screens/questions/EmergencyScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/topBar/TopBarScreen.h"
#include "platform/Picture.h"
#include "screens/questions/QuestionTaps.h"
#include "screens/questions/QuestionsBoard.h"
#include "sys/assets/makeIcon.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/store/Store.h"
#include "sys/theme/AppTheme.h"
#include "type/Screens.h"

// The board is given the same key as its infoKey, so removing the entry is enough.
void EmergencyScreen::resetClosed() { Store::remove(Store::SHOW_INFO_BOX); }

void EmergencyScreen::createView()
{
    BaseScreen::createView();
    m_board = make<QuestionsBoard>(
        QuestionsBoard::Frame {.screen = &Screens::EmergencyScreen, .infoKey = Store::SHOW_INFO_BOX});
    m_topBar = make<TopBarScreen>();
    m_logo = make<Picture>(makeIcon(IconId::IconRavlo, Config::fingers(1.5), Config::fingers(0.4)));
    _view->addChild(m_board);
    _view->addChild(m_topBar);
    _view->addChild(m_logo);
}

void EmergencyScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    m_topBar->setData("", true,
        {{.id = "support",
             .img = IconId::IconHelpClip3,
             .imgColor = AppTheme::WHITE,
             .callback = bind<&EmergencyScreen::openSupport>(this)},
            {.id = "rules",
                .img = IconId::IconInfoClip,
                .imgColor = AppTheme::WHITE,
                .callback = &QuestionsManager::showRules},
            {.id = "ask", .img = IconId::AddItemButton, .imgColor = AppTheme::WHITE, .callback = &QuestionTaps::ask}});
    QuestionsManager::setInOut(true);
}

void EmergencyScreen::drawView()
{
    const int top = TopBarScreen::trueHeight();
    m_topBar->drawView(_width);
    // Centred in the height of the bar, below the offset at the top: with an offset of 20, a bar
    // of 60 and a logo of 24 it lies at 38.
    m_logo->setPosition(
        Config::FINGER_SIZE(), int(Config::APPLE_TOP_OFFSET() + (Config::TOP_BAR_HEIGHT() - m_logo->height()) / 2));
    m_board->setY(top);
    m_board->setSize(_width, _height - top);
}

void EmergencyScreen::drawViewLang()
{
    // The labels come first, as the layout that follows may depend on their new size.
    m_board->updateLabels();
    drawView();
}

void EmergencyScreen::openSupport()
{
    const auto screen = ChatScreenData::ofSupport(Config::EP_RAVLO);
    MobileGui::setBackToMainScreen(*screen);
    MobileGui::showChatScreen(screen);
}

void EmergencyScreen::activateScreen()
{
    // Board and bar are switched on once for each activation, however often this is called.
    if (_isDisposed || _isActivated)
        return;
    BaseScreen::activateScreen();
    m_topBar->activate();
    m_board->activate();
}

void EmergencyScreen::deactivateScreen()
{
    if (_isDisposed || !_isActivated)
        return;
    BaseScreen::deactivateScreen();
    m_topBar->deactivate();
    m_board->deactivate();
}

void EmergencyScreen::clearView()
{
    m_board->dispose();
    m_topBar->dispose();
    BaseScreen::clearView();
}

void EmergencyScreen::dispose()
{
    if (_isDisposed)
        return;
    BaseScreen::dispose();
    // An open dialog lies outside this screen's views and would outlast it.
    if (MobileGui::dialogShowed)
        DialogManager::closeDialog();
}

void EmergencyScreen::onBack()
{
    m_board->startOver();
    // There may be no data, or data without a way back; then it goes to the root screen, and
    // without any data for it.
    const bool hasWay = _data && _data->backScreen;
    MobileGui::changeMainScreen(
        hasWay ? *_data->backScreen : Screens::RootScreen, hasWay ? _data->backScreenData : nullptr, 1);
}
