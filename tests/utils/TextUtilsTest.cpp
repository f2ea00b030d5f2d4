/*
 * Renders text into bitmaps and checks their size, cropping, splitting and shortening, then covers
 * the small text helpers: hosts, password levels, file sizes, times, random strings and log
 * output. Bitmaps also keep the texts drawn on them, so a test can read what was shown instead of
 * comparing pixels. Expected heights are mostly taken from another rendering, so they don't depend
 * on exact font metrics.
 */
#include "utils/TextUtils.h"

#include "Config.h"
#include "support/workOf.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "utils/TextFieldSettings.h"

#include <gtest/gtest.h>

#include <limits>
#include <set>

namespace {
const QString longTitle = QStringLiteral("A title that is much too long for the place it has");

// Looks at the first text drawn and gives an empty string if there is none.
QString shown(const Pixels& bitmap) { return bitmap.texts().empty() ? QString() : bitmap.texts()[0].text; }
}

TEST(TextUtilsTest, heightsThatFitTheText)
{
    const int fitted = TextUtils::createTextFieldData({.text = "Text"})->height();
    EXPECT_GT(fitted, 26);
    // Heights of 0 and 1 both mean a height that fits the text. Any other is kept, even 20, which
    // is less than the text needs.
    for (const auto& [height, expected] : {std::pair {1, fitted}, {0, fitted}, {200, 200}, {20, 20}})
        EXPECT_EQ(TextUtils::createTextFieldData({.text = "Text", .height = double(height)})->height(), expected)
            << height;
}

TEST(TextUtilsTest, shortTextGivesANarrowBitmap)
{
    EXPECT_LT(TextUtils::createTextFieldData({.text = "Text", .width = 300})->width(), 100);
    EXPECT_EQ(TextUtils::createTextFieldData({.text = "Text", .width = 300, .autoSize = AutoSize::None})->width(), 300);
    EXPECT_EQ(TextUtils::createTextFieldData({.text = longTitle, .width = 300})->width(), 300);
}

TEST(TextUtilsTest, onlyOneLineWithoutAHeightIsShortened)
{
    // Shortening needs a single line and no height. The steps below change the same look, so each
    // builds on the one before.
    TextLook look {.text = longTitle, .width = 200, .multiline = false, .truncate = true};
    EXPECT_TRUE(shown(*TextUtils::createTextFieldData(look)).endsWith("..."));
    look.height = 40;
    EXPECT_EQ(shown(*TextUtils::createTextFieldData(look)), longTitle);
    look.height = 10;
    look.multiline = true;
    EXPECT_EQ(shown(*TextUtils::createTextFieldData(look)), longTitle);
}

TEST(TextUtilsTest, transparentRendersAreCropped)
{
    TextLook look {.text = "Text", .width = 300};
    const auto opaque = TextUtils::createTextFieldData(look);
    look.isTransparent = true;
    const auto cropped = TextUtils::createTextFieldData(look);
    EXPECT_LT(cropped->height(), opaque->height());
    // No blank margin is left: the visible part fills the whole bitmap.
    EXPECT_EQ(cropped->visibleBox(), cropped->rect());
    EXPECT_EQ(shown(*cropped), "Text");
    EXPECT_EQ(TextUtils::createTextFieldData({.isTransparent = true})->visibleBox(), QRect());
}

TEST(TextUtilsTest, accentsOfCapitalsAreWhole)
{
    const auto heightOf = [](const QString& text) {
        return TextUtils::createTextFieldData({.text = text, .fontSize = 100, .isTransparent = true})->height();
    };
    // If the top were cut off, both letters would come out about equally high.
    EXPECT_GT(heightOf("Å"), heightOf("A") + 20);
}

TEST(TextUtilsTest, longTextComesInPiecesThatJoin)
{
    const TextLook look {.text = QStringLiteral("line\n").repeated(40), .width = 200, .isTransparent = true};
    // The limit is far above the height, so this gives one piece to compare with. The last
    // argument turns trimming off.
    const auto whole = TextUtils::createTextFieldImage(look, 100000, false);
    ASSERT_EQ(whole.size(), 1u);
    const int height = whole[0]->height();
    const auto pieces = TextUtils::createTextFieldImage(look, 500, false);
    // Division rounded up: a height of 1201 gives (1201 + 499) / 500 = 3 pieces, the last 201
    // high.
    ASSERT_EQ(int(pieces.size()), (height + 499) / 500);
    EXPECT_EQ(pieces[0]->height(), 500);
    EXPECT_EQ(pieces.back()->height(), height - 500 * int(pieces.size() - 1));
    // These rows lie on both sides of the first joint: row 500 of the whole is row 0 of the second
    // piece.
    for (int y : {499, 500, 501})
        EXPECT_EQ(pieces[std::size_t(y / 500)]->pixel(20, y % 500), whole[0]->pixel(20, y)) << y;
    const auto trimmed = TextUtils::createTextFieldImage(look, 500);
    // Trimming takes the blank top off the first piece, while the second keeps its full height.
    EXPECT_LT(trimmed[0]->height(), 500);
    EXPECT_EQ(trimmed[1]->height(), 500);
}

TEST(TextUtilsTest, anEndlessTextDoesNotFillTheMemory)
{
    // Three ways to grow without end: empty lines, one word with no place to break, and many
    // words.
    for (const char* part : {"\n", "W", "W "}) {
        int height = 0;
        for (const auto& piece :
            TextUtils::createTextFieldImage({.text = QString(part).repeated(100000), .width = 200}, 1500))
            height += piece->height();
        EXPECT_LE(height, 20000) << part;
    }
}

TEST(TextUtilsTest, pillButton)
{
    const auto button = TextUtils::createbutton(
        {.text = "Ok", .size = 20}, {.backgroundColor = 0xFF0000, .backgroundAlpha = 1, .overridedWidth = 200});
    EXPECT_EQ(button->width(), 200);
    // Near the corner the pill is transparent because its ends are round.
    EXPECT_EQ(button->pixel(3, 3), 0);
    EXPECT_EQ(button->pixel(20, button->height() / 2), 0xFFFF0000);
    EXPECT_NEAR(button->texts()[0].box.center().x(), 100, 1);
}

TEST(TextUtilsTest, truncate)
{
    const auto field = make<TextField>();
    // Sets the format and width before the text each time, as the field is shared between the
    // calls.
    const auto truncated = [&](const QString& text, double width) {
        field->setFormat({.size = 20});
        field->setWidth(width);
        field->setText(text);
        TextUtils::truncate(*field);
        return field->text();
    };
    EXPECT_EQ(truncated("fits", 200), "fits");
    EXPECT_EQ(truncated("first\nsecond", 200), "first...");
    EXPECT_EQ(truncated("too wide", 10), "...");

    for (const QString& whole : {longTitle, QStringLiteral("محمد بن موسى الخوارزمي أبو عبد الله"),
             QStringLiteral("User محمد بن موسى الخوارزمي Al-Khwarizmi"),
             QStringLiteral("חיים Weizmann נשיא המדינה הראשון")}) {
        // The length of the cut text includes its three dots, so taking that many characters of
        // the whole gives three more than were kept.
        const QString cut = truncated(whole, 200);
        EXPECT_LE(field->textWidth() + 4, 200) << whole.toStdString();
        // A few characters more would not have fitted.
        field->setText(whole.left(cut.size()) + "...");
        EXPECT_GT(field->textWidth() + 4, 200) << whole.toStdString();
    }

    // What stays keeps its look.
    field->setHtml("Tom <font color='#FF0000'>MMMMMMMM</font> and others");
    TextUtils::truncate(*field);
    EXPECT_TRUE(field->text().startsWith("Tom MMM") && field->text().endsWith("..."));
    Pixels picture(200, 40);
    picture.draw(*field);
    // Searches the middle row of the character's box for a pixel of pure red. Character 0 is the
    // T, 4 the first M.
    const auto hasRed = [&](int character) {
        const QRect box = field->characterBox(character)->toRect();
        bool found = false;
        for (int x = box.left(); x < box.right(); ++x)
            found |= picture.pixel(x, box.center().y()) == 0xFFFF0000;
        return found;
    };
    EXPECT_FALSE(hasRed(0));
    EXPECT_TRUE(hasRed(4));

    // An emoji takes two UTF-16 units, and a cut between them would leave invalid text. Changing
    // widths move the cut to different places.
    for (int width = 60; width < 160; width += 7)
        EXPECT_TRUE(truncated(QString::fromUtf8("😀").repeated(30), width).isValidUtf16()) << width;

    // Joined emoji have no place to cut: looking for one character by character took minutes.
    const double work
        = workOf([&] { EXPECT_TRUE(truncated(QString::fromUtf8("👨\u200D").repeated(3000), 200).endsWith("...")); });
    EXPECT_LT(work, 10);
}

TEST(TextUtilsTest, smallTexts)
{
    // The host starts after the @ and ends at a slash, backslash or question mark; without a
    // scheme there is none. Names with lookalike characters are shown in their encoded form, while
    // zürich.ch stays readable.
    for (const auto& [url, host] : {std::pair {"https://h:443/a", "h"}, {"https://h", "h"}, {"h/a", ""},
             {"https://h:pw@evil.example/login", "evil.example"}, {"https://evil.example?h/a", "evil.example"},
             {R"(https://h\@evil.example/)", "evil.example"}, {"https:///a", ""}, {"https://zürich.ch/a", "zürich.ch"},
             {"https://mоrvane.com", "xn--mrvane-wqf.com"},
             {"https://morvane.com∕login.evil.com", "morvane.xn--comlogin-0f7d.evil.com"}})
        EXPECT_EQ(TextUtils::getServerName(url), host) << url;
    // Each kind of character counts one, and length adds to it: nine lowercase letters reach 2,
    // sixteen characters of four kinds reach 6.
    for (const auto& [password, level] :
        {std::pair {"", 0}, {"abcdefgh", 1}, {"abcdefghi", 2}, {"Aa1!", 4}, {"Aa1!Aa1!Aa1!Aa1!", 6}})
        EXPECT_EQ(TextUtils::getPassStrenghtLevel(password), level) << password;
    // Only "user" followed by eight digits is shortened, to the first two and last two.
    for (const auto& [name, shorter] : {std::pair {"user 12345678", "user 12..78"}, {"User12345678", "User12..78"},
             {"user abc1234", "user abc1234"}, {"username99", "username99"}})
        EXPECT_EQ(TextUtils::checkForNumber(name), shorter);
    for (const auto& [bytes, size] : {std::pair {1023LL, "1023.00 bytes"}, {1024LL, "1.00 kb"}, {1536LL, "1.50 kb"},
             {1048576LL, "1.00 MB"}, {0LL, ""}})
        EXPECT_EQ(TextUtils::toReadbleFileSize(bytes), size);
    // Time is cut to whole seconds. Hours appear once there are any and run past 24: 360000000 ms
    // are 100 hours.
    for (const auto& [time, text] : {std::pair {0.0, "00:00"}, {59999.0, "00:59"}, {65000.0, "01:05"},
             {3600000.0, "01:00:00"}, {360000000.0, "100:00:00"}})
        EXPECT_EQ(TextUtils::formatTime(time), text);
    EXPECT_EQ(TextUtils::formatTime(std::numeric_limits<double>::quiet_NaN()), "");
    EXPECT_EQ(TextUtils::clearDelimeters("a\r\nb\bc"), "abc");
    // The marker is removed only at the start.
    EXPECT_EQ(TextUtils::parseChatInvoiceText("#07INVOICEabc"), "abc");
    EXPECT_EQ(TextUtils::parseChatInvoiceText("x#07INVOICE"), "x#07INVOICE");
    EXPECT_TRUE(TextUtils::getHTMLTemplate("a\tb\n<i>c</i>").contains("px;'>a&#9;b<br><i>c</i></body>"));
}

TEST(TextUtilsTest, randomStringsUseEveryCharacterAlike)
{
    EXPECT_EQ(TextUtils::generateRandomString(0), "");
    EXPECT_EQ(TextUtils::generateRandomString(32).size(), 32);
    // 62 characters should come about 1000 times each. With a modulo, the first eight would get 5
    // of 256 byte values, about 1211 times, which is outside the tolerance of 200.
    const QString sample = TextUtils::generateRandomString(62000);
    std::map<QChar, int> counts;
    for (const QChar c : sample)
        ++counts[c];
    EXPECT_EQ(counts.size(), 62u);
    // A byte taken modulo 62 would give the first eight a quarter more.
    for (const auto& [c, count] : counts)
        EXPECT_NEAR(count, 1000, 200) << c.toLatin1();
}

TEST(TextUtilsTest, objectsForTheLog)
{
    const ObjectDescription foo {"Foo", {{"a", "1"}, {"b", "x"}, {"c", {}}}, {{"d", {"Bar", {{"e", "2"}}, {}}}}};
    // With true, fields that are null are left out; with false they are shown.
    EXPECT_EQ(TextUtils::objectToString(foo, true, 1), "[Foo | a = 1 | b = x]\n|\t[d:Bar | e = 2]");
    EXPECT_EQ(TextUtils::objectToString({"Foo", {{"c", {}}}, {}}, false), "[Foo | c = null]");
}
