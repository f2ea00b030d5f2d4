/*
 * Builds and lays out a screen's title bar: background, title picture, optional back button and a
 * row of action buttons at the right. setData() only stores values; the first drawView() builds
 * the children from them, and each new width lays them out again, buttons before title, because
 * the title gets the room they leave. activate() does nothing until that view exists, so
 * drawView() has to come first. A spinner can stand in for one action button, which m_underSpinner
 * remembers until hideAnimation() brings it back.
 */
#include "gui/topBar/TopBarScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/button/IconButton.h"
#include "gui/components/Preloader.h"
#include "gui/lightbox/UI.h"
#include "platform/Delayed.h"
#include "platform/Picture.h"
#include "utils/Convert.h"

namespace {
constexpr double growTime = 0.3;
constexpr double growStep = 0.15; // from one button to the next
constexpr double feedbackDelay = 0.5;

int btnSize() { return int(Config::TOP_BAR_HEIGHT() * 0.45); }
// What the button leaves of the bar's height, split in two: a bar height of 80 gives a button of
// 36 and 22 above and below it.
int marge() { return int(Convert::roundHalfUp((Config::TOP_BAR_HEIGHT() - btnSize()) * 0.5)); }
int margeLR() { return int(Convert::roundHalfUp((Config::FINGER_SIZE() - btnSize()) * 0.5)); }
}

int TopBarScreen::trueHeight() { return Config::APPLE_TOP_OFFSET() + Config::TOP_BAR_HEIGHT(); }

void TopBarScreen::setData(const QString& title, bool onBack, const std::vector<TopBarAction>& actions)
{
    m_titleText = title;
    m_hasBack = onBack;
    m_actions = actions;
}

// --- Buttons ---

std::shared_ptr<IconButton> TopBarScreen::makeButton(IconId icon, std::optional<Rgb> colour) const
{
    const auto button = make<IconButton>(icon, btnSize(), colour);
    button->listenNativeClickEvents(true);
    button->setOverflow(marge(), margeLR(), margeLR(), marge());
    button->setY(marge());
    // Stays hidden until activate() or showActions() reveals it.
    button->hide();
    return button;
}

void TopBarScreen::createActions()
{
    // The old buttons go first, while m_actionsBar is kept and filled again.
    disposeActions();
    if (m_actions.empty())
        return;
    if (!m_actionsBar) {
        m_actionsBar = make<Sprite>();
        m_actionsBar->setY(Config::APPLE_TOP_OFFSET());
        addChild(m_actionsBar);
    }
    for (const TopBarAction& action : m_actions) {
        const auto button = makeButton(action.img, action.imgColor);
        button->tapCallback = bind<&TopBarScreen::onActionTap>(this);
        button->callbackParam = action.id;
        m_actionsBar->addChild(button);
        m_buttons.push_back({action, button});
    }
    // Buttons replaced in an active bar appear by themselves; otherwise they wait for activate().
    if (m_isActivated)
        showActions(growTime);
}

void TopBarScreen::disposeActions()
{
    // The spinner itself runs on until hideAnimation(), which then finds no button to bring back.
    m_underSpinner = nullptr;
    for (const Button& button : std::exchange(m_buttons, {}))
        button.view->dispose();
}

void TopBarScreen::showActions(double delay)
{
    for (const Button& button : m_buttons) {
        // This one stays hidden, and hideAnimation() shows and activates it later. It takes no
        // step of the delay either.
        if (button.view == m_underSpinner)
            continue;
        button.view->show(growTime, delay);
        button.view->activate();
        delay += growStep;
    }
}

void TopBarScreen::arrangeActions()
{
    // arrange() sets m_titleWidth before it comes here, so 0 means there is no width to place the
    // buttons in yet.
    if (m_titleWidth == 0 || !m_actionsBar)
        return;
    double x = 0;
    for (const Button& button : m_buttons) {
        button.view->setX(x + margeLR());
        x += button.view->fullWidth();
    }
    // Two buttons with a full width of 50 in a bar of 400 put the row at 300. Without buttons it
    // lands at m_width and takes nothing from the title.
    m_actionsBar->setX(Convert::roundHalfUp(m_width - x));
}

TopBarScreen::Button* TopBarScreen::find(const QString& id)
{
    // The result points into m_buttons and holds only until that vector changes.
    const auto found = std::find_if(
        m_buttons.begin(), m_buttons.end(), [&id](const Button& button) { return button.action.id == id; });
    return found == m_buttons.end() ? nullptr : &*found;
}

void TopBarScreen::setActions(const std::vector<TopBarAction>& actions)
{
    m_actions = actions;
    // Before the view is built, storing them is enough: createView() makes the buttons from
    // m_actions.
    if (!m_background)
        return;
    createActions();
    if (m_width > 0)
        arrange();
}

void TopBarScreen::updateAction(const QString& id, const std::optional<TopBarAction>& action)
{
    Button* button = find(id);
    if (!button)
        return;
    if (action) {
        button->action = *action;
        button->view->setIcon(action->img, action->imgColor);
        // onActionTap() looks the button up by this id, so it has to change together with the
        // stored action.
        button->view->callbackParam = action->id;
    } else {
        // Ends the spinner first, or it would stay behind over a button that is gone.
        if (button->view == m_underSpinner)
            hideAnimation();
        button->view->dispose();
        m_buttons.erase(m_buttons.begin() + (button - m_buttons.data()));
    }
    // Closes the gap by moving the buttons only; m_titleWidth is not worked out again until the
    // next arrange().
    arrangeActions();
}

void TopBarScreen::onActionTap(const QString& id)
{
    if (const Button* button = find(id)) {
        // The call may change the buttons.
        const auto callback = button->action.callback;
        callback();
    }
}

void TopBarScreen::onBackTap() { MobileGui::S_BACK_PRESSED.invoke(); }

// --- Loading ---

void TopBarScreen::showAnimationOverButton(const QString& id, double longest)
{
    const Button* button = find(id);
    if (!button)
        return;
    // There is one spinner at most, so a button it covered before is given back first.
    if (m_underSpinner && m_underSpinner != button->view)
        hideAnimation();
    // A repeated call starts the time afresh: with a limit of 1 second, calls at 0 and 0.8 end the
    // animation at 1.8.
    Delayed::cancel(bind<&TopBarScreen::hideAnimation>(this));
    Delayed::seconds(longest, bind<&TopBarScreen::hideAnimation>(this));
    m_underSpinner = button->view;
    if (!m_spinner)
        m_spinner = make<Preloader>(Config::fingers(0.4), IconId::PaymentsRefreshIcon);
    addChild(m_spinner);
    placeSpinner();
    m_underSpinner->deactivate();
    m_underSpinner->hide(growTime);
    m_spinner->show();
}

void TopBarScreen::placeSpinner()
{
    // The button's position is relative to m_actionsBar and the spinner's to the whole bar, hence
    // the sums.
    if (m_underSpinner)
        m_spinner->setPosition(m_actionsBar->x() + m_underSpinner->x() + m_underSpinner->width() * 0.5,
            m_actionsBar->y() + m_underSpinner->y() + m_underSpinner->height() * 0.5);
}

void TopBarScreen::hideAnimation()
{
    // Keeps a pending timeout from firing later and ending an animation that was started after
    // this one.
    Delayed::cancel(bind<&TopBarScreen::hideAnimation>(this));
    // The member is emptied at once although the fading takes a while, so a new animation in the
    // meantime gets a spinner of its own.
    if (m_spinner)
        std::exchange(m_spinner, nullptr)->hide(true, {}, growTime, feedbackDelay);
    const auto button = std::exchange(m_underSpinner, nullptr);
    if (!button)
        return;
    // Same duration and delay as the spinner's, so one fades in as the other fades out.
    button->show(growTime, feedbackDelay);
    if (m_isActivated)
        button->activate();
}

// --- View ---

void TopBarScreen::createView()
{
    m_background = UI::getTopBarShape();
    m_title = make<Picture>(nullptr, true);
    m_title->setX(Config::DOUBLE_MARGIN());
    addChild(m_background);
    addChild(m_title);
    if (m_hasBack) {
        m_backButton = makeButton(IconId::IconBack, {});
        m_backButton->setPosition(margeLR(), marge() + Config::APPLE_TOP_OFFSET());
        m_backButton->tapCallback = bind<&TopBarScreen::onBackTap>(this);
        addChild(m_backButton);
        m_title->setX(m_backButton->fullWidth());
    }
    createActions();
}

void TopBarScreen::drawView(int width)
{
    if (m_isDisposed)
        return;
    if (!m_background)
        createView();
    if (width == m_width)
        return;
    m_width = width;
    m_background->setWidth(width);
    arrange();
}

// The title ends where the buttons begin.
void TopBarScreen::arrange()
{
    // A finger's width is kept free whether or not there is a back button. With a width of 400, a
    // finger size of 60 and buttons from 300 on, the title gets 400 - 60 - 100 = 240.
    m_titleWidth = m_width - Config::FINGER_SIZE();
    arrangeActions();
    placeSpinner();
    if (m_actionsBar)
        m_titleWidth -= int(m_width - m_actionsBar->x());
    renderTitle();
}

void TopBarScreen::updateTitle(const QString& title)
{
    m_titleText = title;
    renderTitle();
}

void TopBarScreen::renderTitle()
{
    // Before the view is built, updateTitle() only changes the stored text, and the first
    // arrange() draws it.
    if (!m_title)
        return;
    UI::replaceBitmap(*m_title, nullptr);
    if (m_titleText.isEmpty() || m_titleWidth == 0)
        return;
    m_title->setBitmap(UI::renderTopBarTitle(m_titleText, m_titleWidth));
    // Needs the height of the new bitmap, so it comes last. It goes through the virtual
    // setTitleY() to let a subclass keep the title elsewhere.
    setTitleY(int(Config::APPLE_TOP_OFFSET() + (Config::TOP_BAR_HEIGHT() - m_title->height()) * 0.5));
}

void TopBarScreen::setTitleY(double y) { m_title->setY(y); }

// --- Life ---

void TopBarScreen::activate(double delay)
{
    if (!m_background || m_isActivated || m_isDisposed)
        return;
    m_isActivated = true;
    if (m_backButton) {
        m_backButton->show(growTime, delay);
        m_backButton->activate();
    }
    // Follows the back button by one step: a delay of 0.15 brings that at 0.15, the first action
    // at 0.3 and the second at 0.45.
    showActions(delay + growStep);
}

void TopBarScreen::deactivate()
{
    if (!m_isActivated)
        return;
    m_isActivated = false;
    if (m_backButton)
        m_backButton->deactivate();
    // The buttons stay visible and merely stop being active.
    for (const Button& button : m_buttons)
        button.view->deactivate();
}

void TopBarScreen::dispose()
{
    if (m_isDisposed)
        return;
    // Set before anything is taken down; from here on drawView(), activate() and another dispose()
    // return at once.
    m_isDisposed = true;
    m_isActivated = false;
    Delayed::cancel(bind<&TopBarScreen::hideAnimation>(this));
    if (m_spinner)
        m_spinner->dispose();
    disposeActions();
    m_actions.clear();
    if (m_backButton)
        m_backButton->dispose();
    UI::destroy(m_title);
    UI::destroy(m_background);
    removeFromParent();
}
