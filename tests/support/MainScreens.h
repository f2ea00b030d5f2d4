#pragma once

#include "platform/Stage.h"

class ScreenClass;

// Stands in for the shell's main layer, with empty home, chat, payments and login screens.
class MainScreens {
public:
    explicit MainScreens(Stage& stage);
    ~MainScreens();

    void show(const ScreenClass& screen);
    // What the app shows or is about to: "RootScreen", "ChatScreen c1"; "" before the first.
    QString shown() const;
};
