#pragma once

#include "world/World.h"

#include <QRandomGenerator>

// The people, talks and channels that a new world begins with.
class Seed {
public:
    explicit Seed(World& world);

    void found(); // the people of the server, the demo user, channels and bots
    void moveIn(User& user); // contacts and chats of a new user

    static constexpr auto demo = "u1000";
    static constexpr auto partner = "u2000";
    static constexpr auto support = "u2900";

private:
    World& m_world;
    QRandomGenerator m_chance;

    void talk(Chat& chat, const QStringList& lines, int count, qint64 lastTime);
    void showEverything(Chat& chat, const User& one, const User& other, qint64 lastTime);
    void makeChannels();
    void makeOwnChannel();
};
