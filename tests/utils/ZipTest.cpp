/*
 * Packs and unpacks byte strings, from none up to 100000 bytes, and expects a false result for
 * cut, foreign or no input.
 */
#include "utils/Zip.h"

#include <gtest/gtest.h>

TEST(ZipTest, unpacksWhatIsWholeOnly)
{
    const QByteArray large = QByteArray("0123456789").repeated(10000);
    for (const QByteArray& bytes : {QByteArray(), QByteArray("a"), large})
        EXPECT_EQ(bytes, Zip::unpack(Zip::pack(bytes)));
    EXPECT_FALSE(Zip::unpack(Zip::pack(large).chopped(5)));
    EXPECT_FALSE(Zip::unpack("plain text"));
    // Packed emptiness unpacks to empty bytes, but no bytes at all are not a packed form.
    EXPECT_FALSE(Zip::unpack(""));
}
