/*
 * Checks how the screen manager replaces, keeps, queues and wakes its screens. Small test screens
 * write each call they get into a shared story, and told() returns that story and empties it, so a
 * test reads just what happened since its last look. A change takes time: seconds(0.5) lets a
 * slide end, while a few frames() stop in the middle of it.
 */
#include "support/StageTest.h"

#include "MobileGui.h"
#include "screens/base/ScreenFactory.h"
#include "screens/base/ScreenManager.h"
#include "type/Screens.h"

namespace {
constexpr ScreenClass keptClass {"KeptScreen", &Screens::BaseScreen};
constexpr ScreenClass otherClass {"OtherScreen", &Screens::BaseScreen};
constexpr ScreenClass popupClass {"PopupScreen", &Screens::PopupDialogBase};

QStringList story;

class NamedData : public ScreenData {
public:
    explicit NamedData(QString name)
        : name(std::move(name))
    {
    }
    // Tells the manager whether a request means the screen already on show: the same class with
    // the same name does, another name doesn't.
    QString identity() const override { return name; }
    QString name;
};

// The kind gives the letter in the story, and keeps decides whether the screen outlives its
// replacement.
template <const ScreenClass& kind, bool keeps> class TestScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override
    {
        BaseScreen::initScreen(data);
        _params.doDisposeAfterClose = !keeps;
        tell("init");
    }
    void onHide() override { tell("hide"); }
    void onBack() override { tell("back"); }
    void activateScreen() override
    {
        BaseScreen::activateScreen();
        tell("on");
    }
    void dispose() override
    {
        // The flag is not yet set at the first call, so a repeated dispose adds no second "end".
        if (!_isDisposing)
            tell("end");
        BaseScreen::dispose();
    }

protected:
    void drawView() override {}

private:
    static void tell(const char* what) { story += kind.name().left(1) + ' ' + what; }
};

constinit Signal<> partEnded {"partEnded"};

class ScreenOfParts : public BaseScreen {
public:
    int heard = 0;

protected:
    void createView() override
    {
        BaseScreen::createView();
        hear<partEnded>(bind<&ScreenOfParts::onPartEnd>(this));
    }
    void clearView() override
    {
        // Acts as a part that reports its own end while the screen is being cleared. By then the
        // screen must have stopped listening.
        partEnded.invoke();
        BaseScreen::clearView();
    }
    void drawView() override {}

private:
    void onPartEnd() { ++heard; }
};

class ScreenManagerTest : public StageTest {
protected:
    ScreenManagerTest()
    {
        ScreenFactory::add(keptClass, &ScreenFactory::makerOf<TestScreen<keptClass, true>>);
        ScreenFactory::add(otherClass, &ScreenFactory::makerOf<TestScreen<otherClass, false>>);
        ScreenFactory::add(popupClass, &ScreenFactory::makerOf<TestScreen<popupClass, false>>);
        MobileGui::stage = &stage();
        manager = make<ScreenManager>("Test");
        manager->setSize(300, 400);
        stage().addChild(manager->view());
    }
    // The pointer is static and the stage belongs to the base class, so it is reset here, before
    // the base is destroyed.
    ~ScreenManagerTest() override { MobileGui::stage = nullptr; }

    QString told()
    {
        const QString all = story.join(", ");
        story.clear();
        return all;
    }

    std::shared_ptr<ScreenManager> manager {};
};
}

TEST_F(ScreenManagerTest, keepsOrEndsWhatIsReplaced)
{
    manager->show(&keptClass);
    seconds(0.5);
    EXPECT_EQ(told(), "K init, K on");
    manager->show(&otherClass);
    seconds(0.5);
    EXPECT_EQ(told(), "K hide, O init, O on");
    manager->show(&keptClass);
    const auto kept = manager->getScreenByClass(keptClass);
    seconds(0.5);
    // "K init" comes again although the screen is kept: keeping spares it the dispose, not a new
    // initScreen().
    EXPECT_EQ(told(), "O hide, O end, K init, K on");
    EXPECT_EQ(manager->currentScreen(), kept);
    MobileGui::S_BACK_PRESSED.invoke();
    EXPECT_EQ(told(), "K back");
}

TEST_F(ScreenManagerTest, theNewestOfTheWaitingIsShown)
{
    int shown = 0;
    manager->S_COMPLETE_SHOW.add(bound(manager.get(), [&] { ++shown; }));
    manager->show(&keptClass);
    // Three frames leave the first slide running, so both requests below have to wait, and the
    // second pushes out the first.
    frames(3);
    told();
    manager->show(&keptClass);
    manager->show(&otherClass);
    seconds(1);
    EXPECT_EQ(told(), "K on, K hide, O init, O on");
    // Two screens were switched on, but the signal came once: the first gave way to the waiting
    // one without it.
    EXPECT_EQ(shown, 1);
}

TEST_F(ScreenManagerTest, theSameScreenStaysAsItIs)
{
    manager->show(&otherClass, make<NamedData>("c1"));
    seconds(0.5);
    told();
    manager->show(&otherClass, make<NamedData>("c1"));
    // The screen is only activated again, at once and without a slide, so the manager isn't busy
    // afterwards.
    EXPECT_EQ(told(), "O on");
    EXPECT_FALSE(manager->busy());
    manager->show(&otherClass, make<NamedData>("c2"));
    seconds(0.5);
    EXPECT_EQ(told(), "O hide, O end, O init, O on");
    manager->show(&otherClass);
    manager->show(&otherClass);
    seconds(1);
    EXPECT_TRUE(told().contains("O init, O on, O hide, O end, O init, O on")) << "no data is never the same";
}

TEST_F(ScreenManagerTest, slidesTheNewOverTheOld)
{
    manager->show(&keptClass);
    seconds(0.5);
    manager->show(&otherClass, nullptr, ScreenManager::DIRECTION_LEFT_RIGHT);
    frames(6);
    const auto box = std::dynamic_pointer_cast<Sprite>(manager->view()->childAt(0));
    ASSERT_EQ(box->childCount(), 2);
    // The old screen, at the bottom, moves out to the right while the new one, above it, comes in
    // from the left.
    EXPECT_GT(box->childAt(0)->x(), 0);
    EXPECT_LT(box->childAt(1)->x(), 0);
}

TEST_F(ScreenManagerTest, clearingTakesBackWhatIsOnItsWay)
{
    manager->show(&keptClass);
    manager->show(&otherClass);
    manager->clear();
    // Throws away what was told up to here, so that the check below sees only what might still
    // arrive later.
    told();
    seconds(1);
    EXPECT_EQ(told(), "");
    EXPECT_FALSE(manager->currentScreen());
    manager->show(&otherClass);
    seconds(0.5);
    EXPECT_EQ(told(), "O init, O on");
}

TEST_F(ScreenManagerTest, onlyAnOpenDialogHearsOfItsClosing)
{
    manager->show(&popupClass);
    seconds(0.5);
    told();
    manager->disposeCurentScreen();
    EXPECT_EQ(told(), "P back, P end");
    manager->show(&popupClass);
    seconds(0.5);
    manager->show(&otherClass);
    told();
    // The dialog is already giving way to its successor, so this call brings no "back", no "end"
    // and no "on".
    manager->disposeCurentScreen();
    seconds(0.5);
    EXPECT_EQ(told(), "");
}

TEST_F(ScreenManagerTest, whatSlidesInUnseenStaysSilent)
{
    manager->show(&keptClass);
    frames(5);
    manager->deactivate();
    seconds(0.5);
    EXPECT_EQ(told(), "K init");
    manager->activate();
    // The second call must change nothing, as the screen is already on.
    manager->activate();
    EXPECT_EQ(told(), "K on");
}

TEST_F(ScreenManagerTest, aScreenUnderADialogWaitsWithItsInput)
{
    // While this is set, a screen slides in but isn't activated. It gets its input only when
    // activate() is called after the dialog has gone.
    MobileGui::dialogShowed = true;
    manager->show(&keptClass);
    seconds(0.5);
    EXPECT_EQ(told(), "K init");
    MobileGui::dialogShowed = false;
    manager->activate();
    EXPECT_EQ(told(), "K on");
}

TEST_F(ScreenManagerTest, aScreenDoesNotHearItsPartsEndWithIt)
{
    const auto screen = make<ScreenOfParts>();
    partEnded.invoke();
    screen->dispose();
    // Heard once, from the call before the dispose. The one sent by clearView() adds nothing.
    EXPECT_EQ(screen->heard, 1);
}
