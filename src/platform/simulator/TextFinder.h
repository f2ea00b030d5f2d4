#pragma once

#include <QRectF>
#include <QString>
#include <memory>
#include <optional>
#include <vector>

class Node;
class Stage;

// The texts on the screen as a user sees them: not hidden, not clipped away, not covered. Boxes are those of
// the visible part, in stage pixels.
class TextFinder {
public:
    struct Found {
        QString text {};
        QRectF box {};
        std::shared_ptr<Node> node {}; // that shows it
        double alpha = 1; // less while it fades
        QRectF whole {}; // larger than the box where something cuts it
        bool isCut = false; // by its own field or bitmap, in which nobody can scroll

        // False under something that fills the screen, such as the dimmer of a dialog that is just closing.
        bool takesPress() const;
    };

    explicit TextFinder(const Stage& stage);

    // Bottom to top.
    const std::vector<Found>& texts() const& { return m_texts; }
    std::vector<Found> texts() && { return std::move(m_texts); }
    // Whether whole words of a text, in any case, are the wanted ones.
    static bool says(const QString& text, const QString& wanted);
    // Such a text; one that says just this comes before one that also says more.
    std::optional<Found> find(const QString& text) const;
    // Those that nobody can read, since one stands over the other; the lower one comes first.
    static std::vector<std::pair<Found, Found>> overwritten(const Stage& stage);
    // Lines of which a single thing, such as a button, hides the upper or the lower half.
    static std::vector<std::pair<Found, std::shared_ptr<Node>>> halfHidden(const Stage& stage);

private:
    std::vector<Found> m_texts {};
};
