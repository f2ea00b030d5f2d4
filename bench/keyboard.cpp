// What the chat's panels cost, compared with the least that the same pixels can cost.

#include "BenchPhone.h"
#include "Config.h"
#include "Measure.h"
#include "gui/puzzle/PuzzleBoard.h"
#include "platform/Pixels.h"
#include "platform/Stage.h"
#include "screens/keyboardScreens/InnerStickerScreen.h"
#include "sys/stickerManager/StickerManager.h"

namespace {
constexpr QSize twelveMegapixels(4000, 3000);
// Three columns by four rows make 12 cells, and all 12 are to be opened.
constexpr PuzzleBoard::Shape shape {.columns = 3, .rows = 4, .cellsToOpen = 12};
// Must not exceed the 12 cells, because each run opens the cell of its own number.
constexpr int runs = 11;
constexpr double mostCopiesOfACell = 3;
constexpr double mostDrawingsOfAPage = 2;

bool measureCells()
{
    const auto picture = make<Pixels>(twelveMegapixels.width(), twelveMegapixels.height(), false);
    const auto board = make<PuzzleBoard>(picture, shape);
    const QRect cell = board->boxOf(5);
    // The base is a new picture of the cell's size plus one copy of its pixels, so allocation
    // counts on this side too.
    const double copying = middleMilliseconds(
        runs, [&](int) { make<Pixels>(cell.width(), cell.height(), false)->copyPixels(*picture, cell, {}); });
    // Runs 0 to 10 open a different cell each, so no run meets one that is already open.
    const double opening = middleMilliseconds(runs, [&](int run) { board->open(run); });
    return check("opening a cell, compared with copying it", opening / copying, mostCopiesOfACell);
}

bool measureStickers(Stage& stage)
{
    const int width = int(stage.width());
    const int height = 4 * Config::FINGER_SIZE();
    const auto page = make<InnerStickerScreen>();
    stage.addChild(page->view());
    // Even runs show the first set of stickers, odd runs the second, so each call really changes
    // the page. At least two sets are needed.
    const auto change = [&](int run) {
        // `run` is captured by value, so the function does not depend on this call's variable. It
        // returns a reference, which avoids copying the set.
        page->initScreen(make<StickersData>([run]() -> auto& {
            return StickerManager::getAllStickers()[std::size_t(run % 2)].stickers;
        }));
        page->setWidthAndHeight(width, height);
        stage.tick();
    };
    // Both sets are shown once beforehand, so that work done only at first sight does not enter
    // the medians.
    change(0);
    change(1);
    const double drawing = middleMilliseconds(runs, [&](int) {
        page->activateScreen();
        StickerManager::S_WAITING_TIMER_ENDS.invoke(); // draws the rows on show anew
        stage.tick();
    });
    // A value of 2 means that changing the page takes twice as long as drawing its rows again.
    const bool good = check("changing to a page of stickers, compared with drawing its rows",
        middleMilliseconds(runs, change) / drawing, mostDrawingsOfAPage);
    page->dispose();
    return good;
}
}

int main(int argc, char** argv)
{
    const BenchPhone phone(argc, argv);
    const auto& stage = phone.stage;
    const bool good = measureCells();
    // The stickers come first in the condition, so they are measured even if the cells failed.
    return measureStickers(*stage) && good ? 0 : 1;
}
