#pragma once

#include "platform/FieldTouch.h"
#include "platform/TextField.h"
#include "platform/TextLines.h"
#include "platform/Timer.h"

#include <algorithm>
#include <cmath>

// Free on each side of the text.
inline constexpr double gutter = 2;

// For TextField's own files.
struct TextField::Data {
    static constexpr QChar passwordDot {0x2022};
    // A longer line is laid out only as far as it can be seen.
    static constexpr int longLine = 1000;
    static constexpr int firstLook = 256;
    static constexpr qint64 blinkTime = 500;

    QString text {};
    TextFormat format {};
    std::vector<TextSpan> spans {};
    bool multiline = false;
    bool wrap = false;
    AutoSize autoSize = AutoSize::None;
    std::optional<Rgb> background {};
    std::optional<Rgb> border {};
    double width = 100;
    double height = 100;
    double deepest = TextLines::anyDepth;

    Editing editing {};
    int caret = 0;
    int anchor = 0; // the selection's other end
    // What an input method is still writing: shown at the caret, not in the text before it is done.
    QString composed {};
    QString preedit {}; // the same, as it came
    // The word that was settled or dropped last. Some input methods write it once more, a moment later and into
    // whatever field has the focus by then.
    static QString& wordDoneWith()
    {
        static auto* one = new QString;
        return *one;
    }
    int composedCaret = 0;
    double scrollX = 0;
    double scrollY = 0;
    bool focused = false;
    // Where the selecting pointer went down: a character's edge, a word or a line.
    struct Press {
        QPointF at {};
        qint64 time = -1;
        int taps = 0; // 0 = not on this field
        int from = 0;
        int to = 0;
        bool drags = false;
        // Before it.
        int caret = 0;
        int anchor = 0;
        double scrollY = 0;
    } press {};
    std::shared_ptr<FieldTouch> touch {};
    bool caretShown = false;
    Timer blink {blinkTime, true};

    Listeners<> change {};
    Listeners<> shownText {};
    QString toldText {}; // to these
    Listeners<> focusIn {};
    Listeners<> focusOut {};

    quint64 version = 0;
    mutable std::unique_ptr<TextLines> all {};
    mutable std::unique_ptr<TextLines> start {}; // of a long text, in one line
    mutable int startLength = 0;

    QString displayed() const { return editing.password ? QString(shownSize(), passwordDot) : shown(); }
    QString shown() const { return composed.isEmpty() ? text : QString(text).insert(caret, composed); }
    int shownSize() const { return int(text.size() + composed.size()); }
    // Between a character of the text and the same one on the screen.
    int toShown(int character) const { return character < caret ? character : character + int(composed.size()); }
    int fromShown(int index) const { return index <= caret ? index : std::max(caret, index - int(composed.size())); }
    int shownCaret() const { return caret + composedCaret; }

    std::vector<TextSpan> shownSpans() const
    {
        std::vector<TextSpan> shown = spans;
        if (composed.isEmpty())
            return shown;
        for (TextSpan& span : shown) {
            span.from = toShown(span.from);
            span.to = toShown(span.to - 1) + 1;
        }
        TextFormat underlined = format;
        underlined.underline = true;
        shown.push_back({caret, caret + int(composed.size()), underlined});
        return shown;
    }

    // What is being typed does not jump.
    double freeAbove() const { return editing.editable ? TextLines::anyRise : gutter; }

    // A word that becomes text is on show already.
    void tellShown()
    {
        if (const QString now = shown(); now != toldText) {
            toldText = now;
            shownText.call();
        }
    }

    void forget()
    {
        all.reset();
        start.reset();
        startLength = 0;
    }

    const TextLines& lines() const
    {
        if (!all && !wrap && start && startLength == shownSize())
            all = std::move(start);
        if (!all)
            all = std::make_unique<TextLines>(displayed(), format, shownSpans(),
                wrap ? std::optional(width - 2 * gutter) : std::nullopt, freeAbove(), deepest);
        return *all;
    }

    const TextLines& linesUntil(double x) const
    {
        if (all && !wrap)
            return *all;
        while (!start || (startLength < shownSize() && start->count() == 1 && start->width() <= x)) {
            startLength = std::min(shownSize(), std::max(firstLook, startLength * 2));
            start = std::make_unique<TextLines>(
                displayed().left(startLength), format, shownSpans(), std::nullopt, freeAbove());
        }
        return *start;
    }

    // What can be seen; a long line that runs out of the field is cut.
    const TextLines& seen() const
    {
        const bool isCut = !all && text.size() > longLine && autoSize == AutoSize::None && !wrap && scrollX == 0
            && !focused && !text.contains(QLatin1Char('\n')) && !text.contains(QLatin1Char('\r'));
        return isCut ? linesUntil(width) : lines();
    }

    bool followsText() const { return autoSize != AutoSize::None && !wrap; }
    double boxWidth() const { return followsText() ? lines().width() + 2 * gutter : width; }
    double boxHeight() const { return autoSize != AutoSize::None ? lines().height() + 2 * gutter : height; }

    // Of the room that a line leaves.
    double shareBefore() const { return format.align == Align::Left ? 0 : format.align == Align::Center ? 0.5 : 1; }

    // Where a line begins within the field.
    QPointF originOf(const Line& line) const
    {
        const double rest = std::max(0.0, boxWidth() - 2 * gutter - line.width);
        return {gutter + std::floor(rest * shareBefore()) - scrollX, gutter + line.y - scrollY};
    }

    QRectF caretBox() const
    {
        const int shown = shownCaret();
        return boxOf(lines(), lines().lineOf(shown), shown, shown);
    }

    QRectF boxOf(const TextLines& in, int line, int from, int to) const
    {
        const Line place = in.line(line);
        const QPointF origin = originOf(place);
        const double left = in.xOf(line, from);
        const double right = in.xOf(line, to);
        return {origin.x() + std::min(left, right), origin.y(), std::abs(right - left), place.height};
    }
};
