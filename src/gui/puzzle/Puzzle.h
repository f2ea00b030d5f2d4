#pragma once

#include "sys/signals/Signal.h"

#include <QSize>

class PayTaskVO;
class Sprite;
class Stage;

// The picture that a partner sells: some of its cells can be looked at, the whole is to be bought.
class Puzzle {
public:
    static void setStage(Stage* stage, const std::shared_ptr<Sprite>& layer);
    static void setSize(int width, int height);

    struct Item {
        std::shared_ptr<PayTaskVO> task {}; // the purchase
        QString url {}; // may end in the picture's key
        bool crypt = false;
        QSize size {}; // its own, as far as its message says
        QString name {};
        QString smallPreview {};
    };
    // Open it first, then give it the picture.
    static void openPuzzle();
    static void add(const Item& item);
    static void closePuzzle(bool useAnimation = true, double delaySeconds = 0);
    static bool isOpened();

    static inline constinit Signal<> S_PUZZLE_OPENED {"Puzzle.S_PUZZLE_OPENED"};
    static inline constinit Signal<> S_PUZZLE_CLOSED {"Puzzle.S_PUZZLE_CLOSED"}; // once it has gone
};
