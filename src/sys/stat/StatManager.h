#pragma once

#include <QString>

// Tells the makers how a new user gets along in his first ten minutes.
class StatManager {
public:
    // Once a run.
    static void init();

    // What the user does. Nothing is sent after the ten minutes.
    static void button(const QString& title);
    static void screen(const QString& classText); // "[class RootScreen]"
    static void sendMyInfo(bool isStart = false);
};
