/*
 * Adds three links to an alert: one between the header and the scrolling content, two in a row
 * below the buttons. updateButtonsAreaHeight() draws the links and so gives them their sizes,
 * which recreateContent() and repositionButtons() then rely on. Each of these steps lets the base
 * class work first and adds its own room or positions to the result.
 */
#include "screens/dialogs/questions/ScreenAlertQuestionActionsDialog.h"

#include "gui/button/LinkButton.h"
#include "gui/button/RoundedButton.h"
#include "gui/components/ScrollPanel.h"
#include "langs/Lang.h"
#include "platform/Application.h"
#include "sys/questionsManager/QuestionsManager.h"

namespace {
constexpr int stopChosen = 3;
constexpr int tipsChosen = 4;

void openRules() { Application::openLink(QuestionsManager::URL_RULES()); }
}

void ScreenAlertQuestionActionsDialog::createView()
{
    ScreenAlertDialog::createView();
    m_rules = addLink(&openRules);
    m_stop = addLink(bind<&ScreenAlertQuestionActionsDialog::onStop>(this));
    m_tips = addLink(bind<&ScreenAlertQuestionActionsDialog::onTips>(this));
}

std::shared_ptr<LinkButton> ScreenAlertQuestionActionsDialog::addLink(const Callback<QString>& onTap)
{
    const auto link = make<LinkButton>(int(padding / 2));
    link->tapCallback = onTap;
    _view->addChild(link);
    return link;
}

// --- Layout ---

void ScreenAlertQuestionActionsDialog::updateButtonsAreaHeight()
{
    const int room = int(_width - 2 * padding);
    m_rules->draw(Lang::moreAboutRules, room);
    m_tips->draw(QStringLiteral("Tips"), room);
    // Drawn after the tips, whose width it needs: with _width 400, padding 20 and tips 80 wide,
    // room is 360 and this link gets at most 360 - 80 - 20 = 260.
    m_stop->draw(Lang::stopChat, int(room - m_tips->width() - padding));
    ScreenAlertDialog::updateButtonsAreaHeight();
    // Both lower links share one row, so only one height is added.
    buttonsAreaHeight += m_stop->height() + padding;
}

void ScreenAlertQuestionActionsDialog::recreateContent(double padding)
{
    ScreenAlertDialog::recreateContent(padding);
    // The first link counts as part of the header, which does not scroll.
    const double line = m_rules->height() + padding;
    // Both values move by the same amount, which opens the strip into which repositionButtons()
    // puts the link.
    headerHeight += line;
    positionDrawing += line;
}

void ScreenAlertQuestionActionsDialog::repositionButtons()
{
    ScreenAlertDialog::repositionButtons();
    // Looks for the lowest edge of all buttons, so the row of links fits below them whether they
    // stand side by side or one above the other.
    double bottom = 0;
    for (const auto& button : buttons)
        bottom = std::max(bottom, button->y() + button->height());
    // Measured upwards from the content, so the link stays one padding above it wherever the
    // content begins.
    m_rules->setPosition(padding, int(container->y() + content->view()->y() - m_rules->height() - padding));
    m_stop->setPosition(padding, int(bottom + padding));
    m_tips->setPosition(int(_width - padding - m_tips->width()), int(bottom + padding));
}

// --- Taps ---

void ScreenAlertQuestionActionsDialog::onStop()
{
    // Without a callback the tap has no effect.
    if (callback)
        fireCallbackFunctionWithValue(stopChosen);
}

void ScreenAlertQuestionActionsDialog::onTips() { answer(tipsChosen); }

// --- Life ---

void ScreenAlertQuestionActionsDialog::activateScreen()
{
    ScreenAlertDialog::activateScreen();
    // The links follow the base class: if it did not activate, they stay inactive.
    if (!_isActivated)
        return;
    for (const auto& link : {m_rules, m_stop, m_tips})
        link->activate();
}

void ScreenAlertQuestionActionsDialog::deactivateScreen()
{
    if (_isDisposed)
        return;
    ScreenAlertDialog::deactivateScreen();
    for (const auto& link : {m_rules, m_stop, m_tips})
        link->deactivate();
}

void ScreenAlertQuestionActionsDialog::dispose()
{
    if (_isDisposed)
        return;
    ScreenAlertDialog::dispose();
    for (const auto& link : {m_rules, m_stop, m_tips})
        link->dispose();
}
