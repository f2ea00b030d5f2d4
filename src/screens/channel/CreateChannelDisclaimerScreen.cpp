/*
 * Asks whether the user has a payments account and shows a text to match: waiting or failure, the
 * need for an account, or the rules. show() sets the state, the text and the label of the next
 * button together, and onNext() goes by that state. The text is drawn as a stack of bitmaps in a
 * scrolling panel and is drawn anew whenever the text or the layout changes. The listener for the
 * answer is dropped after the first answer or on disposal.
 */
#include "screens/channel/CreateChannelDisclaimerScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/components/ScrollPanel.h"
#include "gui/lightbox/UI.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "platform/Picture.h"
#include "screens/channel/StepButtons.h"
#include "sys/auth/inThisSession.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/ifAgreed.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayManager.h"
#include "sys/theme/AppTheme.h"
#include "type/Screens.h"
#include "utils/TextUtils.h"

namespace {
constexpr double longestWait = 15; // seconds
constexpr int highestPiece = 1500;

int margin() { return Config::DOUBLE_MARGIN(); }
double textSize() { return 0.3 * Config::FINGER_SIZE(); }
}

void CreateChannelDisclaimerScreen::createView()
{
    BaseScreen::createView();
    m_panel = make<ScrollPanel>();
    m_topBar = make<TopBarScreen>();
    m_buttons = make<StepButtons>(bind<&CreateChannelDisclaimerScreen::onNext>(this));
    _view->addChild(m_panel->view());
    _view->addChild(m_topBar);
    _view->addChild(m_buttons);
}

void CreateChannelDisclaimerScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.title = QStringLiteral("Create channel disclaimer screen");
    m_topBar->setData(Lang::newChannel);
    show(State::LoadUserStatus, Lang::connecting);
    // If no answer comes in this time, the error text replaces the waiting text. The listener
    // stays, so a late answer still replaces the error.
    Delayed::seconds(longestWait, bind<&CreateChannelDisclaimerScreen::showError>(this));
    // Listens before asking, so that an answer given at once is not missed.
    PayManager::S_ACCOUNT_EXISTS.add(bind<&CreateChannelDisclaimerScreen::onAccountChecked>(this));
    PayManager::recheckUserStatus();
}

// --- The text ---

void CreateChannelDisclaimerScreen::show(State state, const QString& text, const QString& next)
{
    m_state = state;
    m_text = text;
    // Without a label the next button is taken away, so while waiting or after a failure the user
    // can only go back.
    m_buttons->setNext(next);
    drawText();
}

void CreateChannelDisclaimerScreen::drawText()
{
    clearText();
    const TextLook look {
        .text = m_text,
        .width = double(_width - 2 * margin()),
        .align = Align::Left,
        .fontSize = textSize(),
        .wordWrap = true,
        .textColor = AppTheme::GREY_DARK,
        .isTransparent = true,
    };
    int y = margin();
    // A long text comes as several bitmaps, with highestPiece as the limit for their height. Each
    // is put right below the one before: pieces 1500 and 400 high lie at margin() and margin() +
    // 1500.
    for (const auto& bitmap : TextUtils::createTextFieldImage(look, highestPiece, false)) {
        const auto piece = make<Picture>(bitmap);
        piece->setPosition(margin(), y);
        y += int(piece->height());
        m_panel->addObject(piece);
        m_pieces.push_back(piece);
    }
    m_panel->updateObjects();
    m_panel->update();
}

void CreateChannelDisclaimerScreen::clearText()
{
    // The list is emptied before the pieces are destroyed, so it never holds a destroyed one. With
    // no pieces this does nothing.
    for (auto& piece : std::exchange(m_pieces, {})) {
        m_panel->removeObject(piece);
        UI::destroy(piece);
    }
}

void CreateChannelDisclaimerScreen::drawView()
{
    const int top = TopBarScreen::trueHeight();
    const int bottom = _height - StepButtons::fullHeight();
    m_topBar->drawView(_width);
    m_panel->view()->setY(top);
    m_panel->setWidthAndHeight(_width, bottom - top, false);
    m_buttons->setY(bottom);
    m_buttons->setWidth(_width);
    // The lines wrap at the screen's width, so a new size needs new bitmaps.
    drawText();
}

// --- The account ---

void CreateChannelDisclaimerScreen::showError()
{
    show(State::LoadUserStatus, Lang::somethingWentWrong + QString(" ") + Lang::pleaseTryLater);
}

void CreateChannelDisclaimerScreen::onAccountChecked(bool error, int exists)
{
    if (_isDisposing)
        return;
    PayManager::S_ACCOUNT_EXISTS.remove(bind<&CreateChannelDisclaimerScreen::onAccountChecked>(this));
    // The answer is here, so the timer must not put the error over it later.
    Delayed::cancel(bind<&CreateChannelDisclaimerScreen::showError>(this));
    // A negative number counts as a failure, 0 means no account, and anything above 0 leads to the
    // rules.
    if (error || exists < 0)
        showError();
    else if (exists == 0)
        show(State::NeedPayments, Lang::needPaymentAccount, Lang::textProceed);
    else
        show(State::Disclaimer, Lang::channelDisclaimer, Lang::iAgree);
}

void CreateChannelDisclaimerScreen::onNext()
{
    if (m_state == State::Disclaimer) {
        const auto data = make<ScreenData>();
        // The form opens as a main screen with fresh data, in which the way back is set to lead to
        // the main screen.
        MobileGui::setBackToMainScreen(*data);
        MobileGui::changeMainScreen(Screens::ChannelCreateSettingsScreen, data);
    } else if (m_state == State::NeedPayments) {
        // Payments open only after the user agrees in the dialog, and the answer counts only
        // within this session.
        DialogManager::alert({
            .title = Lang::textConfirm,
            .text = Lang::alertConfirmNavigateToPaymentRegistration,
            .buttons = {Lang::textOk.text().toUpper(), Lang::textCancel.text().toUpper()},
            .callback = inThisSession(ifAgreed(answerTo<&CreateChannelDisclaimerScreen::openPayments>(this))),
        });
    }
}

void CreateChannelDisclaimerScreen::openPayments()
{
    // The dialog can outlive the screen, so its answer may come too late.
    if (_isDisposed)
        return;
    PayAPIManager::openSwissQEN();
    onBack();
}

// --- Life ---

void CreateChannelDisclaimerScreen::activateScreen()
{
    // A repeated call, or one after disposal, changes nothing.
    if (_isDisposed || _isActivated)
        return;
    BaseScreen::activateScreen();
    m_topBar->activate();
    m_buttons->activate();
    m_panel->enable();
}

void CreateChannelDisclaimerScreen::deactivateScreen()
{
    if (_isDisposed || !_isActivated)
        return;
    BaseScreen::deactivateScreen();
    m_topBar->deactivate();
    m_buttons->deactivate();
    m_panel->disable();
}

void CreateChannelDisclaimerScreen::clearView()
{
    // Comes first, because the pieces are taken out of the panel, which must still exist.
    clearText();
    m_buttons->dispose();
    m_topBar->dispose();
    m_panel->dispose();
    BaseScreen::clearView();
}

void CreateChannelDisclaimerScreen::dispose()
{
    if (_isDisposing)
        return;
    // Needed when the screen is left before the answer has come.
    PayManager::S_ACCOUNT_EXISTS.remove(bind<&CreateChannelDisclaimerScreen::onAccountChecked>(this));
    BaseScreen::dispose();
}
