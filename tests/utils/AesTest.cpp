/*
 * Checks that sealed bytes open again under their own key, also when empty, and that a wrong key
 * or any tested change is refused.
 */
#include "utils/Aes.h"
#include "utils/Digest.h"

#include <gtest/gtest.h>

TEST(AesTest, sealedBytesOpenOnlyUnchangedAndUnderTheirKey)
{
    const QByteArray key = Digest::randomBytes(Aes::keySize);
    for (const QByteArray& plain : {QByteArray(), QByteArray("value"), QByteArray(5000, 'x')}) {
        QByteArray sealed = Aes::seal(plain, key);
        EXPECT_EQ(plain, Aes::open(sealed, key));
        // Sealing the same bytes twice must give different results.
        EXPECT_NE(sealed, Aes::seal(plain, key));
        EXPECT_FALSE(Aes::open(sealed, Digest::randomBytes(Aes::keySize)));
        EXPECT_FALSE(Aes::open(sealed.chopped(1), key));
        sealed.back() ^= 1;
        EXPECT_FALSE(Aes::open(sealed, key));
    }
    EXPECT_FALSE(Aes::open("", key));
}
