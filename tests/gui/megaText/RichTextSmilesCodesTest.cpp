/*
 * Checks which code points count as emoji, how pictures are found by hex code and how the list of
 * recent emoji is kept. That list is shared static state: a pick raises the uses of its emoji and
 * sorts it by uses, with the latest pick first among equals. The list can be loaded from and saved
 * to Store, and the end of a session empties it.
 */
#include "gui/megaText/RichTextSmilesCodes.h"

#include "support/StageTest.h"
#include "sys/auth/Auth.h"
#include "sys/auth/SessionEnd.h"
#include "sys/store/Store.h"

#include <QJsonArray>
#include <set>

namespace {
using Codes = RichTextSmilesCodes;

std::shared_ptr<Smile> face(int index) { return Codes::emojiCategories()[0][index]; }

// Recent emoji as "letter of the face, uses".
std::string recent()
{
    std::string text;
    for (const auto& smile : Codes::recentSmiles()) {
        const auto& faces = Codes::emojiCategories()[0];
        // The letter is the place in the first category, so face(0) is A and face(1) is B. That
        // category has 40 faces, and an emoji from elsewhere would get the place 40 and appear as
        // "i".
        const auto place = std::ranges::find(faces, smile->code, &Smile::code);
        text += char('A' + (place - faces.begin())) + std::to_string(smile->uses) + ' ';
    }
    return text;
}
}

class RichTextSmilesCodesTest : public StageTest {};

TEST_F(RichTextSmilesCodesTest, whatCountsAsEmoji)
{
    // Many of these lie on the edge of a range: 0x2194 counts but 0x2193 does not, 0x3299 counts
    // but 0x329A does not.
    for (const char32_t code : {0xA9, 0x2194, 0x2199, 0x3299, 0x1F004, 0x1F980, 0x1F984})
        EXPECT_TRUE(Codes::checkSmile(code)) << uint(code);
    for (const char32_t code : {0x0, 0x41, 0xAA, 0x2193, 0x329A, 0x1F985, 0x1F9C0})
        EXPECT_FALSE(Codes::checkSmile(code)) << uint(code);
    // The total guards the whole table, so a range that grows or shrinks by one code fails here
    // even if the samples above still pass.
    int count = 0;
    for (char32_t code = 0; code < 0x20000; ++code)
        count += Codes::checkSmile(code);
    EXPECT_EQ(count, 1011);
}

TEST_F(RichTextSmilesCodesTest, everyOfferedEmojiHasAPictureAndIsOfferedOnce)
{
    // The sizes add up to 371. One set watches over all categories, so an emoji offered in two of
    // them fails as well.
    const std::vector<std::size_t> sizes {40, 29, 75, 86, 77, 64};
    std::set<char32_t> seen;
    for (std::size_t i = 0; i < sizes.size(); ++i) {
        EXPECT_EQ(Codes::emojiCategories()[i].size(), sizes[i]);
        for (const auto& smile : Codes::emojiCategories()[i]) {
            EXPECT_TRUE(Codes::checkSmile(smile->code)) << uint(smile->code);
            EXPECT_TRUE(seen.insert(smile->code).second) << uint(smile->code);
        }
    }
    EXPECT_EQ(Codes::getSmileStringByCode(0x263A), QString(QChar(0x263A)));
    // 0x2194 counts as emoji for checkSmile() and yet has no string here.
    EXPECT_EQ(Codes::getSmileStringByCode(0x2194), QString());
}

TEST_F(RichTextSmilesCodesTest, theGrinningFaceStandsInForMissingPictures)
{
    const auto grinning = Codes::getSmileByCode("1f600");
    // The code must be written as the table has it: "a9" finds its own picture below, but "00a9"
    // falls back to the grinning face.
    for (const char* hex : {"1F600", "1f9c1", "00a9", "x", ""})
        EXPECT_EQ(Codes::getSmileByCode(hex), grinning) << hex;
    EXPECT_NE(Codes::getSmileByCode("a9"), grinning);
    // checkSmile() refuses 0x1F9C0, but a picture can still be found under its code.
    EXPECT_NE(Codes::getSmileByCode("1f9c0"), grinning);

    // The picture is shared by all who ask for it, so dispose() from one of them must leave its
    // pixels alone. Yellow has more red than blue, while an emptied or grey pixel would have equal
    // parts.
    grinning->dispose();
    const Argb middle = grinning->pixel(grinning->width() / 2, grinning->height() / 4);
    EXPECT_GT(middle >> 16 & 0xFF, middle & 0xFF) << "a yellow face, still there after its user let go";
}

TEST_F(RichTextSmilesCodesTest, recentEmojiStandInTheOrderOfTheirUse)
{
    for (const int pick : {0, 1, 2})
        Codes::addSmileToRecent(face(pick));
    // All have one use, so only the order of picking counts.
    EXPECT_EQ(recent(), "C1 B1 A1 ");
    Codes::addSmileToRecent(face(1));
    EXPECT_EQ(recent(), "B2 C1 A1 ");
    Codes::addSmileToRecent(face(2));
    EXPECT_EQ(recent(), "C2 B2 A1 ") << "the latest pick comes first";
    Codes::addSmileToRecent(face(2));
    Codes::addSmileToRecent(face(3));
    // C has three uses and leads. D is the latest pick, but its single use puts it behind B with
    // two and before A with one.
    EXPECT_EQ(recent(), "C3 B2 D1 A1 ");
}

TEST_F(RichTextSmilesCodesTest, sixtyRecentEmojiAreKept)
{
    const Smiles& animals = Codes::emojiCategories()[2];
    // The category has 75 entries, so these are 61 different picks with one use each. The first,
    // animals[0], is the oldest and drops out, which leaves animals[1] at the end.
    for (int i = 0; i < 61; ++i)
        Codes::addSmileToRecent(animals[i]);
    EXPECT_EQ(Codes::recentSmiles().size(), 60u);
    EXPECT_EQ(Codes::recentSmiles().front(), animals[60]);
    EXPECT_EQ(Codes::recentSmiles().back(), animals[1]);
}

TEST_F(RichTextSmilesCodesTest, recentEmojiOutliveTheRun)
{
    // An entry is code, text and uses. 0x41 is no emoji and 5 is no entry, so only the first of
    // the three may come back.
    Store::save("recentSmiles", QJsonArray {QJsonArray {0x1F60B, QString(), 7}, QJsonArray {0x41, "A", 3}, 5});
    Codes::loadRecentFromStore();
    // Loading finishes later, so the list has to be waited for.
    ASSERT_TRUE(untilTrue([] { return !Codes::recentSmiles().empty(); }));
    EXPECT_EQ(recent(), "B7 ") << "only emoji come back";

    Auth::not_recomendet_setAuth("session");
    Codes::addSmileToRecent(face(0));
    Codes::saveRecentToStore();
    QJsonValue saved;
    Store::load("recentSmiles", [&saved](const QJsonValue& value, bool) { saved = value; });
    ASSERT_TRUE(untilTrue([&saved] { return saved.isArray(); }));
    // The stored text was empty, but the saved one is that of the face: the text comes from the
    // emoji table and not from the old entry. The seven uses put it before the new pick.
    EXPECT_EQ(saved, (QJsonArray {QJsonArray {0x1F60B, face(1)->text, 7}, QJsonArray {0x1F60A, face(0)->text, 1}}));

    SessionEnd::come();
    EXPECT_EQ(recent(), "") << "the next user begins anew";
}
