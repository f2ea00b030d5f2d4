/*
 * Checks how MegaText swaps emoji for em dashes in its text field and covers each dash with a
 * picture. setText() scans the source and lays it out, and render() then places the pictures, so
 * the tests call them in that order. One MegaText serves all cases of a test, which also shows
 * that nothing stays behind from the text before.
 */
#include "gui/megaText/MegaText.h"

#include "support/StageTest.h"
#include "support/workOf.h"

#include <QStringList>

using namespace Qt::StringLiterals;

class MegaTextTest : public StageTest {
protected:
    // The text field is the one child that is no picture.
    int pictures() const { return text->childCount() - 1; }
    const std::shared_ptr<MegaText> text = make<MegaText>();
};

TEST_F(MegaTextTest, findsSmilesAsThePhonesDo)
{
    const QString dash(QChar(0x2014));
    // Each row holds the source, the text expected in the field and the hex codes of the pictures
    // in order. A thumb with a skin tone is four UTF-16 units but becomes a single dash. U+1D11E
    // is no emoji and keeps its two units, while half a surrogate pair at the end still becomes a
    // dash, with code 0.
    const struct {
        QString text;
        QString laidOut;
        QStringList smiles;
    } cases[] = {
        {u"a\U0001F600b"_s, "a" + dash + "b", {"1f600"}},
        {u"©️!"_s, dash + "!", {"a9"}},
        {u"\U0001F600️"_s, dash + QChar(0xFE0F), {"1f600"}},
        {u"\U0001D11E"_s, u"\U0001D11E"_s, {}},
        {u"\U0001F1E9\U0001F1EA"_s, dash + dash, {"1f1e9", "1f1ea"}}, // flags fall apart
        {u"\U0001F44D\U0001F3FD\u270C\U0001F3FD!"_s, dash + dash + "!", {"1f44d", "270c"}}, // without skin tones
        {u"\U0001F3C3\U0001F3FD\u200D\u2640\uFE0F!"_s, dash + QChar(0xFE0F) + "!", {"1f3c3"}}, // and genders
        {u"<b>&\U0001F600"_s, "<b>&" + dash, {"1f600"}},
        {QString("x") + QChar(0xD83D), "x" + dash, {"0"}},
        {"", "", {}},
    };
    for (const auto& [source, laidOut, smiles] : cases) {
        text->setText({.width = 300, .text = source});
        EXPECT_EQ(text->getTextField()->text(), laidOut);
        QStringList found;
        for (const MegaText::StockItem& item : text->getArray())
            if (item.smile)
                found += item.hexCode();
        EXPECT_EQ(found, smiles);
        // There is one item for each UTF-16 unit of the laid-out text, not of the source: "a", an
        // emoji and "b" are four units before and three items after.
        EXPECT_EQ(int(text->getArray().size()), laidOut.size());
        EXPECT_EQ(text->getWasSmile(), !smiles.isEmpty());
        text->render();
        // A second render must not add the pictures again.
        text->render();
        EXPECT_EQ(pictures(), smiles.size());
    }
}

TEST_F(MegaTextTest, aPictureCoversItsDash)
{
    const int plain = text->setText({.width = 300, .text = "ab", .size = 20});
    EXPECT_GT(text->setText({.width = 300, .text = u"a\U0001F600b"_s, .size = 20}), plain);
    text->render();
    // In "a", dash, "b" the dash is character 1. The picture is child 1, right after the text
    // field.
    const QRectF dash = *text->getTextField()->characterBox(1);
    const QRectF picture = text->childAt(1)->measure(text.get());
    EXPECT_NEAR(picture.width(), dash.width(), 0.01);
    // The picture is square, so its height too is compared with the width of the dash.
    EXPECT_NEAR(picture.height(), dash.width(), 0.01);
    EXPECT_NEAR(picture.center().x(), dash.center().x(), 0.01);
    EXPECT_NEAR(picture.center().y(), dash.center().y(), 0.01);
}

TEST_F(MegaTextTest, aTextKnownToBePlainIsNotScanned)
{
    // With wasSmile at 1 the caller says that the text has no emoji, so even a real one is left
    // without a picture.
    text->setText({.width = 300, .text = u"\U0001F600"_s, .wasSmile = 1});
    text->render();
    EXPECT_FALSE(text->getWasSmile());
    EXPECT_EQ(pictures(), 0);
    text->dispose();
    // A second dispose() must do no harm, and setText() afterwards gives 0.
    text->dispose();
    EXPECT_EQ(text->setText({.text = "a"}), 0);
}

TEST_F(MegaTextTest, familiesTakeNoLongerThanOtherWords)
{
    // Four people of two UTF-16 units and three joiners make 11 units, so 14,000 families are
    // 154,000 units. Work that grew with the square of the length would be far over the limit.
    const QString family = u"\U0001F468\u200D\U0001F469\u200D\U0001F467\u200D\U0001F466"_s;
    EXPECT_LT(workOf([&] { text->setText({.width = 300, .text = family.repeated(14'000), .size = 20}); }), 5);
}
