/*
 * Writes texts and numbers with the 62 symbols of a given order and reads them back. The
 * constructor builds the table from symbol to value; numeral() and number() convert single
 * numbers, and the text methods are built on these two. A text is hidden by adding the units of a
 * repeated key to its own units, so keys must not be empty. Chat texts use groups of varying
 * width, request bodies fixed pairs, and lock() puts AES beneath the chat form.
 */
#include "Cipher.h"

#include <QRandomGenerator>
#include <openssl/evp.h>
#include <stdexcept>

namespace {
using Bytes = unsigned char*;

// As the "enc" command of OpenSSL writes it.
QByteArray salted(const QByteArray& text, const QByteArray& passPhrase)
{
    QByteArray salt(8, 0);
    for (char& byte : salt)
        byte = char(QRandomGenerator::system()->bounded(256));
    unsigned char key[EVP_MAX_KEY_LENGTH];
    unsigned char start[EVP_MAX_IV_LENGTH];
    // Key and start vector come from the PIN and a random salt, so the same text under the same
    // PIN looks different each time.
    EVP_BytesToKey(EVP_aes_256_cbc(), EVP_md5(), Bytes(salt.data()), Bytes(passPhrase.data()), int(passPhrase.size()),
        1, key, start);
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(
        EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
    // Room for the padding, which adds 1 to 16 bytes: 20 bytes of text become 32.
    QByteArray result(text.size() + EVP_MAX_BLOCK_LENGTH, 0);
    int size = 0;
    int rest = 0;
    if (!EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, key, start)
        || !EVP_EncryptUpdate(cipher.get(), Bytes(result.data()), &size, Bytes(text.data()), int(text.size()))
        || !EVP_EncryptFinal_ex(cipher.get(), Bytes(result.data()) + size, &rest))
        throw std::runtime_error("AES");
    // The salt travels in clear after the mark, since the reader needs it to derive the same key.
    return "Salted__" + salt + result.left(size + rest);
}
}

Cipher::Cipher(const QString& order)
    : m_order(order)
{
    // -1 marks characters that are no symbols, which number() refuses.
    m_values.fill(-1);
    for (int i = 0; i < order.size(); ++i)
        m_values[order[i].unicode() % m_values.size()] = i;
}

QString Cipher::numeral(qint64 number) const
{
    QString result;
    // Runs at least once, so that 0 gives one symbol and not an empty text. 125 is 2 * 62 + 1 and
    // gives the symbols of 2 and 1.
    do {
        result.prepend(m_order[number % 62]);
        number /= 62;
    } while (number > 0);
    return result;
}

std::optional<qint64> Cipher::number(QStringView numeral) const
{
    qint64 result = 0;
    // Ten symbols stay below 62^10, about 8.4e17, which fits into qint64; an eleventh could
    // overflow it.
    if (numeral.isEmpty() || numeral.size() > 10)
        return {};
    for (QChar symbol : numeral) {
        if (symbol.unicode() >= m_values.size() || m_values[symbol.unicode()] < 0)
            return {};
        result = result * 62 + m_values[symbol.unicode()];
    }
    return result;
}

QString Cipher::crypt(const QString& text, const QString& key) const
{
    QString result;
    for (qsizetype i = 0; i < text.size(); ++i) {
        // 'A' (65) and key unit 'a' (97) make 162, two symbols without a mark. A sum below 62 has
        // one symbol and gets ".", a sum from 3,844 on has three and gets "-". Two units make at
        // most 131,070, so there are never four.
        const QString digits = numeral(text[i].unicode() + key[i % key.size()].unicode());
        result += digits.size() == 1 ? "." + digits : digits.size() == 3 ? "-" + digits : digits;
    }
    return result;
}

QString Cipher::lock(const QString& text, const QString& pin, const QString& key) const
{
    return '!' + crypt(QString::fromLatin1(salted(text.toUtf8(), pin.toUtf8()).toBase64()), key);
}

qsizetype Cipher::width(QChar mark) { return mark == '-' ? 4 : 2; }

QString Cipher::decrypt(const QString& cipher, const QString& key) const
{
    QString result;
    // i counts characters and unit counts groups; the key goes by units, as in crypt().
    for (qsizetype i = 0, unit = 0; i < cipher.size(); i += width(cipher[i]), ++unit) {
        QStringView group = QStringView(cipher).mid(i, width(cipher[i]));
        if (group.front() == '-' || group.front() == '.')
            group = group.mid(1);
        result += QChar(char16_t(number(group).value_or(0) - key[unit % key.size()].unicode()));
    }
    return result;
}

bool Cipher::isCipher(const QString& text) const
{
    qsizetype i = 0;
    while (i < text.size()) {
        const qsizetype marked = text[i] == '-' || text[i] == '.';
        const QStringView digits = QStringView(text).mid(i + marked, width(text[i]) - marked);
        // mid() stops at the end of the text, so a last group that was cut off is too short and
        // fails here. An empty text passes.
        if (digits.size() != width(text[i]) - marked || !number(digits))
            return false;
        i += width(text[i]);
    }
    return true;
}

std::optional<QString> Cipher::openRequest(const QString& body) const
{
    constexpr int keyLength = 32;
    if (body.size() < keyLength || body.size() % 2 != 0)
        return {};
    QString result;
    for (qsizetype i = keyLength; i < body.size(); i += 2) {
        const auto sum = number(QStringView(body).mid(i, 2));
        // The key comes first in the body and repeats: the pair at 32 uses its character 0, and so
        // does the pair at 96. A difference below zero cannot come from adding a key, so the body
        // counts as damaged.
        const int unit = int(sum.value_or(0)) - body[(i - keyLength) / 2 % keyLength].unicode();
        if (!sum || unit < 0)
            return {};
        result += QChar(char16_t(unit));
    }
    return result;
}
