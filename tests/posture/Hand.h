#pragma once

#include "Posture.h"

#include <functional>
#include <random>

// Does anything that a user might do, by chance.
class Hand {
public:
    Hand(Phone& phone, quint32 seed);

    // And says what.
    QString act();
    int chance(int count) { return int(m_chance() % quint32(count)); }

private:
    struct Deed {
        QString name;
        std::function<void()> act;
    };
    using Deeds = std::vector<Deed>;

    Deeds taps();
    Deeds typing();
    Deeds rows();
    Deeds drags();

    Phone& m_phone;
    std::minstd_rand m_chance;
};
