/*
 * Shows the rules of the question service in a scroll panel, under a link to the user's statistics
 * and, for a user without an account, a second link to open one. initScreen() sets the text and
 * has PayManager check the user's status; onAccountKnown() adds the second link if needed and lays
 * the dialog out again. headHeight() reserves the room above the panel that drawView() then fills
 * with the links.
 */
#include "screens/dialogs/questions/ScreenQuestionRulesPopup.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/button/LinkButton.h"
#include "gui/components/ScrollPanel.h"
#include "gui/lightbox/UIFactory.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "platform/TextField.h"
#include "screens/dialogs/newDialogs/TopBarDialog.h"
#include "screens/dialogs/reportAndClose.h"
#include "sys/dialogManager/DialogData.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayManager.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/theme/AppTheme.h"
#include "sys/toastMessage/ToastMessage.h"
#include "type/Screens.h"

namespace {
constexpr int noAccount = 0;

int linkMargin() { return Config::MARGIN(); }
}

void ScreenQuestionRulesPopup::createView()
{
    ConfirmDialogBase::createView();
    // The button in the cancel place bears the caption of the terms, which is why onCancelTap()
    // opens their page.
    setCaptions(Lang::TEXT_TERMS_CONDITIONS, Lang::textOk);
    m_statistics = make<LinkButton>(linkMargin());
    m_statistics->tapCallback = bind<&ScreenQuestionRulesPopup::showStatistics>(this);
    container->addChild(m_statistics);
    m_rules = UIFactory::createParagraph(0.3, AppTheme::GREY_DARK, Align::Left);
}

void ScreenQuestionRulesPopup::initScreen(const std::shared_ptr<ScreenData>& data)
{
    ConfirmDialogBase::initScreen(data);
    const auto own = dataAs<DialogData>();
    // A caller's text goes first, with an empty line after it: "Hello" gives "Hello", a blank
    // line, then the rules. Without a text the rules stand alone.
    const QString first = own && !own->text.isEmpty() ? own->text + "\n\n" : QString();
    m_rules->setText(first + Lang::questionRulesDialogText);
    scrollPanel->addObject(m_rules);
    // The handler has to be in place before the check, which may answer at once.
    PayManager::S_ACCOUNT_EXISTS.add(bind<&ScreenQuestionRulesPopup::onAccountKnown>(this));
    PayManager::checkUserStatus();
}

// Perhaps within initScreen().
void ScreenQuestionRulesPopup::onAccountKnown(bool error, int state)
{
    // One answer is enough, and letting go here keeps a later one from making a second account
    // link.
    PayManager::S_ACCOUNT_EXISTS.remove(bind<&ScreenQuestionRulesPopup::onAccountKnown>(this));
    if (error)
        return ToastMessage::display(Lang::textConnectionError);
    if (state != noAccount)
        return;
    m_account = make<LinkButton>(linkMargin());
    m_account->tapCallback = &PayAPIManager::openSwissQEN;
    container->addChild(m_account);
    // If the dialog is already active, activateScreen() has passed without this link. If not, it
    // will activate the link itself.
    if (_isActivated)
        m_account->activate();
    // The second link doubles headHeight(), so everything is laid out again.
    drawView();
}

// --- Layout ---

int ScreenQuestionRulesPopup::headHeight() const
{
    // Both lines count with the height of the statistics link, plus a margin above and below. With
    // a link of 40 and a margin of 10, one line takes 60 and two take 120.
    const int lines = m_account ? 2 : 1;
    return lines * (int(m_statistics->height()) + 2 * Config::MARGIN());
}

void ScreenQuestionRulesPopup::drawView()
{
    if (_isDisposed)
        return;
    const int width = _width - 2 * Config::DIALOG_MARGIN();
    // The links are drawn before the base lays itself out, because headHeight() reads the height
    // of m_statistics.
    m_statistics->draw(Lang::sectionRavloMy, width);
    if (m_account)
        m_account->draw(Lang::openAccountAndGetRewards, width);
    // The width decides how the text wraps, so it is set before the panel updates its objects.
    m_rules->setWidth(width);
    scrollPanel->updateObjects();
    ConfirmDialogBase::drawView();
    // The panel's place is read after the base has drawn. With the panel at 200 and a head of 120,
    // the statistics link goes to 80 and the account link to 80 + 60 = 140.
    const int y = int(scrollPanel->view()->y()) - headHeight();
    m_statistics->setPosition(Config::DIALOG_MARGIN(), y);
    if (m_account)
        m_account->setPosition(Config::DIALOG_MARGIN(), y + headHeight() / 2);
}

// --- Where it leads ---

void ScreenQuestionRulesPopup::showStatistics()
{
    reportAndClose(*this, [] {
        const auto screen = make<ScreenData>();
        MobileGui::setBackToMainScreen(*screen);
        MobileGui::changeMainScreen(Screens::UserQuestionsStatScreen, screen);
    });
}

void ScreenQuestionRulesPopup::onCancelTap()
{
    reportAndClose(*this, [] { Application::openLink(QuestionsManager::URL_TERMS()); });
}

// --- Life ---

void ScreenQuestionRulesPopup::activateScreen()
{
    ConfirmDialogBase::activateScreen();
    if (_isDisposed)
        return;
    m_statistics->activate();
    if (m_account)
        m_account->activate();
}

void ScreenQuestionRulesPopup::deactivateScreen()
{
    ConfirmDialogBase::deactivateScreen();
    if (_isDisposed)
        return;
    m_statistics->deactivate();
    if (m_account)
        m_account->deactivate();
}

void ScreenQuestionRulesPopup::dispose()
{
    if (_isDisposed)
        return;
    // Still needed when the dialog closes before the answer has come.
    PayManager::S_ACCOUNT_EXISTS.remove(bind<&ScreenQuestionRulesPopup::onAccountKnown>(this));
    ConfirmDialogBase::dispose();
    m_statistics->dispose();
    if (m_account)
        m_account->dispose();
}
