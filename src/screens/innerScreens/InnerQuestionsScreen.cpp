/*
 * Puts the question board on the home screen and lays two clips over it: one that tells that
 * questions are loading, one about a ban. createView builds all three and subscribes to the
 * loading signals of QuestionsManager, which then show and hide the status clip. Activation and
 * deactivation go to the base class first and then on to the board and the ban strip.
 */
#include "screens/innerScreens/InnerQuestionsScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/components/BanStatusClip.h"
#include "gui/components/StatusClip.h"
#include "langs/Lang.h"
#include "screens/RootScreen.h"
#include "screens/base/ScreenManager.h"
#include "screens/questions/QuestionsBoard.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/store/Store.h"
#include "type/Screens.h"

void InnerQuestionsScreen::createView()
{
    BaseScreen::createView();
    // The board is given RootScreen and not this class, since this screen is a tab inside it.
    m_board = make<QuestionsBoard>(QuestionsBoard::Frame {
        .screen = &Screens::RootScreen,
        .infoKey = Store::SHOW_QUESTION_INFO,
        .isInfoDueWhenStored = true,
        .tipsButtonScrollsToTop = true,
    });
    m_statusClip = make<StatusClip>();
    _view->addChild(m_board);
    _view->addChild(m_statusClip);
    m_banStrip = make<BanStatusClip>(bind<&InnerQuestionsScreen::openSettings>(this));
    _view->addChild(m_banStrip);
    hear<QuestionsManager::S_QUESTIONS_START_LOADING>(bind<&InnerQuestionsScreen::onLoadStart>(this));
    hear<QuestionsManager::S_QUESTIONS_END_LOADING>(bind<&InnerQuestionsScreen::onLoadEnd>(this));
}

void InnerQuestionsScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    QuestionsManager::setInOut(true);
}

void InnerQuestionsScreen::drawView()
{
    m_board->setSize(_width, _height);
    m_statusClip->setSize(_width, Config::fingers(0.6));
    m_statusClip->setY(_height);
    m_banStrip->setSize(_width);
    m_banStrip->setY(_height);
}

void InnerQuestionsScreen::drawViewLang()
{
    m_board->updateLabels();
    drawView();
}

void InnerQuestionsScreen::openSettings()
{
    // The cast is empty if another screen, or none, is current; the call then does nothing.
    if (const auto home = std::dynamic_pointer_cast<RootScreen>(MobileGui::centerScreen->currentScreen()))
        home->openTab(RootScreen::SETTINGS_SCREEN_ID);
}

void InnerQuestionsScreen::onLoadStart() { m_statusClip->show(Lang::updatingQuestions); }

void InnerQuestionsScreen::onLoadEnd() { m_statusClip->hide(); }

void InnerQuestionsScreen::activateScreen()
{
    // A repeated call ends here, so the board isn't activated twice and startFirstQuestion runs
    // once per activation.
    if (_isDisposed || _isActivated)
        return;
    BaseScreen::activateScreen();
    m_board->activate();
    m_banStrip->activate();
    QuestionsManager::startFirstQuestion();
}

void InnerQuestionsScreen::deactivateScreen()
{
    if (_isDisposed || !_isActivated)
        return;
    BaseScreen::deactivateScreen();
    m_board->deactivate();
    m_banStrip->deactivate();
}

void InnerQuestionsScreen::clearView()
{
    // The parts go first, while _view, which holds them, still stands.
    m_board->dispose();
    m_statusClip->destroy();
    m_banStrip->dispose();
    BaseScreen::clearView();
}

void InnerQuestionsScreen::dispose()
{
    // Must come before the rest: closeDialog takes whatever dialog is open, and a second call
    // could shut one that another screen has opened since.
    if (_isDisposed)
        return;
    BaseScreen::dispose();
    if (MobileGui::dialogShowed)
        DialogManager::closeDialog();
}

QString InnerQuestionsScreen::getAdditionalDebugInfo() const { return "InnerQuestionsScreen > " + m_board->filter(); }
