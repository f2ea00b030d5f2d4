// Reading 10,000 chat texts of 100 characters.

#include "Measure.h"
#include "sys/crypter/Crypter.h"

#include <QStringList>

namespace {
constexpr int texts = 10000;
constexpr int rounds = 21;
constexpr double mostMilliseconds = 50;
}

int main()
{
    const QString key = QStringLiteral("0123456789abcdefghijABCDEFGHIJxy");
    // The phrase has 22 characters; five of them make 110, cut to 100. The Cyrillic letters take
    // two bytes each in UTF-8.
    const QString words = QStringLiteral("Привет, see you at 8! ").repeated(5).left(100);
    QStringList ciphered;
    for (int i = 0; i < texts; ++i)
        ciphered += Crypter::crypt(words, key);
    bool right = true;
    const double read = middleMilliseconds(rounds, [&](int) {
        // After one wrong text `&&` skips the remaining decryptions, which makes the time too
        // short, but `right` then fails the run anyway.
        for (const QString& text : ciphered)
            right = right && Crypter::decrypt(text, key) == words;
    });
    return check("reading 10,000 texts", read, mostMilliseconds, "ms") && right ? 0 : 1;
}
