#pragma once

#include "platform/Sprite.h"

#include <QJsonObject>
#include <QRect>
#include <vector>

// A picture under black cells, in the picture's own pixels: scale it to fit. Each opened cell shows a piece of the
// picture, but not the one that belongs there.
class PuzzleBoard : public Sprite {
public:
    struct Shape {
        int columns = 0;
        int rows = 0;
        int cellsToOpen = 0;
    };
    PuzzleBoard(std::shared_ptr<Pixels> picture, const Shape& shape);

    void shuffle();
    // What it was like the last time. False when the record is another picture's, or damaged.
    bool restore(const QJsonObject& record);
    QJsonObject record() const;

    bool hasFreeCells() const { return int(m_opened.size()) < m_shape.cellsToOpen; }
    bool isUntouched() const { return m_opened.empty(); }
    int cellAt(QPointF own) const; // -1 = beside the cells
    QRect boxOf(int cell) const;
    bool open(int cell); // false when it is open, or none may be opened any more

protected:
    void construct() override;

private:
    int cells() const { return m_shape.columns * m_shape.rows; }
    bool isOpen(int cell) const;

    std::shared_ptr<Pixels> m_picture;
    Shape m_shape;
    std::vector<int> m_order {}; // by cell, the piece that it shows
    std::vector<int> m_opened {}; // in the order of their opening
};
