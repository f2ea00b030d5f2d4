/*
 * Checks the text field as a label and as an input: size, line breaks, marked text, emoji, then
 * typing, keys, clipboard, selection and scrolling. Fields come from two helpers, which put them
 * at the stage's corner, so a character's box can be used directly as a place to tap. Keys go
 * either to the field itself or, through the fixture, to whichever field has the focus. Positions
 * in a text count UTF-16 units, so an emoji takes two or more.
 */
#include "platform/TextField.h"

#include "platform/Application.h"
#include "platform/Pixels.h"
#include "support/StageTest.h"
#include "support/workOf.h"

class TextFieldTest : public StageTest {
protected:
    // The size is fixed at 200 by 30 and the field cannot be edited unless the test says so. Tests
    // that need it fitted, higher or multiline change that afterwards.
    std::shared_ptr<TextField> field(const QString& text, const TextField::Editing& editing = {})
    {
        const auto field = make<TextField>();
        field->setFormat({.size = 20});
        field->setText(text);
        field->setWidth(200);
        field->setHeight(30);
        field->setEditing(editing);
        stage().addChild(field);
        return field;
    }

    // Takes the editing by value, so that a test names just its limits and the two switches are
    // added here. The caret ends up behind the last character, and earlier fields of the same test
    // stay on the stage below.
    std::shared_ptr<TextField> focused(const QString& text, TextField::Editing editing = {})
    {
        editing.editable = true;
        editing.selectable = true;
        const auto result = field(text, editing);
        stage().setFocus(result);
        result->select(int(text.size()), int(text.size()));
        return result;
    }

    // Tells coloured from grey by comparing red with blue, so a colour to be found must differ in
    // these two, as CD3F43 does with CD and 43. Half-clear pixels at the edges of letters are
    // passed over, and the field's place on the stage does not matter.
    bool hasColour(const TextField& field)
    {
        Pixels pixels(int(field.width()), int(field.height()));
        pixels.draw(field);
        for (int y = 0; y < pixels.height(); ++y)
            for (int x = 0; x < pixels.width(); ++x)
                if (const Argb c = pixels.pixel(x, y); (c >> 16 & 0xFF) != (c & 0xFF) && c >> 24 == 0xFF)
                    return true;
        return false;
    }
};

TEST_F(TextFieldTest, fittedFieldIsTheTextPlusFour)
{
    const auto label = field("Label");
    label->setPosition(300, 0);
    label->setAutoSize(AutoSize::Left);
    // The text has a margin of 2 on each side, which is also why its first character starts at (2,
    // 2).
    EXPECT_EQ(label->width(), label->textWidth() + 4);
    EXPECT_EQ(label->height(), label->textHeight() + 4);
    EXPECT_EQ(label->characterBox(0)->topLeft(), QPointF(2, 2));
    // "Label" has the indexes 0 to 4.
    EXPECT_FALSE(label->characterBox(5));
    EXPECT_EQ(label->characterAt(-10, 10), -1);

    // The named edge stays.
    label->setAutoSize(AutoSize::Right);
    const double right = label->x() + label->width();
    label->setText("A longer label");
    // The longer text must push x to the left, which is why the field was first moved to 300.
    EXPECT_EQ(label->x() + label->width(), right);
    EXPECT_EQ(label->width(), label->textWidth() + 4);
}

TEST_F(TextFieldTest, linesBreakAndWrap)
{
    const auto text = field("one\r\ntwo\rthree four five\n");
    // "\r\n" is one break and a lone "\r" is another; the last "\n" opens an empty fourth line.
    EXPECT_EQ(text->lineCount(), 4);
    EXPECT_EQ(text->lineText(1), "two");
    text->setWidth(60);
    text->setWordWrap(true);
    text->setAutoSize(AutoSize::Left);
    // Within 60 the last words get a line each, which makes 2 + 3 + 1. With word wrap, fitting
    // changes the height alone and the width stays as it was set.
    EXPECT_EQ(text->lineCount(), 6);
    EXPECT_EQ(text->width(), 60);
    EXPECT_EQ(text->height(), text->textHeight() + 4);
}

// Only the field's edge could cut them, and the second line is far from it.
TEST_F(TextFieldTest, accentsOfCapitalsAreWhole)
{
    for (const QString letter : {"Й", "Ä", "Ñ", "Ř"})
        for (const double size : {20.0, 60.0}) {
            // Measures the height of what is drawn. The empty first line adds no ink, so both
            // calls give the same unless the top edge cuts the accent.
            const auto inkOf = [&](const QString& text) {
                const auto label = field(text);
                label->setFormat({.size = size});
                label->setAutoSize(AutoSize::Left);
                Pixels pixels(int(label->width()), int(label->height()));
                pixels.draw(*label);
                return pixels.visibleBox().height();
            };
            EXPECT_EQ(inkOf(letter), inkOf("\n" + letter)) << letter.toStdString() << size;
        }
}

TEST_F(TextFieldTest, markedText)
{
    const auto text = field({});
    // Mixes what real texts contain: tags in either case, both kinds of quotes, a lone "<", an
    // unknown entity, which stays as written, and a tag that is never closed.
    text->setHtml("<FONT color='#CD3F43' size=\"30\">Big</FONT> &lt;b&gt; 1 < 2 &amp;&#33;<br/><a href='x'>link</a> "
                  "&unknown; <b>open");
    EXPECT_EQ(text->text(), "Big <b> 1 < 2 &!\nlink &unknown; open");
    // Character 20 is the "k" of "link", outside the FONT tag, so it has the field's own size of
    // 20 and not 30.
    EXPECT_GT(text->characterBox(0)->height(), text->characterBox(20)->height());
    EXPECT_TRUE(hasColour(*text));
    text->setText("plain");
    // A plain text must not inherit the colours of the marked one before it.
    EXPECT_FALSE(hasColour(*text));
}

// Other people's texts may have no place to break, or thousands of tags. Both took a minute.
TEST_F(TextFieldTest, noTextTakesLong)
{
    const auto label = field({});
    label->setMultiline(true);
    label->setWordWrap(true);
    const double work = workOf([&] {
        label->setHtml(
            QStringLiteral("<b>a</b>c").repeated(30'000) + QStringLiteral("<font size='30'>").repeated(100'000));
        // The 60,000 letters hold no space, so the lines have to be broken within the word. The
        // count is asked inside the measured part, so that the layout is included even if it is
        // put off until somebody needs it.
        EXPECT_GT(label->lineCount(), 1000);
    });
    EXPECT_LT(work, 10);
}

TEST_F(TextFieldTest, whatLiesTooDeepIsLeftOut)
{
    const auto text = field(QStringLiteral("a\n").repeated(1000));
    text->setDeepest(100);
    // The line that crosses the limit is still laid out, so the height ends a little above 100 and
    // not at it.
    EXPECT_GT(text->textHeight(), 100);
    EXPECT_LT(text->textHeight(), 150);
    EXPECT_TRUE(text->characterBox(2));
    // Every line takes two indexes, the letter and its break: 2 is the second line's letter and
    // 1998 the last one's.
    EXPECT_FALSE(text->characterBox(1998));
}

TEST_F(TextFieldTest, listsAndParagraphs)
{
    const auto text = field({});
    text->setHtml("<b>1. Who</b><br><li>You</li><li>Your <b>friend</b></li><br><b>2. How</b><p>So.</p>\n<p>Then</p>");
    // An item starts on a line of its own but adds no second break after <br>. A paragraph is set
    // off by an empty line, and the bare line break between two of them adds nothing.
    EXPECT_EQ(text->text(), QString::fromUtf8("1. Who\n• You\n• Your friend\n\n2. How\n\nSo.\n\nThen"));
}

TEST_F(TextFieldTest, emojiHaveColours)
{
    for (const bool bold : {false, true}) {
        const auto text = field(QString::fromUtf8("😀"));
        text->setFormat({.size = 20, .bold = bold});
        EXPECT_TRUE(hasColour(*text)) << bold;
    }
}

TEST_F(TextFieldTest, aDigitOnAKeyIsTheDigit)
{
    for (const bool isBold : {false, true}) {
        // A digit with these two marks is usually shown as a coloured key. Both spellings, with
        // and without U+FE0F, must come out as the bare character, as wide as in the plain text.
        const auto keys = field(QStringLiteral(u"1\uFE0F\u20E3 and #\u20E3!"));
        const auto plain = field("1 and #!");
        for (const auto& each : {keys, plain})
            each->setFormat({.size = 20, .bold = isBold});
        EXPECT_FALSE(hasColour(*keys));
        EXPECT_EQ(keys->textWidth(), plain->textWidth());
    }
}

TEST_F(TextFieldTest, typingKeepsToTheLimits)
{
    const auto input = focused("12", {.maxChars = 5, .allowed = "0-9."});
    int changes = 0;
    input->onChange().add(bound(input.get(), [&changes] { ++changes; }));
    type("a3");
    EXPECT_EQ(input->text(), "123");
    EXPECT_EQ(changes, 1);
    input->insert("4.5678\n");
    // The field holds three of five characters, so "4." still fits and the rest is dropped.
    EXPECT_EQ(input->text(), "1234.");
    input->select(1, 4);
    // Nothing of this text is allowed, so the selected "234" must survive and no change be
    // reported.
    input->insert("x");
    EXPECT_EQ(input->text(), "1234.");
    input->insert("9");
    EXPECT_EQ(input->text(), "19.");
    EXPECT_EQ(input->caretIndex(), 2);
    // One for "3", one for "4." and one for "9"; the refused "x" does not count.
    EXPECT_EQ(changes, 3);
}

TEST_F(TextFieldTest, keysMoveSelectAndDelete)
{
    const auto input = focused(QString::fromUtf8("ab😀"));
    input->keyPressed(Qt::Key_Backspace, 0, {});
    EXPECT_EQ(input->text(), "ab");
    input->keyPressed(Qt::Key_Left, Qt::ShiftModifier, {});
    // The key brings the control character "\3" along, which must not be written over the selected
    // "b".
    input->keyPressed(Qt::Key_C, Qt::ControlModifier, "\3");
    input->keyPressed(Qt::Key_Home, 0, {});
    // Pasted at the start, "b" gives "bab" and leaves the caret behind it, so Delete then takes
    // the "a".
    input->keyPressed(Qt::Key_V, Qt::ControlModifier, {});
    EXPECT_EQ(input->text(), "bab");
    input->keyPressed(Qt::Key_Delete, 0, {});
    EXPECT_EQ(input->text(), "bb");
    input->keyPressed(Qt::Key_A, Qt::ControlModifier, {});
    input->keyPressed(Qt::Key_X, Qt::ControlModifier, {});
    EXPECT_EQ(input->text(), "");
    EXPECT_EQ(Application::clipboardText(), "bb");
    // Insert alone does nothing; with Shift it pastes.
    input->keyPressed(Qt::Key_Insert, 0, {});
    input->keyPressed(Qt::Key_Insert, Qt::ShiftModifier, {});
    EXPECT_EQ(input->text(), "bb");
}

TEST_F(TextFieldTest, keysWriteWhatHasNoLookOfItsOwn)
{
    const auto input = focused("");
    // The joiner in the middle is invisible but belongs to the spelling, so it has to be kept,
    // while the tab is refused.
    const QString word = QString::fromUtf8("می\u200cخواهم");
    type(word + "\t");
    EXPECT_EQ(input->text(), word);
}

TEST_F(TextFieldTest, passwordIsNeitherShownNorCopied)
{
    // A known content shows that copying left the clipboard alone.
    Application::copyToClipboard("before");
    const auto input = focused("secret", {.password = true});
    input->keyPressed(Qt::Key_A, Qt::ControlModifier, {});
    input->keyPressed(Qt::Key_C, Qt::ControlModifier, {});
    EXPECT_EQ(Application::clipboardText(), "before");
    frames();
    EXPECT_FALSE(sees("secret"));
}

TEST_F(TextFieldTest, programMayShortenTheText)
{
    const auto input = focused("a long text that runs out of its field");
    // The caret at the end is out of the 200 pixels, so the field has scrolled to it.
    EXPECT_GT(input->scrollX(), 0);
    input->setText("ab");
    // The old caret lay far behind the new end and must be brought back, as must the end of a
    // selection that reaches to 90.
    EXPECT_EQ(input->caretIndex(), 2);
    EXPECT_EQ(input->scrollX(), 0);
    input->select(1, 90);
    EXPECT_EQ(input->selectionEnd(), 2);
}

TEST_F(TextFieldTest, aCharacterIsOneStep)
{
    // Accents, a skin tone, a flag, a joined family, a heart and a key with their marks, and a
    // vowel sign: most are several code points but one character to the reader.
    for (const char* character : {"é", "e\u0301", "👍🏽", "🇨🇭", "👨‍👩‍👧", "❤️", "1️⃣", "नि"}) {
        const QString text = QString::fromUtf8(character);
        const auto input = focused("a" + text + "b");
        pressKey("left");
        pressKey("left");
        // The first step passes "b", the second the whole character, however many units it has.
        // For the thumb with its skin tone that is from 6 to 5 and then to 1.
        EXPECT_EQ(input->caretIndex(), 1) << character;
        pressKey("delete");
        EXPECT_EQ(input->text(), "ab") << character;
        input->setText(text);
        pressKey("end");
        pressKey("backspace");
        EXPECT_EQ(input->text(), "") << character;
        // Nor does a limit cut it.
        input->setEditing({.editable = true, .maxChars = int(text.size())});
        // The limit equals the character's own length, so behind the "a" one unit is lacking. The
        // character must then be left out whole instead of being cut in two.
        input->insert("a" + text);
        EXPECT_EQ(input->text(), "a") << character;
    }
}

TEST_F(TextFieldTest, keysMoveFarAndDeleteWords)
{
    // One key press: the text with the caret before it, and the text with both ends of the
    // selection marked after it. In the Hebrew rows the left arrow goes forwards, since the text
    // runs from right to left.
    struct Case {
        const char* text;
        int caret;
        Qt::Key key;
        int modifiers;
        const char* after;
    };
    const int control = Qt::ControlModifier;
    const int shift = Qt::ShiftModifier;
    // The caret stands at "|", the selection's other end at "[".
    for (const Case& c : std::initializer_list<Case> {
             {"one two three", 8, Qt::Key_Left, control, "one |two three"},
             {"one two three", 4, Qt::Key_Right, control, "one two |three"},
             {"one two three", 8, Qt::Key_Left, control | shift, "one |two [three"},
             {"one two three", 7, Qt::Key_Backspace, control, "one | three"},
             {"one two three", 4, Qt::Key_Delete, control, "one |three"},
             {"one\ntwo", 5, Qt::Key_Home, 0, "one\n|two"},
             {"one\ntwo", 5, Qt::Key_Home, control, "|one\ntwo"},
             {"one\ntwo", 1, Qt::Key_End, 0, "one|\ntwo"},
             {"one\ntwo", 1, Qt::Key_End, control | shift, "o[ne\ntwo|"},
             {"one\ntwo", 1, Qt::Key_Down, 0, "one\nt|wo"},
             {"אבג", 1, Qt::Key_Left, 0, "אב|ג"},
             {"אבג", 1, Qt::Key_Right, 0, "|אבג"},
         }) {
        const auto input = focused(QString::fromUtf8(c.text));
        input->setMultiline(true);
        input->select(c.caret, c.caret);
        input->keyPressed(c.key, c.modifiers, {});
        QString after = input->text();
        // Begin and end add up to caret plus other end, whichever comes first. For "one |two
        // [three" that is 4 + 8 - 4 = 8. The "|" then goes in first and moves what follows by one,
        // so the "[" is put at 9.
        const int other = input->selectionBegin() + input->selectionEnd() - input->caretIndex();
        after.insert(input->caretIndex(), "|");
        if (other != input->caretIndex())
            after.insert(other + (other > input->caretIndex()), "[");
        EXPECT_EQ(after, QString::fromUtf8(c.after));
    }
}

TEST_F(TextFieldTest, arrowLeavesTheSelectionAtItsEdge)
{
    const auto input = focused("one two");
    for (const auto& [key, caret] : {std::pair {"left", 1}, {"right", 5}}) {
        input->select(1, 5);
        pressKey(key);
        // The arrow goes to the edge of the selection and not one step beyond it, to 0 or 6.
        EXPECT_EQ(input->caretIndex(), caret);
        EXPECT_EQ(input->selectionBegin(), input->selectionEnd());
    }
}

TEST_F(TextFieldTest, altGrWrites)
{
    const auto input = focused("me");
    input->keyPressed(Qt::Key_AltGr, Qt::ControlModifier | Qt::AltModifier, {});
    // AltGr arrives as Ctrl and Alt together. Unlike Ctrl alone, it must not keep the key's text
    // from being written.
    input->keyPressed(Qt::Key_Q, Qt::ControlModifier | Qt::AltModifier, "@");
    EXPECT_EQ(input->text(), "me@");
}

TEST_F(TextFieldTest, pastingKeepsToTheField)
{
    Application::copyToClipboard("1\r\n2\rx3");
    const auto notes = focused("");
    notes->setMultiline(true);
    notes->keyPressed(Qt::Key_V, Qt::ControlModifier, {});
    // In a multiline field "\r\n" and "\r" both become "\n".
    EXPECT_EQ(notes->text(), "1\n2\nx3");
    const auto number = focused("", {.maxChars = 2, .allowed = "0-9"});
    number->keyPressed(Qt::Key_V, Qt::ControlModifier, {});
    // What is not allowed is taken out before the limit is applied: "123" remains and is cut to
    // "12".
    EXPECT_EQ(number->text(), "12");
}

TEST_F(TextFieldTest, tapsInARowSelectTheWordAndTheLine)
{
    const auto input = focused("some words\nmore");
    input->setMultiline(true);
    input->setHeight(60);
    // Character 6 is the "o" of "words".
    const QPointF word = input->characterBox(6)->center();
    const auto selected
        = [&] { return input->text().mid(input->selectionBegin(), input->selectionEnd() - input->selectionBegin()); };
    tap(word.x(), word.y());
    EXPECT_EQ(selected(), "");
    tap(word.x() + 1, word.y());
    EXPECT_EQ(selected(), "words");
    tap(word.x(), word.y());
    // The third tap takes the line, without its break or the "more" below.
    EXPECT_EQ(selected(), "some words");
    // After a pause the next tap is a first one again and merely sets the caret.
    seconds(1);
    tap(word.x(), word.y());
    EXPECT_EQ(selected(), "");

    // A trembling finger keeps the word, a drag takes whole ones.
    press(word.x(), word.y());
    move(word.x() + 4, word.y());
    // This press follows the last tap at once, so it counts as the second and selects the word; a
    // move of 4 pixels must not undo that.
    EXPECT_EQ(selected(), "words");
    move(input->characterBox(1)->center().x(), word.y());
    // The finger is now on "some", and the selection grows to include all of it.
    EXPECT_EQ(selected(), "some words");
    release(word.x(), word.y());
}

TEST_F(TextFieldTest, caretStaysInSight)
{
    const auto input = field("one\ntwo\nthree\nfour\nfive\nsix", {.editable = true, .selectable = true});
    input->setMultiline(true);
    input->setHeight(100);
    // The text has 27 units, so this is its end and 26 is the last letter.
    input->select(27, 27);
    const auto seesCaret = [&] {
        const QRectF last = *input->characterBox(26);
        return last.top() >= 0 && last.bottom() <= input->height();
    };
    // Without the focus, moving the caret does not scroll.
    EXPECT_FALSE(seesCaret());
    stage().setFocus(input);
    EXPECT_TRUE(seesCaret());
    // The phone's keyboard leaves less room.
    input->setHeight(40);
    // A field that shrinks under a focused caret must scroll again by itself.
    EXPECT_TRUE(seesCaret());
}

TEST_F(TextFieldTest, longTextScrolls)
{
    pose("android");
    const auto input = focused("one\ntwo\nthree\nfour\nfive\nsix");
    input->setMultiline(true);
    input->setHeight(70);
    const double end = input->scrollY();
    EXPECT_GT(end, 0);
    drag({20, 20}, {20, 50});
    // On a phone a drag moves the text with the finger: 30 down shows 30 more of what is above.
    EXPECT_EQ(input->scrollY(), end - 30);
    stage().wheel({20, 20}, 90);
    // The wheel asks for more than is left, and scrolling stops at the start.
    EXPECT_EQ(input->scrollY(), 0);
    type("!");
    EXPECT_TRUE(input->text().endsWith("six!"));
    // Typing brings the caret back into sight, here at the end again, since "!" adds no line.
    EXPECT_EQ(input->scrollY(), end);

    pose("desktop");
    drag({20, 20}, {20, 50});
    // With a mouse the same drag selects instead.
    EXPECT_LT(input->selectionBegin(), input->selectionEnd());
}

TEST_F(TextFieldTest, whoHearsOfTheFocusMaySelect)
{
    const auto input = field("title", {.editable = true, .selectable = true});
    // The handler runs during the tap. The caret that the tap would set must not undo its
    // selection, or "x" would be added to the title and not replace it.
    input->onFocusIn().add(bound(input.get(), [&input] { input->select(0, 5); }));
    tap("title");
    type("x");
    EXPECT_EQ(input->text(), "x");
}

TEST_F(TextFieldTest, mouseSelects)
{
    const auto input = focused("some words");
    // A little left of the middle of the "w", so that the drag begins in front of it, at 5. It
    // ends at 195, beyond the text, which selects up to the last character.
    const QPointF from = input->characterBox(5)->center() - QPointF(5, 0);
    drag(from, {195, 10});
    EXPECT_EQ(input->selectionBegin(), 5);
    EXPECT_EQ(input->selectionEnd(), 10);
    type("x");
    EXPECT_EQ(input->text(), "some x");
}
