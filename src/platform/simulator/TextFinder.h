#pragma once

#include "platform/Pixels.h"

class Stage;

// The texts on the screen as a user sees them: not hidden, not clipped away, not covered. Boxes are those of
// the visible part, in stage pixels.
class TextFinder {
public:
    explicit TextFinder(const Stage& stage);

    // Bottom to top.
    const std::vector<SeenText>& texts() const& { return m_texts; }
    std::vector<SeenText> texts() && { return std::move(m_texts); }
    // Whole words in any case; a text that says just this comes before one that also says more.
    std::optional<SeenText> find(const QString& text) const;

private:
    std::vector<SeenText> m_texts {};
};
