/*
 * Checks how cells of a PuzzleBoard are opened, counted, recorded and restored. Each piece of the
 * test picture has a colour of its own, so one pixel from the middle of a cell tells which piece
 * lies there. A record is taken from one board and given to a fresh one of the same shape, which
 * must either show the same or stay untouched.
 */
#include "gui/puzzle/PuzzleBoard.h"

#include "platform/Pixels.h"
#include "support/StageTest.h"

#include <QJsonArray>
#include <set>

namespace {
// Twelve cells, of which six may be opened.
constexpr PuzzleBoard::Shape shape {.columns = 3, .rows = 4, .cellsToOpen = 6};
constexpr Argb black = 0xFF000000;

// Each cell's piece has its number as its colour.
std::shared_ptr<Pixels> numbered()
{
    // Three columns of 33 and four rows of 20 leave a strip of 1 at the right and of 3 at the
    // bottom that belongs to no cell.
    auto picture = make<Pixels>(100, 83, false);
    // Cell 5 is column 2 of row 1, so it fills the box at 66, 20 with 0xFF000006. Counting from 1
    // keeps every piece different from black, the colour read from closed cells.
    for (int cell = 0; cell < 12; ++cell)
        picture->fill({cell % 3 * 33, cell / 3 * 20, 33, 20}, black + Argb(cell + 1));
    return picture;
}

class PuzzleBoardTest : public StageTest {
protected:
    std::vector<Argb> shown(const PuzzleBoard& board)
    {
        const auto picture = make<Pixels>(100, 83, false);
        picture->draw(board);
        std::vector<Argb> colours;
        for (int cell = 0; cell < 12; ++cell)
            colours.push_back(picture->pixel(board.boxOf(cell).center().x(), board.boxOf(cell).center().y()));
        return colours;
    }
};
}

TEST_F(PuzzleBoardTest, sixCellsOpenAndAreTheSameTheNextTime)
{
    const auto board = make<PuzzleBoard>(numbered(), shape);
    board->shuffle();
    // The second point lies in the strip at the right and the third in the one below, so neither
    // opens anything. The others open cell 0 and, from column 1 of row 2, cell 7.
    for (const QPointF point : {QPointF(1, 1), QPointF(99.5, 1), QPointF(50, 81), QPointF(50, 50)})
        EXPECT_EQ(board->open(board->cellAt(point)), point.x() < 99 && point.y() < 80) << point.x();
    EXPECT_FALSE(board->open(0)) << "it is open already";
    // Cells 1 to 4 bring the number of open ones to six. The remaining calls must change nothing.
    for (int cell = 1; cell < 12; ++cell)
        board->open(cell);
    EXPECT_FALSE(board->hasFreeCells());
    const std::vector<Argb> colours = shown(*board);
    EXPECT_EQ(std::ranges::count(colours, black), 6);
    // Six pieces and the black of the closed cells.
    EXPECT_EQ(std::set(colours.begin(), colours.end()).size(), 7u) << "each shows a piece of its own";

    const auto again = make<PuzzleBoard>(numbered(), shape);
    // This board was never shuffled, so the order of its pieces can only come from the record.
    EXPECT_TRUE(again->restore(board->record()));
    EXPECT_EQ(shown(*again), colours);
    EXPECT_FALSE(again->hasFreeCells());
}

TEST_F(PuzzleBoardTest, aDamagedRecordStartsANewGame)
{
    const auto board = make<PuzzleBoard>(numbered(), shape);
    board->open(5);
    const QJsonObject good = board->record();
    // No order at all, one that is too short, one with 10 twice and 11 missing, and one with a
    // number far beyond the last cell.
    for (const QJsonArray& order :
        {QJsonArray {}, QJsonArray {0, 1, 2}, QJsonArray {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 10},
            QJsonArray {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 4000000}}) {
        QJsonObject record = good;
        record["shuffledIndexes"] = order;
        const auto other = make<PuzzleBoard>(numbered(), shape);
        EXPECT_FALSE(other->restore(record));
        // A refused record must leave nothing half restored.
        EXPECT_TRUE(other->isUntouched());
    }
    QJsonObject record = good;
    record["openedIndexes"] = QJsonArray {-1, 12, 5, 5, "x"};
    const auto other = make<PuzzleBoard>(numbered(), shape);
    // Unlike a bad order, bad entries among the open cells do not spoil the record. -1 and 12 lie
    // outside 0 to 11, the second 5 counts once, and "x" comes out as cell 0.
    EXPECT_TRUE(other->restore(record));
    EXPECT_EQ(other->record().value("openedIndexes"), QJsonArray({5, 0})) << "what is no cell is left out";
}
