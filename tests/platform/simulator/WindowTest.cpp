/*
 * Sends made-up Qt events to a Window and checks what reaches the fields and the stage behind it:
 * composed and committed text, keys, wheel, mouse and touches. The helpers play the input method:
 * compose() shows unfinished text, commit() writes it for good and ask() reads what a keyboard
 * would be told. None of them names a field; the window passes them to whichever has the focus,
 * which is the one that focused() made last unless a test moves it. Several tests turn on the
 * moment when the focus or the caret moves while a word is still being composed.
 */
#include "platform/simulator/Window.h"

#include "platform/TextField.h"
#include "support/StageTest.h"
#include "sys/pointerManager/PointerManager.h"

#include <QGuiApplication>
#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QPainter>
#include <QWheelEvent>
#include <QtTest/qtesttouch.h>

// What the system's keyboard and other input methods do to the field with the focus.
class WindowTest : public StageTest {
protected:
    using Attributes = QList<QInputMethodEvent::Attribute>;

    // The field covers (100, 50) to (400, 80), so a tap at (110, 60) lands on it. A second call
    // puts its field on the same spot and takes the focus from the first. The text is set before
    // onChange() gets its listener, so it does not count in changes; the caret ends up behind the
    // text.
    std::shared_ptr<TextField> focused(const QString& text, TextField::Editing editing = {})
    {
        editing.editable = true;
        editing.selectable = true;
        const auto field = make<TextField>();
        field->setFormat({.size = 20});
        field->setPosition(100, 50);
        field->setHeight(30);
        field->setWidth(300);
        field->setText(text);
        field->setEditing(editing);
        field->onChange().add(bound(field.get(), [this] { ++changes; }));
        stage().addChild(field);
        stage().setFocus(field);
        field->select(int(text.size()), int(text.size()));
        return field;
    }

    // Each call replaces what was composed before; an empty text ends the composing without
    // writing anything.
    void compose(const QString& text, const Attributes& attributes = {})
    {
        QInputMethodEvent event(text, attributes);
        QCoreApplication::sendEvent(&window, &event);
    }

    // The range starts at from, counted from the caret, and is length characters long; text takes
    // its place. What is in composed is shown after it as the next unfinished word, all within one
    // event.
    void commit(const QString& text, int from = 0, int length = 0, const QString& composed = {})
    {
        QInputMethodEvent event(composed, {});
        event.setCommitString(text, from, length);
        QCoreApplication::sendEvent(&window, &event);
    }

    QVariant ask(Qt::InputMethodQuery query)
    {
        QInputMethodQueryEvent event(query);
        QCoreApplication::sendEvent(&window, &event);
        return event.value(query);
    }

    // Counts for all fields that a test makes, not for the last one alone.
    int changes = 0;
    Window window {stage(), [](QPainter&) {}};
};

TEST_F(WindowTest, composedTextIsShownUntilItIsDone)
{
    const auto field = focused("Dear ");
    compose("an");
    compose("ann");
    EXPECT_EQ(field->text(), "Dear ");
    EXPECT_EQ(changes, 0);
    frames();
    EXPECT_TRUE(sees("Dear ann"));
    // Auto-correction, and the next word begins.
    commit("Anna ", 0, 0, "b");
    EXPECT_EQ(field->text(), "Dear Anna ");
    EXPECT_EQ(changes, 1);
    frames();
    EXPECT_TRUE(sees("Dear Anna b"));
    compose("");
    frames();
    EXPECT_FALSE(sees("Anna b"));
    EXPECT_EQ(changes, 1);
}

TEST_F(WindowTest, composedTextIsKeptWhenTheUserTurnsElsewhere)
{
    // Each row is a way to leave the word, with the text that must remain. Most keep it: backspace
    // then takes the last letter of "ann", and "!" comes behind it as the ninth and last character
    // allowed. setText() is the exception, as the new text replaces the word as well.
    const auto turns = std::initializer_list<std::pair<const char*, std::function<void(TextField&)>>> {
        {"Dear ann", [this](TextField&) { tap(5, 5); }},
        {"Dear ann", [this](TextField&) { tap(110, 60); }},
        {"Dear an", [this](TextField&) { pressKey("backspace"); }},
        {"Dear ann!", [this](TextField&) { type("!"); }},
        {"new", [](TextField& field) { field.setText("new"); }},
        {"Dear ann",
            [this](TextField&) {
                QFocusEvent event(QEvent::FocusAboutToChange);
                QCoreApplication::sendEvent(&window, &event);
            }},
    };
    for (const auto& [expected, turn] : turns) {
        const auto field = focused("Dear ", {.maxChars = 9});
        compose("ann");
        turn(*field);
        EXPECT_EQ(field->text(), expected);
        // The word already belongs to the text, so ending the composition must not take it away
        // again.
        compose("");
        EXPECT_EQ(field->text(), expected);
        // Some input methods write it once more, a moment later.
        commit("ann");
        EXPECT_EQ(field->text(), expected);
    }
}

TEST_F(WindowTest, aWordThatIsWrittenAgainGoesIntoNoFieldButOnlyOnce)
{
    // Making the second field takes the focus, and with it "ann" is written into the first. The
    // commit that follows is the late repetition and is dropped; it must not land in the new
    // field.
    const auto first = focused("");
    compose("ann");
    const auto next = focused("");
    commit("ann");
    EXPECT_EQ(first->text(), "ann");
    EXPECT_EQ(next->text(), "");
    // From here on its user means it.
    commit("ann");
    EXPECT_EQ(next->text(), "ann");
    // Moving the caret keeps the word, as leaving the field does. Composing or typing afterwards
    // shows that the user has gone on, so the same word is now new text and counts: "ann" and " "
    // become " annann", with two of them.
    for (const auto& goOn : std::initializer_list<std::function<void()>> {
             [this] { compose("ann"); },
             [this] { type(" "); },
         }) {
        const auto field = focused("");
        compose("ann");
        field->select(0, 0);
        goOn();
        commit("ann");
        EXPECT_EQ(field->text().count("ann"), 2);
    }
}

TEST_F(WindowTest, anInputMethodThatWritesByItselfDoublesNothing)
{
    const auto usual = std::exchange(TextField::inputMethod(), [this](TextField::HeldWord) { commit("Hello"); });
    const auto tapped = focused("");
    compose("Hello");
    EXPECT_FALSE(tapped->isBlank());
    tap(110, 60);
    EXPECT_EQ(tapped->text(), "Hello");
    compose("Hello");
    const auto next = focused("");
    // Two words of 5 letters make 10; 15 would mean that the second was written twice.
    EXPECT_EQ(tapped->text().size(), 10) << tapped->text().toStdString();
    EXPECT_EQ(next->text(), "") << "it was written for the other field";
    compose("Hello");
    // setText() drops the composed word, and the commit that arrives during the call must not
    // bring it back.
    next->setText("");
    EXPECT_TRUE(next->isBlank());
    TextField::inputMethod() = usual;
}

TEST_F(WindowTest, writtenTextReplacesARange)
{
    struct Case {
        // The selection reaches from here to caret + selected, and the caret is its moving end.
        int caret;
        int selected;
        const char* text;
        int from;
        int length;
        const char* after; // the caret stands at "|"
    };
    // In the first row the caret is at 6 and the range starts at 6 - 3 = 3, so "teh" becomes
    // "the". In the second, 10 - 2 = 8 removes the "a" and the caret moves back to 9. A range
    // behind the caret leaves the caret where it is, and one that reaches past both ends is cut
    // down to the text.
    for (const Case& c : {
             Case {6, 0, "the", -3, 3, "of the| man"},
             Case {10, 0, "", -2, 1, "of teh mn|"},
             Case {3, 0, "", 0, 3, "of | man"},
             Case {0, 0, "the", 3, 3, "|of the man"},
             Case {3, 3, "a", 0, 0, "of a| man"},
             Case {2, 0, "x", -90, 900, "x|"},
         }) {
        const auto field = focused("of teh man");
        field->select(c.caret + c.selected, c.caret);
        commit(c.text, c.from, c.length);
        EXPECT_EQ(QString(field->text()).insert(field->caretIndex(), '|'), c.after);
    }
}

TEST_F(WindowTest, fieldKeepsToItsLimits)
{
    const auto number = focused("12", {.maxChars = 4, .allowed = "0-9"});
    // "x" is not allowed, so nothing is written and the selected "12" must stay, with its
    // selection.
    number->select(0, 2);
    commit("x");
    compose("x");
    EXPECT_EQ(number->text(), "12");
    EXPECT_EQ(number->selectionEnd(), 2);
    // The "x" falls out, 3, 4, 5 and 6 fill the four places, and the rest is dropped. A full field
    // does not show composed text either, or the user would see a letter that is never written.
    commit("3x456\n7");
    EXPECT_EQ(number->text(), "3456");
    compose("7");
    frames();
    EXPECT_TRUE(sees("3456"));
    EXPECT_FALSE(sees("34567"));

    // Only the app's keypad writes here.
    const auto digits = focused("12", {.systemKeyboard = false});
    commit("3");
    EXPECT_EQ(digits->text(), "12");
    EXPECT_FALSE(ask(Qt::ImEnabled).toBool());
}

TEST_F(WindowTest, keyboardIsToldWhatTheFieldWants)
{
    // A password rules out both helps, even where the field asks for them, and adds the two hints
    // that hide it.
    const int plain = Qt::ImhNoPredictiveText | Qt::ImhNoAutoUppercase;
    const int secret = plain | Qt::ImhHiddenText | Qt::ImhSensitiveData;
    for (const auto& [editing, hints] : std::initializer_list<std::pair<TextField::Editing, int>> {
             {{}, plain},
             {{.autoCorrect = true, .capitalSentences = true}, 0},
             {{.password = true, .autoCorrect = true, .capitalSentences = true}, secret},
         }) {
        focused("", editing);
        EXPECT_TRUE(ask(Qt::ImEnabled).toBool());
        EXPECT_EQ(ask(Qt::ImHints).toInt(), hints);
    }
    stage().setFocus(nullptr);
    EXPECT_FALSE(ask(Qt::ImEnabled).toBool());
}

TEST_F(WindowTest, keyboardIsToldTheTextAndThePlace)
{
    const auto field = focused("some words");
    // The anchor comes first and the caret second: "words" is selected backwards, from 10 to 5.
    field->select(10, 5);
    EXPECT_EQ(ask(Qt::ImSurroundingText), "some words");
    EXPECT_EQ(ask(Qt::ImCurrentSelection), "words");
    EXPECT_EQ(ask(Qt::ImCursorPosition), 5);
    EXPECT_EQ(ask(Qt::ImAnchorPosition), 10);
    // Composing removes the selected word at once. The caret is told behind "new", though: more
    // than 20 to the right of character 4, the space.
    compose("new");
    EXPECT_EQ(ask(Qt::ImSurroundingText), "some ") << "what is composed is not told back";
    const QRectF caret = ask(Qt::ImCursorRectangle).toRectF();
    EXPECT_GT(caret.x(), 100 + field->characterBox(4)->right() + 20);
    EXPECT_GE(caret.y(), 50);

    focused("secret", {.password = true});
    // The text is hidden, but the caret still stands behind all 6 characters.
    EXPECT_FALSE(ask(Qt::ImSurroundingText).toString().contains('s'));
    EXPECT_EQ(ask(Qt::ImCursorPosition), 6);
}

TEST_F(WindowTest, inputMethodSelects)
{
    const auto field = focused("some words");
    // A Selection attribute carries start and length: 5 and 5 select 5 to 10, which the next
    // commit replaces.
    compose("", {{QInputMethodEvent::Selection, 5, 5, {}}});
    EXPECT_EQ(field->selectionBegin(), 5);
    EXPECT_EQ(field->selectionEnd(), 10);
    commit("x");
    EXPECT_EQ(field->text(), "some x");
}

TEST_F(WindowTest, inputMethodHearsOfEveryChange)
{
    const auto first = focused("");
    int told = 0;
    // The lambda holds a reference to a local variable and the sender outlives the test, so the
    // connection must be cut at the end.
    const auto connection
        = QObject::connect(QGuiApplication::inputMethod(), &QInputMethod::cursorRectangleChanged, [&told] { ++told; });
    const auto tells = [&](const std::function<void()>& act) {
        told = 0;
        act();
        return told > 0;
    };
    EXPECT_TRUE(tells([&] { type("a"); }));
    EXPECT_TRUE(tells([&] { commit("b"); }));
    EXPECT_TRUE(tells([&] { first->setText("new"); }));
    EXPECT_TRUE(tells([&] { first->select(0, 1); }));
    const auto second = focused("");
    EXPECT_FALSE(tells([&] { first->setText("newer"); })) << "it has lost the focus";
    EXPECT_TRUE(tells([&] { stage().setFocus(first); }));
    QObject::disconnect(connection);
}

TEST_F(WindowTest, slowScrollingOnATouchpadAddsUp)
{
    std::vector<double> lines;
    stage().addPointer(
        PointerKind::Wheel, bound(&stage(), [&lines](PointerEvent& event) { lines.push_back(event.delta); }));
    // An angle of 120 is 3 lines, and less than one line is saved up. 15 + 15 + 0 + 15 = 45 gives
    // 1.125. The next 30 are 0.75 and wait, but the turn to -10 throws them away, and -10 - 30 =
    // -40 gives -1.
    for (const int angle : {15, 15, 0, 15, 30, -10, -30, 120}) {
        QWheelEvent event({10, 10}, {10, 10}, {}, {0, angle}, Qt::NoButton, Qt::NoModifier, Qt::ScrollUpdate, false);
        QCoreApplication::sendEvent(&window, &event);
    }
    EXPECT_EQ(lines, (std::vector {1.125, -1.0, 3.0}));
}

TEST_F(WindowTest, aPhoneLargerThanTheScreenIsShownSmaller)
{
    const auto field = focused("");
    stage().setFocus(nullptr);
    const QSize pixels = stage().size();
    window.setZoom(0.3);
    // The resize is sent by hand to show that the stage keeps its own pixels and does not take
    // over the smaller size of the window.
    QResizeEvent shown(window.size(), {});
    QCoreApplication::sendEvent(&window, &shown);
    EXPECT_EQ(window.size(), (QSizeF(pixels) * 0.3).toSize());
    EXPECT_EQ(stage().size(), pixels);
    // The field at (110, 60) is seen at (33, 18), and the window must map the press back.
    const QPointF onField = QPointF(110, 60) * 0.3;
    QMouseEvent press(
        QEvent::MouseButtonPress, onField, onField, Qt::LeftButton, Qt::LeftButton, Qt::KeyboardModifiers());
    QCoreApplication::sendEvent(&window, &press);
    EXPECT_TRUE(field->hasFocus());
}

TEST_F(WindowTest, aTouchThatTheSystemTakesIsOver)
{
    pose("android");
    const auto field = focused("");
    stage().setFocus(nullptr);
    int taps = 0;
    const auto owner = make<Sprite>();
    PointerManager::addTap(&stage(), bound(owner.get(), [&taps] { ++taps; }));

    QPointingDevice* const device = QTest::createTouchDevice();
    auto touch = QTest::touchEvent(&window, device, false);
    // Nothing is sent before commit(), as touchEvent() was told not to do so by itself.
    touch.press(0, {110, 60}, &window).commit();
    touch.stationary(0).press(1, {200, 300}, &window).commit();
    EXPECT_EQ(stage().fingers().size(), 2U);
    // A cancelled touch lifts all fingers without a tap or a focus. The next touch, with a new id,
    // must work as if nothing had happened.
    QTouchEvent cancel(QEvent::TouchCancel, device);
    QCoreApplication::sendEvent(&window, &cancel);
    EXPECT_TRUE(stage().fingers().empty());
    EXPECT_FALSE(stage().pointerIsDown());
    EXPECT_EQ(taps, 0);
    EXPECT_FALSE(field->hasFocus());

    auto next = QTest::touchEvent(&window, device, false);
    next.press(2, {110, 60}, &window).commit();
    next.release(2, {110, 60}, &window).commit();
    EXPECT_EQ(taps, 1);
    EXPECT_TRUE(field->hasFocus());
}

TEST_F(WindowTest, phoneBeginsSentencesWithCapitals)
{
    const QString typed = "hello. how are you? fine\nvisit a.b 3.5 Now";
    // A capital follows the start, a line break, and a stop or question mark with a space behind
    // it; "a.b" and "3.5" have no space and stay. Just the android row changes: ios does not want
    // it here, and the desktop leaves the text alone although the field wants it.
    for (const auto& [platform, wanted, expected] : {
             std::tuple {"android", true, "Hello. How are you? Fine\nVisit a.b 3.5 Now"},
             {"ios", false, "hello. how are you? fine\nvisit a.b 3.5 Now"},
             {"desktop", true, "hello. how are you? fine\nvisit a.b 3.5 Now"},
         }) {
        pose(platform);
        const auto field = focused("", {.capitalSentences = wanted});
        field->setMultiline(true);
        type(typed);
        EXPECT_EQ(field->text(), expected) << platform;
        // As on the simulator's window.
        field->setText({});
        QKeyEvent key(QEvent::KeyPress, Qt::Key_A, Qt::NoModifier, "a");
        QCoreApplication::sendEvent(&window, &key);
        EXPECT_EQ(field->text(), QString(expected).startsWith('H') ? "A" : "a") << platform;
    }
}
