/*
 * Starts the app and decides which screen stands in the main layer and what has to close before it
 * shows. create() starts the managers at once, while countFrames() waits some frames and then lets
 * buildLayers() make the layers and connect the signals. Until then centerScreen is null, and
 * changeMainScreen() can do no more than store the choice. Afterwards the sign-in handlers pick
 * the first screen, and changeMainScreen() keeps overlays, keyboard and the payments, questions
 * and channels flags in step with later ones. onKeyDown() offers the back key to one taker after
 * another until one of them uses it.
 */
#include "MobileGui.h"

#include "bridges/MorvaneExtensionAndroid.h"
#include "langs/Lang.h"
#include "langs/LangManager.h"
#include "platform/Application.h"
#include "platform/Delayed.h"
#include "platform/Device.h"
#include "platform/Stage.h"
#include "screens/base/ScreenFactory.h"
#include "screens/base/ScreenManager.h"
#include "shell/Layers.h"
#include "shell/StartUp.h"
#include "sys/auth/Auth.h"
#include "sys/callManager/CallManager.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/echo/echo.h"
#include "sys/notificationManager/PushNotificationsNative.h"
#include "sys/overlays/Overlays.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/PayManager.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/softKeyboard/Keyboard.h"
#include "sys/sound/SoundController.h"
#include "sys/store/Store.h"
#include "sys/touchID/TouchIDManager.h"
#include "type/Screens.h"
#include "utils/Loop.h"
#include "vo/ChatVO.h"

// constinit has these set before any code runs at start-up, so static objects in other files may
// use them whatever the order of initialisation.
constinit Signal<> MobileGui::S_BACK_PRESSED {"MobileGui.S_BACK_PRESSED"};
Stage* MobileGui::stage = nullptr;
constinit std::shared_ptr<ScreenManager> MobileGui::centerScreen {};
constinit std::shared_ptr<ScreenManager> MobileGui::serviceScreen {};
constinit std::shared_ptr<MorvaneExtension> MobileGui::mte {};
constinit std::shared_ptr<MorvaneExtensionAndroid> MobileGui::androidExtension {};
constinit std::shared_ptr<TouchIDManager> MobileGui::touchIDManager {};
bool MobileGui::dialogShowed = false;
bool MobileGui::isActive = true;
double MobileGui::softKeyboardYPosition = 0;
QString MobileGui::currentOrientation = QStringLiteral("default");

namespace {
constexpr int framesBeforeLayers = 10;

struct Shell {
    std::shared_ptr<Sprite> container {};
    std::shared_ptr<Layers> layers {};
    int frames = 0;
    // Set when the login screen is called for and not cleared again: later sign-ins in the same
    // run lead to the root screen.
    bool loginWasShown = false;
};

// Made on first use and never deleted, so its hold on the container and the layers isn't given up
// while statics are destroyed at exit.
Shell& shell()
{
    static auto* one = new Shell;
    return *one;
}

// Who can still go back to a channel hears when it is closed.
bool leadsToChannel(const ScreenData* screen)
{
    // Walks the whole way back, not just the first step: a chat opened from a settings page that
    // was opened from a channel still counts. Null data, as for a screen without any, gives false.
    for (; screen; screen = screen->backScreenData.get()) {
        const auto* const chat = dynamic_cast<const ChatScreenData*>(screen);
        if (chat && ChannelsManager::getChannel(chat->targetUid()))
            return true;
    }
    return false;
}

void log(const char* method, const QString& data = {})
{
    echo(QStringLiteral("MobileGui"), QString::fromLatin1(method), data);
}

void layOut()
{
    if (shell().layers)
        shell().layers->layOut();
}

// The alert that tells of the session's end can only be answered, not left.
bool sessionEndIsOnShow() { return Auth::isExpired() && MobileGui::mainScreenClass() != &Screens::AuthScreen; }

// False passes the key on to the next in onKeyDown()'s chain; the alert of the session's end gives
// false too, so it isn't closed here.
bool closeTopmostDialog()
{
    if (!DialogManager::hasOpenedDialog || sessionEndIsOnShow())
        return false;
    DialogManager::closeDialog();
    return true;
}

bool backToServiceScreen()
{
    if (!ServiceScreenManager::hasOpenedDialog || sessionEndIsOnShow())
        return false;
    ServiceScreenManager::onBack();
    return true;
}

// A desktop has no back key.
bool isBack(const KeyEvent& event)
{
    // Escape counts as back just while a dialog or service screen is open on a desktop; with none
    // open it keeps its usual meaning.
    const bool dialogIsOpen = MobileGui::dialogShowed || ServiceScreenManager::hasOpenedDialog;
    const bool leavesDialog = event.code == KeyEvent::escape && dialogIsOpen && !Device::facts().isPhone;
    return event.code == KeyEvent::back || leavesDialog;
}

void onKeyDown(KeyEvent& event)
{
    if (!isBack(event))
        return;
    // Stopped before anyone is asked, so the platform doesn't act on a back key that nothing here
    // wants, such as one pressed over the alert of the session's end.
    event.preventDefault();
    event.stop();
    // The || stops at the first that closes something, so one press takes away one thing:
    // keyboard, composer, dialog, service screen, then the topmost overlay. Another order would
    // close things lying under what the user sees.
    if (Keyboard::close() || Overlays::close(Overlays::Composer) || closeTopmostDialog() || backToServiceScreen()
        || Overlays::closeTopmost())
        return;
    if (!MobileGui::dialogShowed)
        MobileGui::S_BACK_PRESSED.invoke();
    else if (!sessionEndIsOnShow())
        DialogManager::closeDialog();
}

void showFirstScreen(const QJsonValue& stored)
{
    // A stored value that isn't a string reads as an empty one and leads to the root screen, as
    // does any name but that of the payments screen.
    const bool payments
        = stored.toString() == Screens::PaymentsScreen.name() && ScreenFactory::knows(Screens::PaymentsScreen);
    // Goes straight to centerScreen and past changeMainScreen(), so the payments flag has to be
    // set by hand here.
    PayManager::setInsidePaymentsScreenNow(payments);
    MobileGui::centerScreen->show(payments ? &Screens::PaymentsScreen : &Screens::RootScreen);
}

// A screen still on its way counts as one. Needs the layers: with centerScreen null the second
// half would fail.
bool hasMainScreen() { return MobileGui::mainScreenClass() || MobileGui::centerScreen->busy(); }

void onAuthorized()
{
    StartUp::startSession();
    // After a login the user starts at the root. Without one, a notification that opened the app
    // comes first, and the stored screen is loaded if there was none or it brought up no screen.
    if (shell().loginWasShown)
        MobileGui::centerScreen->show(&Screens::RootScreen);
    // What opened the app may lead nowhere: to a screen that can't be shown now.
    else if (!PushNotificationsNative::handleRemoteNotification() || !hasMainScreen())
        Store::load(QLatin1String(Store::VAR_SCREEN), &showFirstScreen);
}

void onNeedAuthorization()
{
    shell().loginWasShown = true;
    shell().layers->clear();
    MobileGui::changeMainScreen(Screens::AuthScreen);
}

void onOrientationChange() { MobileGui::setCurrentOrientation(MobileGui::stage->orientation()); }

void redrawScreens() { MobileGui::centerScreen->refreshEachScreen(); }

void buildLayers()
{
    // The two managers have to be in place before the signals are connected, as the handlers below
    // use centerScreen and the layers without a check.
    shell().layers = make<Layers>(shell().container, MobileGui::stage);
    MobileGui::centerScreen = shell().layers->main();
    MobileGui::serviceScreen = shell().layers->service();
    Auth::S_NEED_AUTHORIZATION.add(&onNeedAuthorization);
    Auth::S_AUTHORIZED.add(&onAuthorized);
    Keyboard::init();
    Keyboard::S_HEIGHT.add(&layOut);
    MobileGui::stage->onResize().add(&layOut);
    MobileGui::stage->onOrientationChange().add(&onOrientationChange);
    layOut();
    Lang::S_LANG_CHANGED.add(&redrawScreens);
    LangManager::init();
}

void countFrames()
{
    // Tested before it is raised: the first call sees 0, the eleventh 10, and the twelfth 11,
    // which is above 10 and builds the layers.
    if (shell().frames > framesBeforeLayers) {
        // Taken off the loop first, so the layers are built once.
        Loop::remove(&countFrames);
        buildLayers();
    }
    ++shell().frames;
}

void onActivate()
{
    log("onActivate");
    MobileGui::isActive = true;
    MobileGui::stage->setQuality(Quality::Low);
    MobileGui::stage->setFrameRate(60);
    if (MobileGui::androidExtension)
        MobileGui::androidExtension->clearNotifications();
}

void onDeactivate()
{
    log("onDeativate");
    // Set on a desktop as well, though the rest below the check is for phones.
    MobileGui::isActive = false;
    MobileGui::stage->setQuality(Quality::Medium);
    // On a desktop only another window is in front, and the user comes back to what he has left.
    if (!Device::facts().isPhone)
        return;
    SoundController::stopAllChatSounds();
    Keyboard::close();
    MobileGui::stage->setFocus(nullptr);
}
}

void MobileGui::create(const std::shared_ptr<Sprite>& container, Stage* newStage)
{
    shell().container = container;
    stage = newStage;
    // With no keyboard up, the lower edge of the stage is the limit.
    softKeyboardYPosition = stage->height();
    // Before the managers': they ask whether the app is active.
    Application::onActivate().add(&onActivate);
    Application::onDeactivate().add(&onDeactivate);
    StartUp::startManagers(stage);
    Loop::add(&countFrames);
    stage->onKeyDown().add(&onKeyDown);
}

const ScreenClass* MobileGui::mainScreenClass() { return centerScreen ? centerScreen->currentScreenClass() : nullptr; }

// Before the layers stand, backScreen becomes null and backScreenData keeps what it had.
void MobileGui::setBackToMainScreen(ScreenData& data)
{
    data.backScreen = mainScreenClass();
    if (const auto screen = centerScreen ? centerScreen->currentScreen() : nullptr)
        data.backScreenData = screen->data();
}

void MobileGui::whenMainScreenStands(const Answer<>& goOn)
{
    // Asks again later until no change is under way. The lambda holds its own copy of goOn, so the
    // caller's may be gone by then. Call it once the layers stand, for centerScreen isn't checked.
    if (centerScreen->busy())
        Delayed::answer(1, [goOn] { whenMainScreenStands(goOn); });
    else
        goOn();
}

void MobileGui::changeMainScreen(const ScreenClass& screen, const std::shared_ptr<ScreenData>& data, int direction)
{
    // True means the call manager has taken the change over: nothing is stored, closed or shown
    // here.
    if (CallManager::postpone(screen, data))
        return;
    // Stored even before the layers stand. The payments screen is stored with a connection only;
    // without one the earlier choice remains for the next start.
    if (screen == Screens::RootScreen || (screen == Screens::PaymentsScreen && NetworkManager::isConnected()))
        Store::save(QLatin1String(Store::VAR_SCREEN), screen.name());
    // Before the layers stand nobody shows it.
    if (!centerScreen)
        return;
    log("onMainScreenChangeInvoke", QLatin1String(""));
    // The new screen would come unseen below them.
    Overlays::uncoverAll();
    // The screens slide past each other at their full height.
    if (Keyboard::height() > 0) {
        Keyboard::closeAtOnce();
        // Laid out again at once, so the new screen is measured without the keyboard.
        layOut();
    }
    // Read before the flag is overwritten: it tells entering the payments area from moving about
    // in it, and below decides where a refused change ends.
    const bool wasInside = PayManager::isInsidePaymentsScreenNow();
    const bool goesInside = screen.isA(Screens::PaymentsArea);
    PayManager::setInsidePaymentsScreenNow(goesInside);
    // The others are pages of one account, and lead on from there without another choice.
    if (goesInside && !wasInside && screen != Screens::PaymentsScreen)
        PayAPIManager::returnToAccount();
    if (goesInside)
        QuestionsManager::setInOut(false);
    // Stays as it is while the way back still passes a channel; null data leads to none and resets
    // it.
    if (!leadsToChannel(data.get()))
        ChannelsManager::setInOut(false);
    if (NetworkManager::isConnected() || !goesInside) {
        centerScreen->show(&screen, data, direction);
        return;
    }
    // Reached just for a payments screen without a connection. From an ordinary screen the user
    // gets the alert and stays where he is; from inside payments, in a call or with no screen at
    // all he goes to the root.
    DialogManager::alert({.title = Lang::textAlert, .text = Lang::alertCantOpenPayment});
    // Takes back the value set above, since no payments screen is going to show.
    PayManager::setInsidePaymentsScreenNow(false);
    // The screen of a call that has ended leads nowhere.
    if (wasInside || CallManager::isActive() || !hasMainScreen())
        centerScreen->show(&Screens::RootScreen);
}

void MobileGui::uncoverMainScreen()
{
    Overlays::uncoverAll();
    // A new user is to see it to its end.
    const bool isIntroduction = serviceScreen && serviceScreen->currentScreenClass() == &Screens::AppIntroScreen;
    // The introduction is spared here; showChatScreen() closes it itself before it calls this.
    if (ServiceScreenManager::hasOpenedDialog && !isIntroduction)
        ServiceScreenManager::closeView();
    if (dialogShowed)
        DialogManager::closeDialog();
    Overlays::closeAll();
}

void MobileGui::showChatScreen(const std::shared_ptr<ChatScreenData>& data, int direction)
{
    if (!data)
        return;
    // The user may have chosen it above all of it, the introduction too.
    if (ServiceScreenManager::hasOpenedDialog)
        ServiceScreenManager::closeView();
    uncoverMainScreen();
    const auto open = ChatManager::getCurrentChat();
    // Empty for other kinds of chat, which then go on without asking for settings.
    const QString target = data->type == ChatScreenType::Chat ? data->targetUid() : QString();
    // With chat A open and B wanted, A is closed first; open itself keeps its value, so B's
    // settings are still asked for below. With A wanted again nothing is closed.
    if (open && open->uid() != target)
        ChatManager::closeChat();
    if (!open || target.isEmpty() || data->settings) {
        changeMainScreen(Screens::ChatScreen, data, direction);
        return;
    }
    // The change waits for the answer. The lambda copies the pointer to data, which keeps it alive
    // until then.
    ChatManager::getChatSettingsModel(target, [=](const std::shared_ptr<ChatSettingsModel>& settings) {
        data->settings = settings;
        changeMainScreen(Screens::ChatScreen, data, direction);
    });
}

bool MobileGui::isMainLayerCovered()
{
    return dialogShowed || ServiceScreenManager::hasOpenedDialog || Overlays::isOpen(Overlays::ImageViewer)
        || Overlays::coverAll();
}

void MobileGui::setSoftKeyboardY(double y) { softKeyboardYPosition = y; }

void MobileGui::setCurrentOrientation(const QString& name) { currentOrientation = name; }

void MobileGui::askToQuit()
{
    // Quit stands first and so answers as 1; Cancel and other answers leave the app running.
    DialogManager::alert({
        .title = Lang::textWarning,
        .text = Lang::areYouSureQuitApplication,
        .buttons = {Lang::textQuit, Lang::textCancel},
        .callback = &onQuitDialogCallback,
    });
}

void MobileGui::onQuitDialogCallback(int button)
{
    if (button == 1)
        Application::exit();
}
