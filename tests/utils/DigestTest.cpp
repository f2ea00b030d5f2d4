/*
 * Compares MD5, SHA-1 and HMAC-SHA256 with known digests in lowercase hex; the Cyrillic sample
 * matters because its digest depends on how text becomes bytes.
 */
#include "utils/Digest.h"

#include <gtest/gtest.h>

TEST(DigestTest, knownDigests)
{
    EXPECT_EQ("d41d8cd98f00b204e9800998ecf8427e", Digest::md5("").toStdString());
    EXPECT_EQ("8a669e9418750c81ab90ae159a8ec410", Digest::md5(QString::fromUtf8("Привет")).toStdString());
    EXPECT_EQ("a9993e364706816aba3e25717850c26c9cd0d89d", Digest::sha1("abc").toStdString());
    // RFC 4231, case 2
    EXPECT_EQ("5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843",
        Digest::hmacSha256("what do ya want for nothing?", "Jefe").toHex().toStdString());
}
