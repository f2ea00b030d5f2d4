#pragma once

#include <QByteArray>
#include <QRandomGenerator>

// What a broken server, or somebody on the way, might make of an answer: values of another kind, lists and names that
// are missing, bytes that were lost. The same seed damages the same.
class Damage {
public:
    explicit Damage(quint32 seed)
        : m_dice(seed)
    {
    }

    QByteArray of(const QByteArray& answer);

private:
    QRandomGenerator m_dice;
};
