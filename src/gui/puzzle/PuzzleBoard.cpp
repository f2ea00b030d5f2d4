/*
 * Covers a picture's area with black cells between grid lines and, as cells are opened, lays
 * copied pieces of the picture over them. The order says which piece a cell shows; it begins as 0,
 * 1, 2 and so on, and restore or shuffle replaces it, which must happen before the first cell is
 * opened. Taps and restored records open cells through the same method, so its limits hold for
 * both.
 */
#include "gui/puzzle/PuzzleBoard.h"

#include "platform/Picture.h"
#include "platform/Pixels.h"
#include "utils/Convert.h"

#include <QJsonArray>
#include <QRandomGenerator>
#include <algorithm>
#include <numeric>

namespace {
constexpr Rgb lineColour = 0x2A2A2A;
constexpr int lineWidth = 4;

std::vector<int> numbers(const QJsonValue& list)
{
    std::vector<int> numbers;
    for (const QJsonValue& number : list.toArray())
        numbers.push_back(Convert::toInt32(number));
    return numbers;
}

QJsonArray toJson(const std::vector<int>& numbers)
{
    QJsonArray list;
    for (const int number : numbers)
        list.append(number);
    return list;
}

std::vector<int> inOrder(int count)
{
    std::vector<int> order(std::size_t(count), 0);
    std::iota(order.begin(), order.end(), 0);
    return order;
}
}

PuzzleBoard::PuzzleBoard(std::shared_ptr<Pixels> picture, const Shape& shape)
    : m_picture(std::move(picture))
    , m_shape(shape)
    , m_order(inOrder(shape.columns * shape.rows))
{
}

void PuzzleBoard::construct()
{
    const int width = m_picture->width();
    const int height = m_picture->height();
    const QSize cell = boxOf(0).size();
    graphics().fillRect(0, 0, width, height, 0);
    // The first lines begin 2 pixels outside the picture, and the clip cuts that part off.
    setClip(QRectF(m_picture->rect()));
    const auto place = [](int line, int lines, int size) { return line * size - (line < lines ? lineWidth / 2 : 0); };
    for (int i = 0; i <= m_shape.columns; ++i)
        graphics().fillRect(place(i, m_shape.columns, cell.width()), 0, lineWidth, height, lineColour);
    for (int i = 0; i <= m_shape.rows; ++i)
        graphics().fillRect(0, i * cell.height() - lineWidth / 2, width, lineWidth, lineColour);
}

// --- The order ---

void PuzzleBoard::shuffle() { std::shuffle(m_order.begin(), m_order.end(), *QRandomGenerator::global()); }

bool PuzzleBoard::restore(const QJsonObject& record)
{
    const std::vector<int> order = numbers(record["shuffledIndexes"]);
    // The same numbers as now, in whatever order, mean as many cells and valid pieces. Otherwise
    // the board stays as it was, and the caller can shuffle it.
    if (!std::is_permutation(order.begin(), order.end(), m_order.begin(), m_order.end()))
        return false;
    // Before the loop, since open looks up the piece of a cell here. It also refuses repeated,
    // invalid or surplus numbers.
    m_order = order;
    for (const int cell : numbers(record["openedIndexes"]))
        open(cell);
    return true;
}

QJsonObject PuzzleBoard::record() const
{
    QJsonArray map;
    for (int cell = 0; cell < cells(); ++cell)
        map.append(isOpen(cell) ? 1 : 0);
    // Of these, restore reads the two lists of indexes.
    return {
        {"shuffledIndexes", toJson(m_order)},
        {"openedCellsMap", map},
        {"openedCellsCount", int(m_opened.size())},
        {"openedIndexes", toJson(m_opened)},
    };
}

// --- Cells ---

QRect PuzzleBoard::boxOf(int cell) const
{
    // Whole pixels: 103 in 4 columns gives 25, and the last 3 belong to no cell. Cell 5 is then in
    // column 1 of row 1 and begins at x = 25.
    const QSize size(m_picture->width() / m_shape.columns, m_picture->height() / m_shape.rows);
    return {QPoint(cell % m_shape.columns * size.width(), cell / m_shape.columns * size.height()), size};
}

int PuzzleBoard::cellAt(QPointF own) const
{
    for (int cell = 0; cell < cells(); ++cell)
        if (QRectF(boxOf(cell)).contains(own))
            return cell;
    return -1;
}

bool PuzzleBoard::isOpen(int cell) const { return std::ranges::find(m_opened, cell) != m_opened.end(); }

bool PuzzleBoard::open(int cell)
{
    // This also turns away the -1 of cellAt.
    if (cell < 0 || cell >= cells() || isOpen(cell) || !hasFreeCells())
        return false;
    m_opened.push_back(cell);
    const QRect box = boxOf(cell);
    const auto piece = make<Pixels>(box.width(), box.height(), false);
    piece->copyPixels(*m_picture, boxOf(m_order[std::size_t(cell)]), {});
    const auto picture = make<Picture>(piece, true);
    picture->setPosition(box.x(), box.y());
    addChild(picture);
    return true;
}
