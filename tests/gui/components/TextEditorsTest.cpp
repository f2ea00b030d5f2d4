/*
 * Types into a title editor and a search bar through simulated taps and keys, and checks the text
 * they keep and the changes they report. A shared owner object counts the title changes and
 * collects the searches. The title saves some frames after the field is left, so the tests let
 * frames pass before they judge.
 */
#include "gui/components/SearchBar.h"
#include "gui/components/textEditors/TitleTextEditor.h"
#include "langs/Lang.h"
#include "platform/TextField.h"
#include "support/StageTest.h"

#include <QInputMethodEvent>

class TextEditorsTest : public StageTest {
protected:
    class Owner : public Object {
    public:
        void onChanged() { ++changes; }
        void onSearch(const std::shared_ptr<SearchBar>& bar) { searches += bar->text(); }
        int changes = 0;
        QStringList searches {};
    };

    std::shared_ptr<TitleTextEditor> addTitle()
    {
        auto title = make<TitleTextEditor>();
        // Bound before the value is set, so the counts in the tests also show that a value set
        // from code is not reported.
        title->S_CHANGED.add(bind<&Owner::onChanged>(owner.get()));
        title->setValue("Old boys");
        title->draw(width);
        title->activate();
        stage().addChild(title);
        return title;
    }

    // The pencil and the tick lie at the same place.
    void tapButton() { tap(width - 12, 28); }
    // Touches an empty place far below the title.
    void leave() { tap(100, 500); }

    static constexpr double width = 400;
    const std::shared_ptr<Owner> owner = make<Owner>();
};

TEST_F(TextEditorsTest, titleTellsARealChangeOnce)
{
    const auto title = addTitle();
    tapButton();
    type("New boys");
    tapButton();
    EXPECT_EQ(title->value(), "New boys") << "typing replaced the whole title";
    EXPECT_EQ(owner->changes, 1);
    frames(40);
    // A tap on the text opens the editor just as the pencil does. The same words typed again are
    // no change, so the count stays at one.
    tap("New boys");
    type("New boys");
    leave();
    frames(40);
    EXPECT_EQ(owner->changes, 1);
}

TEST_F(TextEditorsTest, whoPressesTheTickForLongHasNotLeft)
{
    const auto title = addTitle();
    tapButton();
    type("New boys");
    press(width - 12, 28);
    // Long enough to be more than a tap, yet the title must be saved once and not be taken for
    // left beforehand.
    seconds(0.7);
    release(width - 12, 28);
    frames(40);
    EXPECT_EQ(title->value(), "New boys");
    EXPECT_EQ(owner->changes, 1);
}

TEST_F(TextEditorsTest, titleIsNeverEmpty)
{
    const auto title = addTitle();
    tap("Old boys");
    pressKey("backspace");
    leave();
    frames(20);
    // Still empty while the leaving is under way; the old title comes back only within the next 20
    // frames.
    EXPECT_EQ(title->value(), "");
    frames(20);
    EXPECT_EQ(title->value(), "Old boys");
    EXPECT_EQ(owner->changes, 0);
}

TEST_F(TextEditorsTest, titleIsSavedUnderADialogThatOpens)
{
    const auto title = addTitle();
    // The first round is saved although the editor is deactivated while in use; the second leaves
    // nothing to save, so the title stays and no change is told.
    for (const char* typed : {"New boys", ""}) {
        tapButton();
        pressKey("backspace");
        type(typed);
        title->deactivate();
        frames(40);
        EXPECT_EQ(title->value(), "New boys") << typed;
        title->activate();
    }
    EXPECT_EQ(owner->changes, 1);
}

TEST_F(TextEditorsTest, promptStaysWhereNothingWasTyped)
{
    const auto title = addTitle();
    title->setPrompt("Channel title");
    title->setValue("");
    EXPECT_TRUE(sees("Channel title"));
    tap("Channel title");
    EXPECT_FALSE(sees("Channel title"));
    leave();
    frames(40);
    EXPECT_TRUE(sees("Channel title"));
    EXPECT_EQ(owner->changes, 0);
}

TEST_F(TextEditorsTest, whoComesBackToTheTitleLosesNothing)
{
    const auto title = addTitle();
    tap("Old boys");
    type("New");
    leave();
    // Comes back before the leaving has been completed, so nothing is reported until the field is
    // left for good.
    tap("New");
    frames(40);
    EXPECT_EQ(owner->changes, 0);
    leave();
    frames(40);
    EXPECT_EQ(owner->changes, 1);
}

TEST_F(TextEditorsTest, searchBar)
{
    const auto bar = make<SearchBar>();
    SearchBar::S_CHANGED.add(bind<&Owner::onSearch>(owner.get()));
    stage().addChild(bar->view());
    bar->setSize(width, 60);
    bar->activate();
    EXPECT_FALSE(bar->inSearchState());
    EXPECT_FALSE(sees(Lang::textSearch));

    tap(width - 30, 30);
    EXPECT_TRUE(bar->inSearchState() && sees(Lang::textSearch));
    // The word is only being composed and not yet entered, but the prompt has to make way for it
    // and return when it is withdrawn.
    stage().focus()->compose(QInputMethodEvent("An", {}));
    EXPECT_FALSE(sees(Lang::textSearch)) << "the keyboard holds the word back";
    stage().focus()->compose(QInputMethodEvent("", {}));
    EXPECT_TRUE(sees(Lang::textSearch));
    type("An");
    EXPECT_FALSE(sees(Lang::textSearch));
    tap(width - 30, 30); // clears
    type("B");
    tap(30, 30); // back
    EXPECT_FALSE(bar->inSearchState());
    type("x");
    // In order: opening, the composed word, its withdrawal, the two typed letters, the clearing,
    // "B" and the way back. The "x" typed after that reaches nobody.
    EXPECT_EQ(owner->searches, (QStringList {"", "An", "", "A", "An", "", "B", ""}));

    bar->view()->setVisible(false);
    EXPECT_EQ(bar->getIconWidth(), 0);
    // The signal is static and outlives this test, so the owner has to be taken off it.
    SearchBar::S_CHANGED.remove(bind<&Owner::onSearch>(owner.get()));
    bar->dispose();
}
