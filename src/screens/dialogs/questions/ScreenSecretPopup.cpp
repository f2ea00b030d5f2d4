/*
 * Lets the user choose by a switch whether a question is secret, and hands the choice to the onOk
 * of the dialog's data. Buttons and switch wait until CategoryManager tells onAgreementKnown()
 * whether he has agreed before; if not, the disclaimer joins the panel and the captions change.
 * Its presence there later tells onOkTap() that the tap was also an agreement.
 */
#include "screens/dialogs/questions/ScreenSecretPopup.h"

#include "Config.h"
#include "gui/button/OptionSwitcher.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/setActive.h"
#include "gui/lightbox/UIFactory.h"
#include "langs/Lang.h"
#include "platform/TextField.h"
#include "screens/dialogs/reportAndClose.h"
#include "sys/categories/CategoryManager.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/theme/AppTheme.h"

namespace {
int rowHeight() { return Config::fingers(0.8); }
}

void ScreenSecretPopup::createView()
{
    ConfirmDialogBase::createView();
    m_switch = make<OptionSwitcher>();
    m_disclaimer = UIFactory::createParagraph(0.3, AppTheme::GREY_DARK, Align::Left);
    m_disclaimer->setText(Lang::categoryDatingDisclaimer);
}

void ScreenSecretPopup::initScreen(const std::shared_ptr<ScreenData>& data)
{
    ConfirmDialogBase::initScreen(data);
    m_switch->create({.width = componentsWidth(),
        .height = rowHeight(),
        .label = Lang::textIncognito,
        .selected = QuestionsManager::getQuestionSecretMode()});
    scrollPanel->addObject(m_switch);
    // An OK before the answer would pass without the disclaimer, which is not in the panel yet.
    enableButtons(false, false);
    CategoryManager::getNeedDisclaimer(Callback<bool>(bind<&ScreenSecretPopup::onAgreementKnown>(this)));
}

// Perhaps within initScreen(), perhaps when the dialog has gone.
void ScreenSecretPopup::onAgreementKnown(bool hasAgreed)
{
    if (_isDisposed)
        return;
    // Set before applySwitch(), which reads it.
    m_isReady = true;
    if (hasAgreed) {
        CategoryManager::setNeedDisclaimer();
    } else {
        scrollPanel->addObject(m_disclaimer);
        setCaptions(Lang::textCancel, Lang::iAgree);
    }
    enableButtons(true);
    applySwitch();
    drawView();
}

void ScreenSecretPopup::drawView()
{
    if (_isDisposed)
        return;
    const int width = componentsWidth();
    m_switch->setViewWidth(width);
    m_disclaimer->setWidth(width);
    // Below the switch: a row of 80 and a margin of 10 put the text at 100.
    m_disclaimer->setY(rowHeight() + 2 * Config::MARGIN());
    scrollPanel->updateObjects();
    ConfirmDialogBase::drawView();
}

void ScreenSecretPopup::onOkTap()
{
    reportAndClose(*this, [this] {
        // It has a parent only if onAgreementKnown() added it, so this OK was given under the
        // caption of agreement.
        if (m_disclaimer->parent())
            CategoryManager::setNeedDisclaimer();
        if (const auto data = dataAs<SecretDialogData>())
            data->onOk(m_switch->isSelected());
    });
}

// The answer and the activation come in either order, so whichever is second turns the switch on.
// An answer within initScreen() leaves it off until activateScreen().
void ScreenSecretPopup::applySwitch() { setActive(m_isReady && _isActivated, m_switch); }

void ScreenSecretPopup::activateScreen()
{
    ConfirmDialogBase::activateScreen();
    if (!_isDisposed)
        applySwitch();
}

void ScreenSecretPopup::deactivateScreen()
{
    ConfirmDialogBase::deactivateScreen();
    if (!_isDisposed)
        applySwitch();
}

void ScreenSecretPopup::dispose()
{
    if (_isDisposed)
        return;
    ConfirmDialogBase::dispose();
    m_switch->dispose();
}
