/*
 * Runs the whole shell, from Main down to its layers, on a test stage and checks which layer is
 * active, painted, darkened or closed as screens, dialogs, the viewer and links come and go. A
 * test first sets its pose, network and link, then calls start() or startSignedIn(), and after
 * that works through the static managers and the stage. TestScreen stands in for chosen screens,
 * so that size, activation and back keys can be read from it. Opening, closing and fading take
 * frames, hence the waits between an action and its check; where there is no wait, the effect has
 * to be immediate.
 */
#include "support/StageTest.h"

#include "Config.h"
#include "Main.h"
#include "MobileGui.h"
#include "gui/input/Input.h"
#include "gui/lightbox/LightBox.h"
#include "platform/Device.h"
#include "platform/Reachability.h"
#include "screens/base/FullscreenTextEditor.h"
#include "screens/base/ScreenFactory.h"
#include "screens/base/ScreenManager.h"
#include "sys/auth/Auth.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/echo/EchoParser.h"
#include "sys/echo/echo.h"
#include "sys/notificationManager/InnerNotificationManager.h"
#include "sys/payments/PayManager.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/store/Store.h"
#include "type/Screens.h"

namespace {
// startSignedIn() stores this beside the key, and both hold the same authKey.
constexpr const char* profile
    = R"({"authKey":"abc","profile":{"uid":"u1","username":"ann","name":"Ann","phone":41791234567}})";

// A screen with a line to type into, which counts the back keys that reach it.
class TestScreen : public BaseScreen {
public:
    // The base is not called, so a back key that arrives here is counted and the screen stays
    // open. Tests can therefore press it and still ask service() for the count.
    void onBack() override { ++backs; }
    void activateScreen() override
    {
        BaseScreen::activateScreen();
        input->activate();
    }
    void deactivateScreen() override
    {
        BaseScreen::deactivateScreen();
        input->deactivate();
    }
    QSize size() const { return {_width, _height}; }

    int backs = 0;
    std::shared_ptr<Input> input = make<Input>();

protected:
    void createView() override
    {
        BaseScreen::createView();
        input->setParams("Type here", Input::MODE_INPUT);
        _view->addChild(input->view());
    }
    // Just the width follows the screen; createView() has already placed the line in the view.
    void drawView() override { input->setWidth(_width); }
};

// No server answers: the app is offline from its first frame on.
class ShellTest : public StageTest {
protected:
    // Has to happen before any of these screens is opened, since the factory then makes a
    // TestScreen for them. Classes not named here, such as RootScreen, are not replaced, and
    // casting one of those to TestScreen gives null.
    ShellTest()
    {
        for (const ScreenClass* screen :
            {&Screens::PaymentsScreen, &Screens::GiftInfoScreen, &Screens::CreateGiftPopup})
            ScreenFactory::add(*screen, &ScreenFactory::makerOf<TestScreen>);
    }

    // Whatever shapes the start, such as pose(), the network or opensWith, must be set before this
    // call. It returns once the first screen stands and its change is over, so tests may use
    // centerScreen right away.
    void start()
    {
        m_main = make<Main>(&stage());
        // The link is handed over before the first frame has run, as when the app is launched by
        // it.
        if (!opensWith.isEmpty())
            Application::onInvoke().call("openUrl", {opensWith});
        ASSERT_TRUE(untilTrue([] {
            // The order matters: centerScreen is null until the layers are built, and asking it
            // for its screen before that would go through a null pointer.
            return MobileGui::centerScreen && MobileGui::centerScreen->currentScreen()
                && !MobileGui::centerScreen->busy();
        }));
    }
    // Key, profile and last screen have to be in place before Main is made, because the start
    // reads them. lastScreen is the name of a screen class, such as "PaymentsScreen".
    void startSignedIn(const QString& lastScreen)
    {
        Auth::setItem("mv_tandem_authKey", "abc");
        Auth::setItem("mv_tandem_profile", profile);
        bool stored = false;
        Store::save(Store::VAR_SCREEN, lastScreen, [&stored] { stored = true; });
        // Saving reports back later through the callback. Waiting for it makes sure that the start
        // finds the name, and that the callback has run while the local flag it refers to still
        // exists.
        ASSERT_TRUE(untilTrue([&stored] { return stored; }));
        start();
    }
    // Null when no service screen is open or when it is not a TestScreen; the test of the ended
    // session relies on the first case.
    static std::shared_ptr<TestScreen> service()
    {
        return std::dynamic_pointer_cast<TestScreen>(MobileGui::serviceScreen->currentScreen());
    }
    static QString mainScreen() { return MobileGui::centerScreen->currentScreenClass()->name(); }
    // The layers, bottom to top: main, viewer, service, dialogs; the dark ground is the lowest in its own.
    double darknessUnder(int layer)
    {
        const auto box = this->layer(layer);
        // A ground is there when the layer has exactly two children, the ground below and the
        // content above it. With another count, or with a hidden ground, the result is a plain 0,
        // which is why tests may compare it with EXPECT_EQ.
        const auto ground = box->childCount() == 2 ? box->childAt(0) : nullptr;
        return ground && ground->visible() ? ground->alpha() : 0;
    }
    // The number is the position among Main's children, so the constants below have to change
    // along with the order in which Main adds its layers.
    std::shared_ptr<Sprite> layer(int number) { return std::dynamic_pointer_cast<Sprite>(m_main->childAt(number)); }
    bool isPainted(int layer) { return m_main->childAt(layer)->visible(); }
    static constexpr int mainLayer = 0;
    static constexpr int serviceLayer = 2;
    static constexpr int dialogLayer = 3;

    QString opensWith {}; // a link
    // Empty until start(). As a member of the derived class it is destroyed before the members of
    // StageTest.
    std::shared_ptr<Main> m_main {};
};
}

TEST_F(ShellTest, theLayersStandOnTheTwelfthFrame)
{
    m_main = make<Main>(&stage());
    frames(11);
    EXPECT_FALSE(MobileGui::centerScreen);
    // There is no layer yet to hold this alert. It must do no harm and must not keep the later one
    // from being shown.
    DialogManager::alert({.text = "Too early"});
    frames(1);
    ASSERT_TRUE(MobileGui::centerScreen);
    DialogManager::alert({.text = "In time"});
    frames(2);
    EXPECT_TRUE(sees("In time"));
}

TEST_F(ShellTest, startsWhereTheUserLeft)
{
    startSignedIn("PaymentsScreen");
    EXPECT_EQ(mainScreen(), "PaymentsScreen");
    EXPECT_TRUE(PayManager::isInsidePaymentsScreenNow());
    // Offline one may not go on within the payments.
    MobileGui::changeMainScreen(Screens::PaymentsScreen);
    seconds(1);
    EXPECT_EQ(mainScreen(), "RootScreen");
    EXPECT_FALSE(PayManager::isInsidePaymentsScreenNow());
    // The refused change ends on the root screen, with a dialog over it.
    EXPECT_TRUE(DialogManager::hasOpenedDialog);
}

TEST_F(ShellTest, whatCouldNotBeOpenedIsNoScreenToStartWith)
{
    startSignedIn("RootScreen");
    seconds(1);
    MobileGui::changeMainScreen(Screens::PaymentsScreen);
    EXPECT_TRUE(until("without an internet connection"));
    // A default QJsonValue is null, so anything else shows that the callback has brought a value.
    QJsonValue stored {};
    Store::load(Store::VAR_SCREEN, [&stored](const QJsonValue& value) { stored = value; });
    EXPECT_TRUE(untilTrue([&stored] { return !stored.isNull(); }));
    EXPECT_EQ(stored, "RootScreen");
}

TEST_F(ShellTest, aLinkThatLeadsNowhereStillOpensTheApp)
{
    pose("android");
    Reachability::setNetwork(false);
    opensWith = "morvane://payments";
    // The link is already set, so it is handed over within this call and competes with the stored
    // screen.
    startSignedIn("RootScreen");
    EXPECT_EQ(mainScreen(), "RootScreen") << "without a network there are no payments";
    EXPECT_TRUE(DialogManager::hasOpenedDialog);
}

TEST_F(ShellTest, aTurnedPhoneHasAnotherKeyboard)
{
    pose("ios", 458, {1125, 2436});
    startSignedIn("RootScreen");
    ServiceScreenManager::showScreen(ServiceScreenManager::TYPE_SCREEN, Screens::GiftInfoScreen);
    seconds(1);
    service()->input->setFocus();
    stage().setKeyboardHeight(900);
    seconds(0.5);
    // The keyboard takes its height from the screen: 2436 - 900 = 1536. After the turn the new
    // height and the new keyboard count, 1125 - 500 = 625.
    EXPECT_EQ(service()->size(), QSize(1125, 1536));
    stage().resize({2436, 1125});
    stage().setOrientation("rotatedLeft");
    stage().setKeyboardHeight(500);
    seconds(0.5);
    EXPECT_EQ(service()->size(), QSize(2436, 625));
}

TEST_F(ShellTest, whatLiesBelowADialogTurnsWithThePhone)
{
    pose("android", 480, {1080, 1920});
    startSignedIn("PaymentsScreen");
    const auto below = std::dynamic_pointer_cast<TestScreen>(MobileGui::centerScreen->currentScreen());
    ASSERT_TRUE(below);
    DialogManager::alert({.text = "Above it"});
    seconds(0.5);
    stage().resize({1920, 1080});
    // No frame runs between the turn and this check, so the screen below has to be resized within
    // the call itself.
    EXPECT_EQ(below->size(), QSize(1920, 1080));
}

TEST_F(ShellTest, theDarkGroundTurnsWhileItFades)
{
    pose("android", 480, {1080, 1920});
    start();
    DialogManager::alert({.text = "Above it"});
    seconds(0.5);
    DialogManager::closeDialog();
    frames();
    stage().resize({1920, 1080});
    // Closing has begun but the ground is still fading, so it is still child 0 and must cover the
    // new width.
    EXPECT_EQ(layer(dialogLayer)->childAt(0)->width(), 1920);
}

TEST_F(ShellTest, theBackKeyTakesTheTopmostThingFirst)
{
    pose("android", 480, {1080, 1920});
    startSignedIn("RootScreen");
    ServiceScreenManager::showScreen(ServiceScreenManager::TYPE_SCREEN, Screens::GiftInfoScreen);
    seconds(1);
    DialogManager::alert({.text = "Above it"});
    seconds(0.5);
    // On the phone the enter key leaves the alert alone; the desktop test expects the opposite.
    pressKey("enter");
    EXPECT_TRUE(DialogManager::hasOpenedDialog);
    pressKey("back");
    seconds(0.5);
    EXPECT_FALSE(sees("Above it"));

    service()->input->setFocus();
    stage().setKeyboardHeight(600);
    seconds(0.5);
    EXPECT_EQ(service()->size(), QSize(1080, 1320));
    pressKey("back");
    // The back key was spent on the focused line. The test takes the keyboard's height away
    // itself, and the screen grows from 1320 back to 1920 without having counted a back key.
    stage().setKeyboardHeight(0);
    seconds(0.5);
    EXPECT_EQ(service()->size(), QSize(1080, 1920));
    EXPECT_EQ(service()->backs, 0);
    pressKey("back");
    EXPECT_EQ(service()->backs, 1);

    ServiceScreenManager::closeView();
    int reached = 0;
    // With dialog, keyboard and service screen gone, the key gets through to this signal.
    MobileGui::S_BACK_PRESSED.add(bound(m_main.get(), [&reached] { ++reached; }));
    pressKey("back");
    EXPECT_EQ(reached, 1);
}

TEST_F(ShellTest, aDesktopsKeysAnswerDialogs)
{
    start();
    QStringList answers;
    // Notes the button's number followed by the text, so button 1 with "secret" becomes "1secret".
    const auto note = [&answers](int button, const QString& text) { answers += QString::number(button) + text; };
    // The first pause lets the dialog open before the key comes, the second lets its answer
    // arrive.
    const auto press = [this](const char* key) {
        seconds(0.5);
        pressKey(key);
        seconds(0.5);
    };
    DialogManager::alert({.text = "It is late", .callback = note});
    press("enter");
    DialogManager::alert({.text = "Pay?", .buttons = {"Pay", "Cancel"}, .callback = note});
    press("enter");
    // Enter has answered the alert with its single button, but not the one with two, so there is
    // still one entry.
    EXPECT_EQ(answers, QStringList {"1"}) << "a button may pay";
    press("escape");
    DialogManager::showPayPass(note);
    // The field is empty, so this enter must give no answer; the list below has one entry for the
    // pass, made after the typing.
    press("enter");
    type("secret");
    press("enter");
    // The extra parentheses keep the macro from taking the commas of the list as its own.
    EXPECT_EQ(answers, (QStringList {"1", "0", "1secret"}));
    EXPECT_FALSE(DialogManager::hasOpenedDialog);

    ServiceScreenManager::showScreen(ServiceScreenManager::TYPE_DIALOG, Screens::CreateGiftPopup);
    press("escape");
    EXPECT_EQ(service()->backs, 1);
}

TEST_F(ShellTest, theViewerLiesBetweenTheMainScreenAndDialogs)
{
    startSignedIn("RootScreen");
    // Asks for the current screen anew at each call, so it does not hold on to one that has been
    // replaced.
    const auto isActive = [] { return MobileGui::centerScreen->currentScreen()->isActivated(); };
    const auto picture = make<ImageBitmapData>("picture", 100, 100, false, 0xFF00FF00);
    ASSERT_TRUE(isActive());
    LightBox::previewBitmap(picture, nullptr, nullptr);
    seconds(1);
    EXPECT_FALSE(isActive());
    DialogManager::alert({.text = "Above it"});
    seconds(0.5);
    pressKey("back");
    seconds(0.5);
    EXPECT_FALSE(sees("Above it"));
    EXPECT_TRUE(LightBox::isShowing());
    // Closing the alert must not wake the main screen while the viewer still covers it.
    EXPECT_FALSE(isActive());
    pressKey("back");
    EXPECT_FALSE(LightBox::isShowing());
    seconds(0.5);
    EXPECT_TRUE(isActive());
}

TEST_F(ShellTest, dialogsWaitForTheComposer)
{
    pose("android", 480, {1080, 1920});
    startSignedIn("RootScreen");
    ServiceScreenManager::showScreen(ServiceScreenManager::TYPE_SCREEN, Screens::GiftInfoScreen);
    seconds(1);
    const auto editor = make<FullscreenTextEditor>();
    editor->editText("Dear Ann", nullptr);
    seconds(1);
    EXPECT_FALSE(service()->isActivated());
    DialogManager::alert({.text = "Nonsense from the server"});
    // Now two dialogs are waiting, the alert and this one; the loop at the end closes them one by
    // one.
    DialogManager::showDialog(Screens::CreateGiftPopup);
    // A service screen comes, but below it.
    ServiceScreenManager::showScreen(ServiceScreenManager::TYPE_SCREEN, Screens::GiftInfoScreen);
    seconds(1);
    EXPECT_FALSE(service()->isActivated());
    type(", I");
    EXPECT_TRUE(sees("Dear Ann, I"));
    EXPECT_FALSE(sees("Nonsense from the server"));

    pressKey("back"); // the keyboard
    EXPECT_TRUE(sees("Dear Ann, I"));
    pressKey("back");
    seconds(1);
    EXPECT_FALSE(sees("Dear Ann, I"));
    EXPECT_TRUE(sees("Nonsense from the server"));
    // The service screen must stay inactive with two dialogs left and with one, and wake after the
    // second back key. That key closes the popup although TestScreen does nothing but count it, so
    // here the closing is not left to the screen.
    for (int dialogs = 2; dialogs > 0; --dialogs) {
        EXPECT_FALSE(service()->isActivated());
        pressKey("back");
        seconds(1);
    }
    EXPECT_TRUE(service()->isActivated());
}

TEST_F(ShellTest, aLinkClosesWhatWouldLieAboveItsScreen)
{
    startSignedIn("RootScreen");
    ScreenFactory::add(Screens::AppIntroScreen, &ScreenFactory::makerOf<TestScreen>);
    const auto picture = make<ImageBitmapData>("picture", 100, 100, false, 0xFF00FF00);
    // The list holds addresses, so the comparison below tells which round it is: the gift screen
    // has to be closed by the link, the intro has to stay. The viewer goes in both rounds.
    for (const ScreenClass* above : {&Screens::GiftInfoScreen, &Screens::AppIntroScreen}) {
        LightBox::previewBitmap(picture, nullptr, nullptr);
        ServiceScreenManager::showScreen(ServiceScreenManager::TYPE_SCREEN, *above);
        seconds(1);
        Application::onInvoke().call("openUrl", {"morvane://payments"});
        seconds(1);
        EXPECT_FALSE(LightBox::isShowing());
        EXPECT_EQ(ServiceScreenManager::hasOpenedDialog, above == &Screens::AppIntroScreen) << "a new user sees it all";
    }
}

TEST_F(ShellTest, whatLiesBelowIsDarkAndSilent)
{
    pose("android", 480, {1080, 1920});
    startSignedIn("PaymentsScreen");
    ServiceScreenManager::showScreen(ServiceScreenManager::TYPE_DIALOG, Screens::CreateGiftPopup, nullptr, 0.5, 0.7);
    seconds(1);
    EXPECT_NEAR(darknessUnder(serviceLayer), 0.7, 0.01);
    // A margin of 48 on each side: 1080 - 96 = 984 and 1920 - 96 = 1824. The next line checks the
    // same margin from the upper left corner.
    EXPECT_EQ(service()->size(), QSize(984, 1824));
    EXPECT_EQ(service()->view()->toStage({0, 0}), QPointF(48, 48));
    EXPECT_TRUE(service()->isActivated());
    EXPECT_FALSE(MobileGui::centerScreen->currentScreen()->isActivated());

    DialogManager::showDialog(Screens::GiftInfoScreen, nullptr, 1);
    seconds(0.5);
    EXPECT_NEAR(darknessUnder(dialogLayer), 1, 0.01);
    EXPECT_FALSE(service()->isActivated());
    // A ground of full darkness hides everything below, so those layers need no painting.
    EXPECT_FALSE(isPainted(mainLayer) || isPainted(serviceLayer));
    // The size changes while the lower layers are not painted; the end of the test checks that the
    // main screen has caught up.
    stage().resize({1080, 1600});

    DialogManager::closeDialog();
    // Checked without a frame in between: the lower layers have to be back as the fading starts,
    // or there would be nothing to see through it.
    EXPECT_TRUE(isPainted(mainLayer) && isPainted(serviceLayer));
    seconds(0.5);
    // The stage is now 1600 high instead of 1920, and the ground has gone from 0.7 to 0.5, the
    // other number given to showScreen.
    EXPECT_NEAR(darknessUnder(serviceLayer), 0.5, 0.01);
    EXPECT_TRUE(service()->isActivated());

    ServiceScreenManager::closeView();
    seconds(0.5);
    EXPECT_EQ(darknessUnder(serviceLayer), 0);
    const auto below = std::dynamic_pointer_cast<TestScreen>(MobileGui::centerScreen->currentScreen());
    EXPECT_TRUE(below->isActivated());
    EXPECT_EQ(below->size(), QSize(1080, 1600)) << "it has missed the change of size";
}

TEST_F(ShellTest, aDialogMayOpenTheNextOneWhileItCloses)
{
    start();
    DialogManager::alert({.text = "First", .callback = [](int button) {
                              // The back key answers with 0. The second alert is opened from
                              // within this callback, while the first is still closing, and the
                              // end of the first must not take the second or its ground away.
                              EXPECT_EQ(button, 0);
                              DialogManager::alert({.text = "Second"});
                          }});
    seconds(0.5);
    pressKey("back");
    seconds(0.5);
    EXPECT_TRUE(sees("Second"));
    EXPECT_NEAR(darknessUnder(dialogLayer), 0.5, 0.01);
    pressKey("back");
    seconds(0.5);
    EXPECT_FALSE(DialogManager::hasOpenedDialog);
    EXPECT_EQ(darknessUnder(dialogLayer), 0);
}

TEST_F(ShellTest, nothingOfASessionOutlivesIt)
{
    startSignedIn("RootScreen");
    // Holding the screen keeps the object alive after it has been replaced, so that it can still
    // be asked whether it was disposed.
    const auto home = MobileGui::centerScreen->currentScreen();
    ServiceScreenManager::showScreen(ServiceScreenManager::TYPE_SCREEN, Screens::GiftInfoScreen);
    DialogManager::alert({.text = "Still open"});
    // Passed along with both messages; it fails the test if it is ever called, even after the
    // session has ended.
    const auto tap = [] { ADD_FAILURE() << "its chat is not this user's"; };
    for (const char* news : {"First news", "Second news"})
        InnerNotificationManager::pushNewMessageNotification(news, tap);
    seconds(1);
    EXPECT_TRUE(sees("First news"));
    // The server has ended it: the alert that says so can only be answered.
    Auth::setExpired(true);
    pressKey("back");
    EXPECT_TRUE(DialogManager::hasOpenedDialog);

    Auth::clearAuthorization("");
    // The name alone is not enough, as the change to the sign-in screen may still be running.
    ASSERT_TRUE(untilTrue([] { return mainScreen() == "AuthScreen" && !MobileGui::centerScreen->busy(); }));
    EXPECT_TRUE(home->isDisposed());
    EXPECT_FALSE(service());
    EXPECT_FALSE(sees("Still open") || sees("First news") || sees("Second news"));
    EXPECT_TRUE(MobileGui::centerScreen->currentScreen()->isActivated());
}

TEST_F(ShellTest, restsInTheBackground)
{
    pose("android");
    startSignedIn("RootScreen");
    Application::onDeactivate().call();
    EXPECT_FALSE(MobileGui::isActive);
    EXPECT_EQ(stage().quality(), Quality::Medium);
    // Lowered by hand, so that the 60 below can come from nothing but the activation.
    stage().setFrameRate(10);
    Application::onActivate().call();
    EXPECT_TRUE(MobileGui::isActive);
    EXPECT_EQ(stage().quality(), Quality::Low);
    EXPECT_EQ(stage().frameRate(), 60);
    stage().setOrientation("rotatedLeft");
    EXPECT_EQ(MobileGui::currentOrientation, "rotatedLeft");
}

TEST_F(ShellTest, anUncaughtErrorBecomesAReportAndTheAppRunsOn)
{
    // Set before the errors are raised, since this test causes them on purpose.
    errorsExpected = true;
    startSignedIn("RootScreen");
    Application::raise("", 2032);
    EXPECT_TRUE(EchoParser::stock().contains("ERR{color} | Main | onGlobalerror |  error: 2032 |"));
    frames(2);
    // Error 2032 leaves its line in the stock, but two frames later no report has taken it away.
    // The exception thrown next does cause one, and the older line goes with it.
    EXPECT_TRUE(EchoParser::stock().contains("2032")) << "the network's own errors are no reason for a report";
    Application::guarded([] { throw std::runtime_error("out of cheese"); });
    frames(2);
    EXPECT_FALSE(EchoParser::stock().contains("2032")) << "the lines have left with the report";
    EXPECT_EQ(mainScreen(), "RootScreen");
}
