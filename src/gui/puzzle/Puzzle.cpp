#include "gui/puzzle/Puzzle.h"

#include "sys/echo/notYet.h"

void Puzzle::setStage(Stage*, const std::shared_ptr<Sprite>&) {}

void Puzzle::setSize(int, int) {}

void Puzzle::openPuzzle() { notYet("puzzles"); }

void Puzzle::add(const Item&) {}

void Puzzle::closePuzzle(bool, double) {}

bool Puzzle::isOpened() { return false; }
