#include "gui/input/TextComposer.h"

#include "platform/TextField.h"
#include "screens/base/FullscreenTextEditor.h"
#include "support/StageTest.h"

#include <QStringList>
#include <QVariant>

class TextComposerTest : public StageTest {
protected:
    class Owner : public Object {
    public:
        void onComposed(bool ok, const QString& text) { answers += (ok ? "+" : "-") + text; }
        void onEdited(bool ok, const QString& text)
        {
            onComposed(ok, text);
            editor->dispose();
        }
        QStringList answers {};
        std::shared_ptr<FullscreenTextEditor> editor {};
    };

    void SetUp() override
    {
        composer->setSize(int(stage().width()), int(stage().height()));
        stage().addChild(composer);
    }

    void show(const QString& text = {})
    {
        composer->show(bind<&Owner::onComposed>(owner.get()), "Compose message", text);
    }

    // OK is the outer one at the bottom.
    void tapOk() { tap(stage().width() - 45, stage().height() - 45); }
    void tapCancel() { tap(stage().width() - 105, stage().height() - 45); }

    const std::shared_ptr<TextComposer> composer = make<TextComposer>();
    const std::shared_ptr<Owner> owner = make<Owner>();
};

TEST_F(TextComposerTest, textGoesOnWhereItEndedAndComesBack)
{
    show("Hello");
    seconds(2);
    EXPECT_TRUE(sees("Compose message"));
    type(" you");
    tapOk();
    EXPECT_TRUE(sees("Hello you")) << "the owner closes it";
    type("!");
    tapCancel();
    EXPECT_EQ(owner->answers, (QStringList {"+Hello you", "-Hello you!"})) << "the focus outlasts a tap on a button";
    composer->hide(true);
    seconds(1);
    EXPECT_EQ(composer->parent(), nullptr);
    EXPECT_EQ(stage().focus(), nullptr);
}

TEST_F(TextComposerTest, buttonsStandAboveTheKeyboard)
{
    for (const char* platform : {"android", "ios"}) {
        pose(platform);
        const auto onPhone = make<TextComposer>();
        onPhone->setSize(int(stage().width()), int(stage().height()));
        stage().addChild(onPhone);
        onPhone->show(bind<&Owner::onComposed>(owner.get()));
        stage().setKeyboardHeight(int(stage().height() * 0.4));
        seconds(2);
        tap(stage().width() - 60, stage().height() * 0.6 - 60);
        EXPECT_EQ(std::exchange(owner->answers, {}), QStringList {"+"}) << platform;
        onPhone->dispose();
        onPhone->removeFromParent();
    }
}

TEST_F(TextComposerTest, phoneHelpsWithWriting)
{
    pose("android");
    show();
    seconds(1);
    type("hello. how are you?");
    EXPECT_TRUE(sees("Hello. How are you?"));
    EXPECT_EQ(stage().focus()->answer(Qt::ImHints).toInt(), Qt::ImhMultiLine);
}

TEST_F(TextComposerTest, lengthIsLimited)
{
    show(QString(204, 'a'));
    seconds(1);
    type("bcd");
    seconds(1);
    composer->setMaxChars(207);
    type("efg");
    tapOk();
    EXPECT_EQ(owner->answers.value(0).right(4), "abef");
}

TEST_F(TextComposerTest, closedWhileOpeningItStaysClosed)
{
    for (const bool disposes : {false, true}) {
        show();
        seconds(0.2);
        disposes ? composer->dispose() : composer->hide();
        seconds(2);
        EXPECT_EQ(stage().focus(), nullptr);
        stage().addChild(composer);
    }
    show();
    seconds(1);
    EXPECT_FALSE(sees("Compose message")) << "it is disposed";
}

TEST_F(TextComposerTest, editorEndsWithItsAnswer)
{
    composer->removeFromParent();
    const int before = stage().childCount();
    for (const bool ok : {true, false}) {
        owner->editor = make<FullscreenTextEditor>();
        owner->editor->editText("Hi", bind<&Owner::onEdited>(owner.get()));
        seconds(2);
        ok ? tapOk() : tapCancel();
        frames(2);
        EXPECT_EQ(stage().childCount(), before);
    }
    EXPECT_EQ(owner->answers, (QStringList {"+Hi", "-"}));
}
