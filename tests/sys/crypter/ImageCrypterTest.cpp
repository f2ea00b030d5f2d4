/*
 * Covers the ciphers for picture files and the two helpers beside them, a stream cipher and a
 * lenient base64 reader. ImageCrypter puts a byte 1 in front and adds the key to the bytes, a
 * slice in each frame, so its tests run a job to the end and count frames. ImageCrypterOld works
 * within the call, and its operations undo themselves when applied twice with the same key. Fixed
 * bytes hold the formats where going there and back would not notice a change.
 */
#include "sys/crypter/ImageCrypter.h"

#include "support/StageTest.h"
#include "sys/crypter/Base64Modified.h"
#include "sys/crypter/ImageCrypterOld.h"
#include "sys/crypter/Salsa20.h"

class ImageCrypterTest : public StageTest {
protected:
    // Runs the job to its end and counts its frames; 0 for within the call.
    QByteArray run(decltype(&ImageCrypter::encrypt) operation, const QByteArray& input, const QString& key)
    {
        std::optional<QByteArray> result;
        operation(input, key, [&](const QByteArray& output) { result = output; });
        for (m_frames = 0; !result && m_frames < 100; ++m_frames)
            frames();
        // The words stand for a callback that never came, which differs from an empty result.
        return result.value_or("no answer");
    }

    int m_frames = 0;
};

TEST_F(ImageCrypterTest, worksFiveThousandBytesAFrame)
{
    const QString key = "0123456"; // does not fit into the slices
    // The count is size / 5000 + 1, so a full slice at the end costs one more frame: 4999 bytes
    // take 1, 5000 take 2, and both 10000 and 12000 take 3.
    for (auto [size, count] : {std::pair {0, 1}, {4999, 1}, {5000, 2}, {10000, 3}, {12000, 3}}) {
        const QByteArray plain = QByteArray("\xff\xd8 picture \0", 11).repeated(1100).left(size);
        const QByteArray enciphered = run(&ImageCrypter::encrypt, plain, key);
        EXPECT_EQ(count, m_frames) << size;
        EXPECT_EQ(size + 1, enciphered.size());
        if (size > 5000) {
            // The key must run on across slices: 5000 % 7 = 2, so the second slice starts with the
            // key's "2" and not with its first character. The index is one higher in the output
            // because of the leading byte.
            EXPECT_EQ(char(plain[5000] + key[5000 % 7].unicode()), enciphered[5001]);
        }
        EXPECT_EQ(plain, run(&ImageCrypter::decrypt, enciphered, key));
        EXPECT_EQ(count, m_frames) << size;
    }
}

TEST_F(ImageCrypterTest, addsTheLowByteOfEachKeyUnit)
{
    // Sums wrap at 256: 0xFA + 10 = 0x104 leaves 04, and 0 + 300 = 0x12C leaves 2C.
    EXPECT_EQ(
        QByteArray("\x01\x04\x2c"), run(&ImageCrypter::encrypt, QByteArray("\xfa\0", 2), QString("\n") + QChar(300)));
    // An empty key changes nothing but still puts the byte 1 in front. The literal is in two parts
    // because a, b and c would otherwise be read as further hex digits.
    EXPECT_EQ(QByteArray("\x01"
                         "abc"),
        run(&ImageCrypter::encrypt, "abc", ""));
}

TEST_F(ImageCrypterTest, otherFilesComeBackAtOnce)
{
    // Without the leading byte 1 a file counts as not enciphered and is given back unchanged.
    for (const char* bytes : {"",
             "\x02"
             "abc"}) {
        EXPECT_EQ(QByteArray(bytes), run(&ImageCrypter::decrypt, bytes, "key"));
        EXPECT_EQ(0, m_frames);
    }
}

TEST(ImageCrypterOldTest, undoesItsOwnWork)
{
    QList<int> key;
    for (int i = 0; i < 24; ++i)
        key += i * 11;
    const QByteArray plain
        = QByteArray::fromHex("ffd8ffdb00430a0b0c0d0e0fff00ff00aabbccddeeffda0102030405ff001122ffd9");
    QByteArray data = plain;
    // A picture that was never enciphered has no list at its end, so there is nothing to undo and
    // the result is false.
    EXPECT_FALSE(ImageCrypterOld::decryptJPEG(data, key));
    ImageCrypterOld::cryptJPEG(data, key);
    const QByteArray enciphered = data;
    // The start of the file and the seven bytes from ffda on stay as they are, while the picture's
    // other data changes. What is appended behind the picture is left out of the comparison.
    EXPECT_EQ("ffd8ffdb00430aa2d1352a25ff0056dd3b42de9c66ffda0102030405ff00b8ffffd9",
        enciphered.left(plain.size()).toHex().toStdString());
    EXPECT_EQ(plain, ImageCrypterOld::cryptJPEG(data, key));
    data = enciphered;
    EXPECT_TRUE(ImageCrypterOld::decryptJPEG(data, key));
    EXPECT_EQ(plain, data);

    // A list that was cut, or claims more than there is, must not cost the picture.
    for (const QByteArray& damaged :
        {enciphered.chopped(3), QByteArray(enciphered).replace(plain.size() + 8, 4, "\xff\xff\xff\xff")}) {
        data = damaged;
        EXPECT_FALSE(ImageCrypterOld::decryptJPEG(data, key));
        EXPECT_EQ(damaged, ImageCrypterOld::cryptJPEG(data, key));
    }
}

TEST(ImageCrypterOldTest, wholeFilesComeBackTheSecondTime)
{
    const QByteArray plain = QByteArray::fromHex("00ff10");
    const auto apply = [&](auto operation, const QList<int>& key, int times) {
        QByteArray data = plain;
        for (int i = 0; i < times; ++i)
            operation(data, key);
        return data;
    };
    QList<int> key;
    for (int i = 0; i < 32; ++i)
        key += i;
    for (const auto operation : {&ImageCrypterOld::encode, &ImageCrypterOld::encodeXOR}) {
        // Only the first three bytes are compared, so that something appended could not pass for a
        // changed picture.
        EXPECT_NE(apply(operation, key, 1).left(3), plain);
        EXPECT_EQ(apply(operation, key, 2), plain);
    }
    // The key starts again after its second number: 00 ^ 01 = 01, FF ^ FF = 00, 10 ^ 01 = 11.
    EXPECT_EQ(apply(&ImageCrypterOld::cryptJpegXOR, {1, 255}, 1), QByteArray::fromHex("010011"));
    EXPECT_EQ(apply(&ImageCrypterOld::decryptJpegXOR, {}, 1), plain);
}

TEST(ImageCrypterOldTest, searchesBytes)
{
    const QByteArray haystack = QByteArray::fromHex("ddddddff");
    // The search has to go back after a partial match: at 0 it finds dd dd and then dd instead of
    // ff, and the whole needle begins at 1.
    EXPECT_EQ(1u, ImageCrypterOld::searchBytes(QByteArray::fromHex("ddddff"), haystack));
    EXPECT_EQ(2u, ImageCrypterOld::searchBytes("\xdd", haystack, 2));
    // Not found is -1 as an unsigned 32-bit number. An empty needle and one longer than the
    // haystack give it too.
    EXPECT_EQ(4294967295u, ImageCrypterOld::searchBytes("\xdd", haystack, 3));
    EXPECT_EQ(4294967295u, ImageCrypterOld::searchBytes("", haystack));
    EXPECT_EQ(4294967295u, ImageCrypterOld::searchBytes(haystack, "\xdd"));
}

TEST(Salsa20Test, publishedKeyStream)
{
    // The cipher's published test vectors for 128-bit keys, set 1, vector 0
    Salsa20 stream(QByteArray("\x80") + QByteArray(15, '\0'), QByteArray(8, '\0'));
    // Enciphering zeros gives the key stream itself.
    const QByteArray zeros(256, '\0');
    // The first call ends within a 64-byte block, so the second has to go on at byte 36 of that
    // block.
    QByteArray bytes = stream.crypt(zeros, 0, 100);
    bytes += stream.crypt(zeros, 100, 156);
    EXPECT_EQ("4dfa5e481da23ea09a31022050859936da52fcee218005164f267cb65f5cfd7f"
              "2b4f97e0ff16924a52df269515110a07f9e460bc65ef95da58f740b7d1dbb0aa",
        bytes.left(64).toHex().toStdString());
    EXPECT_EQ("da9c1581f429e0a00f7d67e23b730676", bytes.mid(192, 16).toHex().toStdString());

    stream.setPosition(130);
    EXPECT_EQ(bytes.mid(130, 20), stream.crypt(zeros, 0, 20));
    EXPECT_EQ(150u, stream.getPosition());
}

TEST(Base64ModifiedTest, readsUpToTheFirstStrangeCharacter)
{
    // Bits that don't fill a byte are dropped: "Y" has 6 and gives nothing, "YQ" has 12 and gives
    // one byte. After a space, a line feed, "=" or "-" the rest is not read, so "YW Jj" gives just
    // "a".
    const std::pair<const char*, const char*> cases[] = {{"YWJj", "abc"}, {"YQ==", "a"}, {"YQ", "a"}, {"YWI", "ab"},
        {"YWJj\nZGVm", "abc"}, {"YW Jj", "a"}, {"YWJj====", "abc"}, {"YQ==YWJj", "a"}, {"Y", ""}, {"", ""}, {"=", ""},
        {"YWJjé", "abc"}, {"YWJjZG-m", "abcd"}, {"+/+/", "\xfb\xff\xbf"}};
    for (const auto& [text, bytes] : cases)
        EXPECT_EQ(QByteArray(bytes), Base64Modified::decode(QString::fromUtf8(text))) << text;
    // Lengths 0 to 3 cover each kind of padding.
    for (const char* bytes : {"", "a", "ab", "abc"})
        EXPECT_EQ(bytes, Base64Modified::decode(Base64Modified::encode(bytes)));
}
