#pragma once

#include <QByteArray>

#include <array>

// One key stream of the Salsa20 cipher for keys of 16 bytes.
class Salsa20 {
public:
    // Throws for a key of other than 16 bytes, a nonce of other than 8, or an odd number of rounds.
    Salsa20(const QByteArray& key, const QByteArray& nonce, int rounds = 20);

    // The bytes from `offset` on, XORed with the stream, which moves on by as many.
    QByteArray crypt(const QByteArray& input, qsizetype offset, qsizetype length);

    quint64 getPosition() const { return m_position; }
    void setPosition(quint64 position) { m_position = position; }

private:
    using Block = std::array<quint32, 16>;
    Block blockAt(quint64 index) const;

    Block m_state;
    int m_rounds;
    quint64 m_position = 0;
};
