#pragma once

#include <QString>

// Tells the makers how a new user gets along in his first ten minutes.
class StatManager {
public:
    static void init();
    static void button(const QString& title);
    static void screen(const QString& classText);
};
