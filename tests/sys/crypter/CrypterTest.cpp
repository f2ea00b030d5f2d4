/*
 * Pins down the text cipher, its base 62 numbers, the tile scrambling of pictures and the AES form
 * for PIN texts. The text cipher adds a key unit to each text unit and writes the sum in base 62.
 * Most tests go there and back again, and fixed values hold the format itself, since stored texts
 * and other clients depend on it. The versions that work over several frames are driven by hand
 * and compared with the direct ones.
 */
#include "sys/crypter/Crypter.h"

#include "Config.h"
#include "support/StageTest.h"
#include "sys/imageManager/ImageBitmapData.h"

#include <cmath>

namespace {
const QString chatKey = "Ab9xQ0mKz7Lr2TnW5cVe8HsD1fGj4PyU"; // as chats have them

QString cipherOf(int sum)
{
    // Halving keeps both units within 16 bits even for the largest sum: 131070 becomes 65535 and
    // 65535, and 61 becomes 30 and 31.
    const int first = sum / 2;
    return Crypter::crypt(QChar(char16_t(first)), QChar(char16_t(sum - first)));
}
}

class CrypterTest : public StageTest {
protected:
    // The frame that delivers the cipher text; 0 for within the call.
    int framesUntilDone(const QString& text, const QString& key)
    {
        bool done = false;
        Crypter::cryptAsync(text, key, [&](const QString& cipher) {
            done = true;
            m_cipher = cipher;
        });
        int count = 0;
        // The limit of 100 frames ends the loop if the callback never comes, so a result of 100
        // means that there was no answer.
        for (; !done && count < 100; ++count)
            frames();
        return count;
    }

    QString m_cipher;
};

TEST_F(CrypterTest, readsItsOwnTexts)
{
    // The surrogate pair, U+FFFF and the zero unit show that the cipher works on 16-bit units and
    // that no unit ends the text early.
    const QString text = QString::fromUtf8("Hi! Привет 你好 😀\n") + QChar(u'\uFFFF') + QChar(u'\0');
    // The keys are both shorter and longer than the 19 units of the text, so a short one has to
    // start again from its beginning.
    for (const QString& k :
        {QString("a"), chatKey, chatKey.repeated(3), QString::fromUtf8("ключ😀"), QString(QChar(u'\uFFFF'))}) {
        EXPECT_EQ(text, Crypter::decrypt(Crypter::crypt(text, k), k));
        EXPECT_EQ("", Crypter::decrypt(Crypter::crypt("", k), k));
    }
    EXPECT_NE(text, Crypter::decrypt(Crypter::crypt(text, chatKey), "other"));
}

TEST_F(CrypterTest, marksTheWidthOfEachSum)
{
    const QString symbols = Config::BASE62();
    EXPECT_EQ(QString(symbols[3]) + symbols[9], Crypter::crypt("a", "b")); // 97 + 98 = 3 * 62 + 9
    // Two digits need no mark and reach up to 61 * 62 + 61 = 3843. A smaller sum is "." and one
    // digit, a larger one "-" and three digits, so a reader knows from the first character how
    // many to take.
    const std::tuple<int, const char*, int> cases[]
        = {{61, ".", 2}, {62, "", 2}, {3843, "", 2}, {3844, "-", 4}, {131070, "-", 4}};
    for (const auto& [sum, mark, length] : cases) {
        EXPECT_EQ(length, cipherOf(sum).size()) << sum;
        EXPECT_TRUE(cipherOf(sum).startsWith(mark)) << sum;
    }
}

TEST_F(CrypterTest, textsOrKeysThatAreNone)
{
    EXPECT_EQ("", Crypter::crypt(QString(), chatKey));
    // A null key gives this fixed text instead of the clear one, so the secret does not leave by
    // mistake.
    EXPECT_EQ("NO KEY!", Crypter::crypt("secret", QString()));
    EXPECT_EQ("ab", Crypter::decrypt("ab", ""));
    EXPECT_EQ("abc", Crypter::decrypt("abc", chatKey));
    // What was never enciphered, or lost its end, gives some text.
    for (const char* text : {"-a", "ab-1", "..", "--", "a-b."})
        EXPECT_FALSE(Crypter::decrypt(text, chatKey).isEmpty()) << text;
}

TEST_F(CrypterTest, largeRequestBodiesTakeFewFrames)
{
    for (const int length : {0, 1, 90, 91, 180, 50'000}) {
        // The pattern has 8 characters, so one repetition more than length / 8 is enough to cut
        // from: 91 gives 12 * 8 = 96, cut to 91.
        const QString text = QString("{\"a\":~1}").repeated(length / 8 + 1).left(length);
        const int count = framesUntilDone(text, chatKey);
        EXPECT_GT(count, 0) << length;
        // For the longest text this means more than 500 units a frame, as 50'000 have to be done
        // in 99 frames at most.
        EXPECT_LT(count, 100) << length;
        EXPECT_EQ(Crypter::crypt(text, chatKey), m_cipher) << length;
    }
    // With an empty key there is nothing to compute: the text comes back as it was and within the
    // call.
    EXPECT_EQ(0, framesUntilDone("clear", ""));
    EXPECT_EQ("clear", m_cipher);
}

TEST_F(CrypterTest, numbersInBase62)
{
    const QString symbols = Config::BASE62();
    EXPECT_EQ(symbols.left(1), Crypter::getBaseNumber(0));
    EXPECT_EQ(QString(symbols[1]) + symbols[0], Crypter::getBaseNumber(62));
    // Numbers travel as doubles. The largest one here is still below 2^53, so each whole number up
    // to it is exact.
    for (double number : {1.0, 61.0, 3843.0, 41791234567.0, 999999999999999.0})
        EXPECT_EQ(number, Crypter::getNumberByBase(Crypter::getBaseNumber(number)));
    EXPECT_EQ("", Crypter::getBaseNumber(std::nan("")));
    EXPECT_EQ(0, Crypter::getNumberByBase(""));
    // A character that is no digit counts as -1, which gives -1 * 62 + 0 = -62.
    EXPECT_EQ(-62, Crypter::getNumberByBase(QString("!") + symbols[0]));
}

TEST_F(CrypterTest, readsTheTileOrderOfAChat)
{
    const QString symbols = Config::BASE62();
    // Each tile number takes three characters, filled up with dots at the left: "..0", "..7" and
    // ".10" in digits, the last being 1 * 62 + 0 = 62.
    EXPECT_EQ((std::vector {0, 7, 62}),
        Crypter::parseImageKey(QString("..") + symbols[0] + ".." + symbols[7] + "." + symbols[1] + symbols[0]));
    // 33 characters make 11 groups of three. The 32 of the plain chat key leave two over, and then
    // there is no tile order at all.
    EXPECT_EQ(11u, Crypter::parseImageKey(chatKey + "a").size());
    EXPECT_TRUE(Crypter::parseImageKey(chatKey).empty());
    EXPECT_TRUE(Crypter::parseImageKey(QString()).empty());
}

TEST_F(CrypterTest, putsTheTilesOfAPictureBack)
{
    // 2 x 2 tiles of 2 x 2 pixels in a picture that is one pixel wider than they are.
    const auto scrambled = make<ImageBitmapData>("picture", 5, 4);
    const Argb colours[] = {0xFF000001, 0xFF000002, 0xFF000003, 0xFF000004};
    for (int n = 0; n < 4; ++n)
        scrambled->fill({n % 2 * 2, n / 2 * 2, 2, 2}, colours[n]);

    // Place n of the clear picture takes the tile key[n] of the scrambled one: place 0 shows tile
    // 3, place 1 tile 2, place 2 tile 0 and place 3 tile 1.
    const auto clear = Crypter::decryptImage(*scrambled, {3, 2, 0, 1});
    EXPECT_EQ(colours[3], clear->pixel(0, 0));
    EXPECT_EQ(colours[2], clear->pixel(3, 1));
    EXPECT_EQ(colours[0], clear->pixel(1, 2));
    EXPECT_EQ(colours[1], clear->pixel(2, 3));
    // Column 4 belongs to no tile and keeps the colour the result was filled with.
    EXPECT_EQ(0xFF1100FF, clear->pixel(4, 0));
    EXPECT_EQ(colours[0], scrambled->pixel(0, 0));

    const int most = std::numeric_limits<int>::max();
    // Tile numbers outside the picture are passed over, so place 0 with its -1 keeps the fill
    // colour.
    EXPECT_EQ(0xFF1100FF, Crypter::decryptImage(*scrambled, {-1, most, 4000, -most})->pixel(0, 0));
    // No key, or more tiles than pixels: there is nothing to put back.
    EXPECT_EQ(colours[0], Crypter::decryptImage(*scrambled, {})->pixel(0, 0));
    EXPECT_EQ(colours[0], Crypter::decryptImage(*scrambled, std::vector<int>(10000))->pixel(0, 0));
}

TEST_F(CrypterTest, scramblesWhatItCanPutBack)
{
    constexpr int side = 30;
    const auto picture = make<ImageBitmapData>("picture", side, side);
    std::vector<int> tiles;
    for (int n = 0; n < side * side; ++n) {
        picture->setPixel(n % side, n / side, 0xFF000000 | n);
        // 7 and 900 have no common divisor, so each number from 0 to 899 comes exactly once. A
        // repeated number would lose a pixel for good.
        tiles.push_back((n * 7 + 3) % (side * side));
    }
    // cryptImage() disposes the picture it is given, so the comparison needs a copy made
    // beforehand.
    const auto original = make<ImageBitmapData>("copy", side, side);
    original->copyPixels(*picture, picture->rect(), {0, 0});

    std::shared_ptr<ImageBitmapData> scrambled;
    Crypter::cryptImage(picture, tiles, [&](const std::shared_ptr<ImageBitmapData>& result) { scrambled = result; });
    // The work is spread over frames, and the result is there in the third one, not before.
    frames(2);
    EXPECT_FALSE(scrambled);
    frames();
    ASSERT_TRUE(scrambled);
    EXPECT_EQ("picture.crypted", scrambled->name());
    EXPECT_TRUE(picture->isDisposed());
    EXPECT_NE(original->pixel(0, 0), scrambled->pixel(0, 0));

    const auto clear = Crypter::decryptImage(*scrambled, tiles);
    for (int n = 0; n < side * side; ++n)
        ASSERT_EQ(original->pixel(n % side, n / side), clear->pixel(n % side, n / side)) << n;
}

TEST_F(CrypterTest, pinTextsInTheFormOfOpenSsl)
{
    const QString text = QString::fromUtf8("Привет, PIN");
    EXPECT_EQ(text, Crypter::decryptAES("U2FsdGVkX18VsSsoSEV4UYR/4GmAG3sLLvtNmQtSKf8NJ12tCRcNslIcZk8Ksh9P\n", "1234"));
    for (const QString& clear : {QString(""), text, text.repeated(50)}) {
        EXPECT_EQ(clear, Crypter::decryptAES(Crypter::cryptAES(clear, "1234"), "1234"));
        // The same text and PIN give another cipher text each time, so two cipher texts can't be
        // compared to find equal clear ones.
        EXPECT_NE(Crypter::cryptAES(clear, "1234"), Crypter::cryptAES(clear, "1234"));
    }
    EXPECT_TRUE(Crypter::cryptAES("a", "1234").endsWith('\n'));
    // A long text is broken into lines of 64 characters and, unlike the short one above, has no
    // line feed at its end.
    const QStringList lines = Crypter::cryptAES(text.repeated(50), "1234").split('\n');
    EXPECT_EQ(64, lines[0].size());
    EXPECT_NE("", lines.last());
}

TEST_F(CrypterTest, wrongPinsGiveNothing)
{
    // A fixed one: of many, some wrong PIN always gives a readable text.
    const QString cipher = "U2FsdGVkX1+qtWfcJiLAnqdMdI9sLjpG1+LzbXnfVnI=";
    EXPECT_EQ("secret", Crypter::decryptAES(cipher, "1234"));
    for (int pin = 2000; pin < 3000; ++pin)
        EXPECT_EQ("", Crypter::decryptAES(cipher, QString::number(pin)));
    // Whatever can't be read gives an empty text, the same answer as for a wrong PIN: no text, no
    // base64, a start without content and a text cut within a block.
    for (const char* text : {"", "no base64!", "U2FsdGVkX18=", "U2FsdGVkX18VsSsoSEV4UYR/4GmAG3sLLvtNmQ=="})
        EXPECT_EQ("", Crypter::decryptAES(text, "1234")) << text;
}
