#pragma once

#include "platform/TextField.h"

#include <QTextLayout>
#include <vector>

class QPainter;

// Characters with a format of their own.
struct TextSpan {
    int from = 0;
    int to = 0;
    TextFormat format {};
};

// A text laid out in lines, from (0, 0) on, all at the left.
class TextLines {
public:
    static constexpr double anyRise = 1 << 16;
    static constexpr double anyDepth = 1 << 30;

    // Without a width to wrap at only line breaks end a line. What stands on the capitals of the first one ("Й", "Ä")
    // may rise so far above it; a higher one moves the text down. Lines that begin below `deepest` are left out.
    TextLines(const QString& text, const TextFormat& format, const std::vector<TextSpan>& spans = {},
        std::optional<double> wrapAt = {}, double freeAbove = anyRise, double deepest = anyDepth);

    double width() const { return m_width; } // whole pixels
    double height() const { return m_height; }

    int count() const { return m_layout.lineCount(); }
    TextField::Line line(int index) const { return m_lines[std::size_t(index)]; }
    int lineAt(double y) const; // the nearest one
    int lineOf(int character) const;

    double xOf(int line, int character) const { return m_layout.lineAt(line).cursorToX(character); }
    int caretAt(int line, double x) const { return m_layout.lineAt(line).xToCursor(x); }
    int characterAt(int line, double x) const;
    int charactersWithin(double width) const; // of the first line
    // Where the caret stops next; never within an emoji.
    int next(int caret, bool wholeWord = false) const;
    int previous(int caret, bool wholeWord = false) const;

    void draw(QPainter& painter, int line, QPointF at) const { m_layout.lineAt(line).draw(&painter, at); }

private:
    void moveDown(double pixels);

    QTextLayout m_layout;
    std::vector<TextField::Line> m_lines {};
    double m_width = 0;
    double m_height = 0;
};
