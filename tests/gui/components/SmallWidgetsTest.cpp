/*
 * Tries a range of small widgets one by one, from avatars and toasts to a spinner, page dots, a
 * layout, a progress bar and a status line. Most tests change the widget, let simulated time pass
 * and then look at its children, its size or the texts on the stage. Some set global state, such
 * as the position of the keyboard or the company id, on which the result depends.
 */
#include "Config.h"
#include "MobileGui.h"
#include "gui/components/CircleAvatar.h"
#include "gui/components/Layout.h"
#include "gui/components/PageSelector.h"
#include "gui/components/PersonAvatar.h"
#include "gui/components/Preloader.h"
#include "gui/components/StatusClip.h"
#include "gui/progress/ProgressNavigator.h"
#include "platform/TextField.h"
#include "support/StageTest.h"
#include "sys/auth/AuthState.h"
#include "sys/softKeyboard/Keyboard.h"
#include "sys/toastMessage/ToastMessage.h"
#include "vo/users/adds/UserBanRavloVO.h"

class SmallWidgetsTest : public StageTest {
protected:
    static std::shared_ptr<Sprite> box(double width, double height)
    {
        auto box = make<Sprite>();
        box->graphics().beginFill(0);
        box->graphics().drawRect(0, 0, width, height);
        return box;
    }
};

TEST_F(SmallWidgetsTest, aMaskShowsNoMarksThatNameWhoHides)
{
    const auto prisoner = make<UserVO>();
    prisoner->setData({{"uid", "u1"}, {"missMV", true}});
    prisoner->setBanRavloVO(make<UserBanRavloVO>());
    const auto parts = [&](IconId icon) {
        // With a plain face the second child carries the marks. The incognito picture must come
        // without it, or the marks would tell who is behind it.
        return PersonAvatar::draw({.radius = 40, .icon = icon, .marksOf = prisoner})->childCount();
    };
    EXPECT_EQ(parts(IconId::None), 2);
    EXPECT_EQ(parts(IconId::IncognitoAvatar), 1);
}

TEST_F(SmallWidgetsTest, toastStaysForFourSecondsUnlessTheNextOneComes)
{
    MobileGui::softKeyboardYPosition = 0;
    ToastMessage::setStage(&stage());
    ToastMessage::display("First");
    seconds(1);
    // An empty text shows nothing and leaves the present toast alone.
    ToastMessage::display("");
    EXPECT_TRUE(sees("First"));
    ToastMessage::display("Second");
    seconds(0.1);
    EXPECT_FALSE(sees("First"));
    // Now 4.4 seconds after the first toast but 3.4 after the second, which shows that the second
    // has its own full time.
    seconds(3.3);
    EXPECT_TRUE(sees("Second"));
    seconds(0.7);
    EXPECT_FALSE(sees("Second"));
    EXPECT_EQ(stage().childCount(), 0);
}

TEST_F(SmallWidgetsTest, toastLiesAboveWhatIsAtTheBottom)
{
    ToastMessage::setStage(&stage());
    const auto bottomOf = [&] {
        ToastMessage::display("Copied");
        // The newest child of the stage is the toast just displayed. With its margin added, the
        // result is the line it stands on.
        const auto toast = stage().childAt(stage().childCount() - 1);
        return int(toast->y() + toast->height()) + Config::DOUBLE_MARGIN();
    };
    MobileGui::softKeyboardYPosition = 0;
    EXPECT_EQ(bottomOf(), stage().height());
    MobileGui::softKeyboardYPosition = 500;
    EXPECT_EQ(bottomOf(), 500);
    pose("ios");
    Keyboard::init();
    const auto field = make<TextField>();
    field->setEditing({.editable = true});
    stage().setFocus(field);
    stage().setKeyboardHeight(int(stage().height()) - 400);
    frames();
    // The position of 500 is still set, but with a field in focus the height of the system
    // keyboard decides.
    EXPECT_EQ(bottomOf(), 400);
}

TEST_F(SmallWidgetsTest, spinnerGrowsTurnsAndShrinksAway)
{
    class Owner : public Object {
    public:
        void onHidden() { ++hidden; }
        int hidden = 0;
    };
    const auto owner = make<Owner>();
    const auto spinner = make<Preloader>();
    stage().addChild(spinner);
    EXPECT_FALSE(spinner->visible());
    const Node& holder = *spinner->childAt(0);
    spinner->show();
    // A second call while the spinner is still growing must not keep it from reaching full size.
    spinner->show(false);
    seconds(0.5);
    EXPECT_EQ(holder.scaleX(), 1);
    EXPECT_GT(holder.rotation(), 0);

    spinner->hide(false, bind<&Owner::onHidden>(owner.get()));
    seconds(0.1);
    // Calls off the hiding under way together with its callback, which is why the count is still
    // zero a second later.
    spinner->show();
    seconds(1);
    EXPECT_EQ(owner->hidden, 0) << "shown again in time";
    spinner->hide(true, bind<&Owner::onHidden>(owner.get()));
    seconds(0.4);
    EXPECT_EQ(owner->hidden, 1);
    EXPECT_TRUE(spinner->isDisposed() && !spinner->parent());
    // Nothing is checked after this: showing a disposed spinner just has to pass.
    spinner->show();
}

TEST_F(SmallWidgetsTest, highlightGoesToTheChosenPage)
{
    const auto dots = make<PageSelector>();
    dots->setData({"a", "b", "c"});
    stage().addChild(dots);
    seconds(0.3);
    dots->select("c");
    // An unknown id leaves the choice at "c".
    dots->select("nowhere");
    seconds(0.3);
    const Node& highlight = *dots->childAt(1);
    // The third dot is two steps from the first, and the step is cut to whole pixels before it is
    // multiplied.
    EXPECT_EQ(highlight.x(), 2 * int(0.36 * Config::FINGER_SIZE()));
    EXPECT_TRUE(highlight.visible() && highlight.alpha() == 1);
    // Without data the highlight goes too, and the choice after it finds nothing to mark.
    dots->setData({});
    dots->select("c");
    EXPECT_EQ(dots->childCount(), 0);
}

TEST_F(SmallWidgetsTest, layoutStacks)
{
    const auto container = make<Sprite>();
    const auto first = box(20, 30);
    const auto second = box(51, 40);
    const auto column = make<Layout>(container, Layout::UP_DOWN, 5, Layout::ALIGN_CENTER);
    column->add(first);
    column->add(second);
    column->setY(10);
    EXPECT_EQ(first->y(), 10);
    EXPECT_EQ(second->y(), 45);
    // Centred within the wider box: (51 - 20) / 2 = 15.5, rounded up.
    EXPECT_EQ(first->x(), 16);
    // Counts from zero and not from the first box: 10 + 30 + 5 + 40.
    EXPECT_EQ(column->height(), 85);
    // The rest moves up to the start, and the flag also takes the box off its parent.
    column->remove(first, true);
    EXPECT_EQ(second->y(), 10);
    EXPECT_EQ(first->parent(), nullptr);

    const auto row = make<Layout>(container, Layout::LEFT_RIGHT, 5, Layout::ALIGN_RIGHT_OR_BOTTOM);
    row->add(first);
    row->add(second, true);
    EXPECT_EQ(first->y() + first->height(), second->y() + second->height());
    EXPECT_EQ(row->width(), 76);
}

TEST_F(SmallWidgetsTest, progressFillsUpToTheStep)
{
    const auto progress = make<ProgressNavigator>();
    progress->setStepsCount(3);
    // Must change nothing, as the widths below are those of three steps.
    progress->setStepsCount(1);
    progress->setSize(401, 50);
    const Node& fill = *progress->childAt(1);
    // Steps count from zero, so the middle one fills 401 / 2, cut to 200. Numbers outside the
    // range are held at the nearest end.
    for (const auto& [step, width] : {std::pair {1, 200}, {2, 401}, {7, 401}, {-1, 0}}) {
        progress->selectStep(step);
        seconds(0.4);
        EXPECT_EQ(fill.width(), width) << step;
    }
    EXPECT_EQ(progress->childAt(4)->x(), 400);
}

TEST_F(SmallWidgetsTest, statusComesAndGoesForThePeopleOfACompany)
{
    const auto status = make<StatusClip>();
    status->setSize(300, 40);
    status->setY(100);
    stage().addChild(status);
    status->show("Updating...");
    seconds(1);
    EXPECT_FALSE(sees("Updating..."));

    // Without a company the status above was not shown at all. The id is global, so it is cleared
    // at the end for the sake of other tests.
    AuthState::get().companyID = "7";
    status->show("Updating...");
    seconds(0.3);
    // Comes after 0.3 seconds, but the text is still seen at 1.7 and gone by 2.4.
    status->hide();
    seconds(1.4);
    EXPECT_TRUE(sees("Updating...")) << "it stays long enough to be read";
    seconds(0.7);
    EXPECT_FALSE(sees("Updating..."));

    status->show("Chats");
    seconds(1);
    // Replaces the text before it and gets its own time, ending between 3.8 and 5 seconds from
    // here.
    status->show("Calls");
    seconds(3.8);
    EXPECT_TRUE(sees("Calls") && !sees("Chats"));
    seconds(1.2);
    EXPECT_FALSE(sees("Calls")) << "it goes by itself";
    status->destroy();
    AuthState::get().companyID.clear();
}

TEST_F(SmallWidgetsTest, bannedUserSitsBehindBars)
{
    const auto user = make<UserVO>();
    user->setBanRavloVO(make<UserBanRavloVO>());
    const auto avatar = make<CircleAvatar>();
    avatar->setData(user, 50);
    frames(2);
    // The single child is the bars, which go with the ban after update() and do not come at all
    // when showJail is off.
    EXPECT_EQ(avatar->childCount(), 1);
    EXPECT_EQ(avatar->width(), 100);
    user->setBanRavloVO(nullptr);
    avatar->update();
    EXPECT_EQ(avatar->childCount(), 0);

    user->setBanRavloVO(make<UserBanRavloVO>());
    avatar->setData(user, 50, {.showJail = false});
    frames(2);
    EXPECT_EQ(avatar->childCount(), 0);
    avatar->dispose();
}
