/*
 * Stacks the main screens, the picture viewer, the service screens and the dialogs in one
 * container, and decides which of them is active and how large each is. Signals of the managers
 * lead to the show and close methods: showing deactivates what lies below, dims it and lays out;
 * closing empties the layer and hands control back through activateTopmost(). One dimmer serves
 * both upper layers and moves between their boxes. MobileGui::dialogShowed, the managers'
 * hasOpenedDialog and Overlays are shared state that these methods read and partly set, so their
 * order matters.
 */
#include "shell/Layers.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/lightbox/LightBox.h"
#include "gui/puzzle/Puzzle.h"
#include "platform/Delayed.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "screens/base/ScreenFactory.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/echo/echo.h"
#include "sys/notificationManager/InnerNotificationManager.h"
#include "sys/overlays/Overlays.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/softKeyboard/Keyboard.h"

#include <cmath>

namespace {
constexpr int dimFrames = 21;
constexpr double underService = 0.5;

void logLayout(const char* data)
{
    echo(QStringLiteral("MobileGui"), QStringLiteral("onStageResize"), QString::fromLatin1(data));
}

void logUnknown(const ScreenClass& screen)
{
    echo(QStringLiteral("MobileGui"), QStringLiteral("no such screen"), screen.name());
}
}

Layers::Layers(std::shared_ptr<Sprite> container, Stage* stage)
    : m_container(std::move(container))
    , m_stage(stage)
{
}

void Layers::construct()
{
    // The order in which the boxes are added is their order on the screen; onDimmed() relies on it
    // too.
    const auto mainBox = make<Sprite>();
    m_main = make<ScreenManager>(QStringLiteral("Main"));
    mainBox->addChild(m_main->view());
    m_container->addChild(mainBox);

    const auto viewerBox = make<Sprite>();
    viewerBox->setTakesPointer(false);
    m_container->addChild(viewerBox);
    LightBox::setStage(m_stage, viewerBox);
    Puzzle::setStage(m_stage, viewerBox);
    LightBox::S_LIGHTBOX_OPENED.add(bind<&Layers::onViewerOpened>(this));
    LightBox::S_LIGHTBOX_CLOSED.add(bind<&Layers::onViewerClosed>(this));
    Overlays::S_COVER.add(bind<&Layers::onCover>(this));

    m_dimmer = make<Sprite>();
    // A single pixel, which layOut() stretches to the size of the stage.
    m_dimmer->graphics().fillRect(0, 0, 1, 1, 0);
    m_dimmer->setAlpha(0);
    m_dimmer->setVisible(false);

    m_service = makeLayer("Service screens");
    m_dialogs = makeLayer("Dialogs");
    // The shell alone closes dialogs by the back key.
    m_dialogs.manager->ingnoreBackSignal();

    DialogManager::S_SHOW.add(bind<&Layers::showDialog>(this));
    DialogManager::S_CLOSE_DIALOG.add(bind<&Layers::closeDialog>(this));
    ServiceScreenManager::S_SHOW.add(bind<&Layers::showService>(this));
    ServiceScreenManager::S_CLOSE_DIALOG.add(bind<&Layers::closeService>(this));
    ServiceScreenManager::S_BACK.add(bind<&Layers::backToService>(this));
}

// The manager's view is not yet in the box: showDialog() and showService() put it there, and
// empty() takes it out.
Layers::Layer Layers::makeLayer(const char* name)
{
    Layer layer {make<Sprite>(), make<ScreenManager>(QString::fromLatin1(name))};
    layer.manager->dontActivate = true;
    layer.manager->setBackground(false);
    m_container->addChild(layer.box);
    return layer;
}

void Layers::showDialog(const ScreenClass* dialog, const std::shared_ptr<ScreenData>& data, double opacity)
{
    if (!ScreenFactory::knows(*dialog)) {
        logUnknown(*dialog);
        // Nothing will open, so the manager must not go on believing that a dialog is there.
        DialogManager::hasOpenedDialog = false;
        return;
    }
    MobileGui::dialogShowed = true;
    if (Overlays::isOpen(Overlays::ImageViewer)) {
        Overlays::deactivate(Overlays::ImageViewer);
    } else {
        m_service.manager->deactivate();
        m_main->deactivate();
    }
    dim(m_dialogs, opacity);
    if (!m_dialogs.isShown())
        m_dialogs.box->addChild(m_dialogs.manager->view());
    // Closed before the layout, so that the dialog gets the height that the keyboard took.
    Keyboard::closeAtOnce();
    // Comes after the view is added, since only shown layers are laid out, and before show(), so
    // that the manager has its size by then.
    layOut();
    m_dialogs.manager->activate();
    m_dialogs.manager->show(dialog, data, ScreenManager::DIRECTION_RIGHT_LEFT, 0);
}

void Layers::closeDialog()
{
    // Cleared before the layer is emptied, so that a dialog opened on the way can set it again and
    // be noticed below.
    MobileGui::dialogShowed = false;
    empty(m_dialogs);
    // The dialog's callback may have opened the next one.
    if (MobileGui::dialogShowed)
        return;
    // A service screen that lay under the dialog gets the dimmer back; otherwise it fades away.
    if (!Overlays::isOpen(Overlays::ImageViewer) && m_service.isShown())
        dim(m_service, underService);
    else
        undim();
    activateTopmost();
    layOut();
}

void Layers::showService(
    const ScreenClass* screen, const std::shared_ptr<ScreenData>& data, double seconds, double opacity)
{
    if (!ScreenFactory::knows(*screen)) {
        logUnknown(*screen);
        ServiceScreenManager::hasOpenedDialog = false;
        return;
    }
    if (Overlays::isOpen(Overlays::ImageViewer))
        Overlays::deactivate(Overlays::ImageViewer);
    else
        m_main->deactivate();
    // While a dialog is up the dimmer stays in the dialogs' box, above this layer.
    if (!MobileGui::dialogShowed)
        dim(m_service, opacity);
    if (!m_service.isShown())
        m_service.box->addChild(m_service.manager->view());
    // Under a full cover the screen is prepared but not activated; onCover() does that through
    // activateTopmost() when the cover goes.
    if (!Overlays::coverAll()) {
        Keyboard::closeAtOnce();
        m_service.manager->activate();
    }
    layOut();
    m_service.manager->show(screen, data, ScreenManager::DIRECTION_RIGHT_LEFT, seconds);
}

void Layers::closeService()
{
    // With a dialog above, the dimmer is the dialog's and must stay.
    if (!MobileGui::dialogShowed)
        undim();
    m_main->listenBackSignal();
    empty(m_service);
    // Another service screen has been opened meanwhile, and activating what lies below would
    // disturb it.
    if (ServiceScreenManager::hasOpenedDialog)
        return;
    if (!MobileGui::dialogShowed)
        activateTopmost();
    layOut();
}

void Layers::backToService()
{
    if (const auto screen = m_service.manager->currentScreen())
        screen->onBack();
}

// The screen is disposed last. If its callback shows the next one, the view is already out of the
// box and gets added again; removed afterwards, it would take the new screen along.
void Layers::empty(Layer& layer)
{
    layer.manager->deactivate();
    layer.manager->view()->removeFromParent();
    layer.manager->disposeCurentScreen();
}

// Picks one layer, from the top down: dialogs, viewer, service screens, main. Under a full cover
// none is activated.
void Layers::activateTopmost()
{
    if (Overlays::coverAll())
        return;
    if (m_dialogs.isShown())
        m_dialogs.manager->activate();
    else if (Overlays::isOpen(Overlays::ImageViewer))
        Overlays::activate(Overlays::ImageViewer);
    else
        (m_service.isShown() ? m_service.manager : m_main)->activate();
}

void Layers::onCover()
{
    // The signal serves both ways, for a cover that comes and one that goes.
    if (!Overlays::coverAll()) {
        activateTopmost();
        return;
    }
    Keyboard::closeAtOnce();
    if (Overlays::isOpen(Overlays::ImageViewer))
        Overlays::deactivate(Overlays::ImageViewer);
    for (const auto& manager : {m_dialogs.manager, m_service.manager, m_main})
        manager->deactivate();
}

void Layers::onViewerOpened() { m_main->deactivate(); }

void Layers::onViewerClosed()
{
    // A dialog or service screen may have come over the viewer, and main then has to stay
    // inactive.
    if (!MobileGui::isMainLayerCovered())
        m_main->activate();
}

void Layers::clear()
{
    // Uncovered first, since activateTopmost() does nothing under a cover. Dialogs go after the
    // service screens: closeService() leaves the dimmer alone while a dialog is up, and
    // closeDialog() then fades it.
    Overlays::uncoverAll();
    if (ServiceScreenManager::hasOpenedDialog)
        ServiceScreenManager::closeView();
    if (MobileGui::dialogShowed)
        DialogManager::closeDialog();
    Overlays::closeAll();
    InnerNotificationManager::clearAllNotifications();
    InnerNotificationManager::forceHide();
    m_main->clear();
    m_main->activate();
}

void Layers::dim(const Layer& layer, double opacity)
{
    // The running tween may be that of undim(), whose end would remove the dimmer from the new
    // layer.
    Tween::stop(m_dimmer.get());
    // A dimmer still in place keeps its alpha, so going from a dialog to a service screen runs on
    // from there instead of starting at 0.
    if (!m_dimmer->parent())
        m_dimmer->setAlpha(0);
    m_dimmer->setTakesPointer(true);
    // At index 0 it lies behind the layer's own view, but above all the boxes below.
    if (m_dimmer->parent() != layer.box)
        layer.box->addChildAt(m_dimmer, 0);
    // An earlier opaque ground may have hidden the lower boxes, and the new one may be less than
    // opaque.
    showAll();
    Tween::to(m_dimmer,
        {.time = dimFrames,
            .inFrames = true,
            .ease = Ease::QuintOut,
            .alpha = opacity,
            .onEnd = bind<&Layers::onDimmed>(this)});
}

// What turns or moves under an opaque ground would be painted for nobody.
void Layers::onDimmed()
{
    if (m_dimmer->alpha() < 1)
        return;
    // Hides the boxes before the dimmer's own: for a dialog these are main, viewer and service
    // screens. The loop needs the dimmer to have a parent, which holds because undim() stops the
    // tween that leads here before starting the one that removes it.
    for (int i = 0; m_container->childAt(i) != m_dimmer->parent(); ++i)
        m_container->childAt(i)->setVisible(false);
}

void Layers::showAll()
{
    for (int i = 0; i < m_container->childCount(); ++i)
        m_container->childAt(i)->setVisible(true);
}

void Layers::undim()
{
    Tween::stop(m_dimmer.get());
    // Shown before the fade begins, or the lower boxes would appear only after it.
    showAll();
    // What lies below takes presses again, at once.
    m_dimmer->setTakesPointer(false);
    Tween::to(m_dimmer,
        {.time = dimFrames,
            .inFrames = true,
            .ease = Ease::QuintOut,
            .alpha = 0,
            .onEnd = bind<&Layers::removeDimmer>(this)});
}

void Layers::removeDimmer() { m_dimmer->removeFromParent(); }

void Layers::layOut()
{
    logLayout("");
    const int width = m_stage->size().width();
    const int height = m_stage->size().height();
    // This call replaces a waiting one, so at most one retry is pending.
    Delayed::cancel(bind<&Layers::layOut>(this));
    // Without a size nothing can be placed; it tries again every second until the stage has one.
    if (width <= 0 || height <= 0) {
        logLayout("SW OR SH <= 0");
        Delayed::seconds(1, bind<&Layers::layOut>(this));
        return;
    }
    // That of the composer lies over the screens with it.
    const int usable = height - (Overlays::coverAll() ? 0 : Keyboard::height());
    InnerNotificationManager::setWidth(width);
    // Also while it fades.
    m_dimmer->setWidth(width);
    m_dimmer->setHeight(height);
    const bool isMainOnTop = !m_dialogs.isShown() && !m_service.isShown();
    layOutMain(isMainOnTop, usable);
    if (isMainOnTop) {
        logLayout("CENTER SCREEN RESIZED");
        return;
    }
    layOutAbove(usable);
    logLayout("END");
}

// What lies below a dialog takes no part in its keyboard, but is turned with the phone. Its own keyboard may go only
// after the dialog has come.
void Layers::layOutMain(bool isOnTop, int usableHeight)
{
    const QSize size = m_stage->size();
    // Stores the new size and compares it with the last one in a single step.
    const bool isTurned = std::exchange(m_laidOutFor, size) != size;
    // Example: on a stage 800 high a keyboard of 300 leaves main 500, marked short. A dialog that
    // comes while 500 are still usable changes nothing; once the usable height is 800 again, main
    // gets its 800 and the mark goes.
    if (!isOnTop && !isTurned && !(m_isMainShort && usableHeight == size.height()))
        return;
    m_main->setSize(size.width(), isOnTop ? usableHeight : size.height());
    m_isMainShort = isOnTop && usableHeight < size.height();
}

void Layers::layOutAbove(int usableHeight)
{
    const int width = m_stage->size().width();
    const int margin = Config::DOUBLE_MARGIN();
    const int insetWidth = width - 2 * margin;
    // With a margin of 20, a stage 400 wide and 800 usable leave 360 by 760.
    const int insetHeight = usableHeight - 2 * margin;
    if (m_dialogs.isShown()) {
        // Dialogs also keep clear of the offsets above and below: they start lower by the top one
        // and are shorter by both.
        m_dialogs.manager->view()->setPosition(margin, margin + Config::APPLE_TOP_OFFSET());
        m_dialogs.manager->setSize(
            insetWidth, insetHeight - Config::APPLE_TOP_OFFSET() - Config::APPLE_BOTTOM_OFFSET());
    }
    if (m_service.isShown()) {
        // Only the dialog type of service screen keeps the margins; the others take the full width
        // and usable height.
        const bool inset = ServiceScreenManager::currentScreenType == ServiceScreenManager::TYPE_DIALOG;
        const int height = inset ? insetHeight : usableHeight;
        m_service.manager->setSize(inset ? insetWidth : width, height);
        // Centred and rounded to a whole pixel: 800 usable and 760 high give 20, and a full screen
        // gives 0.
        m_service.manager->view()->setPosition(inset ? margin : 0, std::floor((usableHeight - height) / 2.0 + 0.5));
    }
}
