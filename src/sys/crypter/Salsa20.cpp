/*
 * Produces a Salsa20 key stream in blocks of 64 bytes and XORs it with data, so the same operation
 * enciphers and deciphers. The constructor lays out the starting words, blockAt mixes a copy of
 * them for one block number, and crypt uses the bytes in turn. m_position carries on from call to
 * call, so both directions must start from the same position.
 */
#include "sys/crypter/Salsa20.h"

#include "sys/applicationError/ApplicationError.h"

#include <QtEndian>

#include <bit>

namespace {
constexpr int blockSize = 64;

void quarterRound(quint32& a, quint32& b, quint32& c, quint32& d)
{
    b ^= std::rotl(a + d, 7);
    c ^= std::rotl(b + a, 9);
    d ^= std::rotl(c + b, 13);
    a ^= std::rotl(d + c, 18);
}
}

Salsa20::Salsa20(const QByteArray& key, const QByteArray& nonce, int rounds)
    : m_rounds(rounds)
{
    if (key.size() != 16)
        throw ApplicationError("key is not 16 bytes");
    if (nonce.size() != 8)
        throw ApplicationError("nonce is not 8 bytes");
    // blockAt does two rounds per pass, one on columns and one on rows.
    if (rounds % 2 != 0)
        throw ApplicationError("rounds must be even");

    const auto word
        = [](const QByteArray& bytes, int index) { return qFromLittleEndian<quint32>(bytes.constData() + index * 4); };
    // A key of 16 bytes fills both key areas, hence its words appear twice. The two zeros are
    // words 8 and 9, where blockAt puts the block number.
    m_state = {0x61707865, word(key, 0), word(key, 1), word(key, 2), word(key, 3), 0x3120646e, word(nonce, 0),
        word(nonce, 1), 0, 0, 0x79622d36, word(key, 0), word(key, 1), word(key, 2), word(key, 3), 0x6b206574};
}

Salsa20::Block Salsa20::blockAt(quint64 index) const
{
    Block start = m_state;
    start[8] = static_cast<quint32>(index);
    start[9] = static_cast<quint32>(index >> 32);
    Block x = start;
    for (int round = 0; round < m_rounds; round += 2) {
        quarterRound(x[0], x[4], x[8], x[12]);
        quarterRound(x[5], x[9], x[13], x[1]);
        quarterRound(x[10], x[14], x[2], x[6]);
        quarterRound(x[15], x[3], x[7], x[11]);
        quarterRound(x[0], x[1], x[2], x[3]);
        quarterRound(x[5], x[6], x[7], x[4]);
        quarterRound(x[10], x[11], x[8], x[9]);
        quarterRound(x[15], x[12], x[13], x[14]);
    }
    // Without this addition the mixing could be run backwards to the starting words.
    for (int i = 0; i < 16; ++i)
        x[i] += start[i];
    return x;
}

QByteArray Salsa20::crypt(const QByteArray& input, qsizetype offset, qsizetype length)
{
    QByteArray output = input.mid(offset, length);
    Block block = blockAt(m_position / blockSize);
    for (char& byte : output) {
        const int place = m_position % blockSize;
        // Position 70 is byte 6 of block 1: word 1, shifted by 16 bits.
        byte ^= static_cast<char>(block[place / 4] >> (place % 4 * 8));
        if (++m_position % blockSize == 0)
            block = blockAt(m_position / blockSize);
    }
    return output;
}
