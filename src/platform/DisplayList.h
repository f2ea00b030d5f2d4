#pragma once

#include "platform/Colour.h"
#include "platform/Matrix.h"

#include <QRegion>
#include <optional>
#include <vector>

class Canvas;
class Node;
class QPainter;
struct SeenText;
enum class Quality;

// What is to be painted, bottom to top, with everything inherited worked out. Two lists of one stage tell what
// has changed between them.
class DisplayList {
public:
    struct State {
        Matrix matrix {};
        ColourTransform colour {};
        double alpha = 1;
        double saturation = 1;
        std::optional<QRectF> clip {};
        bool operator==(const State&) const = default;
    };

    void add(const Node& node, const QRectF& ownDrawing);
    // With a list for them, the texts that can be seen are collected as well.
    void paint(QPainter& painter, Quality quality, const QRegion& area, std::vector<SeenText>* texts = nullptr) const;
    // The area in which this list looks different from the other.
    QRegion difference(const DisplayList& other, const QRect& stage) const;

    State state {};

    struct Item {
        const Node* node = nullptr; // valid until the tree changes
        quint64 id = 0;
        quint64 version = 0;
        State state {};
        QRectF box {};
        bool looksLike(const Item& other) const
        {
            return id == other.id && version == other.version && state == other.state;
        }
    };
    const std::vector<Item>& items() const { return m_items; }

private:
    std::vector<Item> m_items {};
};
