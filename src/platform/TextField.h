#pragma once

#include "platform/Node.h"

#include <QString>
#include <functional>
#include <memory>

class QInputMethodEvent;
class QVariant;

enum class Align { Left, Center, Right };
enum class AutoSize { None, Left, Center, Right };

struct TextFormat {
    QString font {}; // "" = Tahoma
    double size = 12; // pixels, cut to whole ones
    Rgb colour = 0;
    bool bold = false;
    bool italic = false;
    bool underline = false;
    Align align = Align::Left;
    double leading = 0; // extra pixels between lines

    bool operator==(const TextFormat&) const = default;
};

// A text with a gutter of 2 pixels on each side: glyphs start at (2, 2), a fitted field is the text plus 4.
// Indexes are UTF-16 units. With AutoSize::None the box stays as set and clips the text; otherwise a field
// without word wrap takes the text's size and keeps the named edge, one with word wrap takes its height.
class TextField : public Node {
public:
    TextField();
    ~TextField() override;

    // What is finished. A word that an input method still holds back is shown, but no part of it before settle().
    const QString& text() const;
    QString shownText() const; // with that word, as searches need it
    bool isBlank() const; // nothing is shown, no such word either
    void setText(const QString& text);
    // Understands <font color size>, <b>, <i>, <u>, <br>; skips other tags.
    void setHtml(const QString& html);
    const TextFormat& format() const;
    void setFormat(const TextFormat& format);
    // Only for some characters; lives until the text changes.
    void setFormat(const TextFormat& format, int from, int to);
    // Keeps so many characters, in their formats, and puts `end` after them.
    void cut(int length, const QString& end = {});

    bool multiline() const;
    void setMultiline(bool multiline);
    bool wordWrap() const;
    void setWordWrap(bool wrap);
    void setDeepest(double pixels); // lines that begin below are left out, since nobody sees them
    AutoSize autoSize() const;
    void setAutoSize(AutoSize autoSize);
    void setBackground(std::optional<Rgb> colour);
    void setBorder(std::optional<Rgb> colour);

    double width() const override;
    double height() const override;
    void setWidth(double width) override;
    void setHeight(double height) override;

    double textWidth() const; // without the gutter
    double textHeight() const;
    // How many characters fit into one line of this width; no more of the text than that is looked at.
    int charactersWithin(double width) const;
    struct Line {
        double x = 0;
        double y = 0;
        double width = 0;
        double height = 0;
        double ascent = 0;
        double descent = 0;
        int from = 0;
        int length = 0;
    };
    int lineCount() const;
    Line line(int index) const;
    QString lineText(int index) const;
    // The box of a character in own coordinates, none when there is no such character.
    std::optional<QRectF> characterBox(int index) const;
    // -1 when there is none under the point.
    int characterAt(double x, double y) const;
    // The caret position nearest to the point.
    int caretAt(double x, double y) const;

    // Editing. The user types, selects and moves the caret while the field has the stage's focus.
    struct Editing {
        bool editable = false;
        bool selectable = false;
        bool password = false; // shown as dots
        int maxChars = 0; // 0 = any number
        QString allowed {}; // a set like "0-9." ; "" = any character
        bool toCapitals = false; // small letters become capitals before they are judged
        bool systemKeyboard = true; // asks for the phone's keyboard while focused
        bool autoCorrect = false; // the phone's keyboard completes and corrects words
        bool capitalSentences = false; // and begins each sentence with a capital
    };
    const Editing& editing() const;
    // Whether the phone's keyboard writes into the field once it has the focus.
    bool takesKeyboard() const { return editing().editable && editing().systemKeyboard; }
    void setEditing(const Editing& editing);
    int caretIndex() const;
    int selectionBegin() const;
    int selectionEnd() const;
    void select(int begin, int end);
    // What typing does: replaces the selection, keeps to the limits, raises onChange().
    void insert(const QString& text);
    void deleteBack();
    double scrollX() const;
    double maxScrollX() const;
    void setScrollX(double pixels);
    double scrollY() const;
    double maxScrollY() const;
    void setScrollY(double pixels);

    Listeners<>& onChange(); // by the user, not by the program
    Listeners<>& onShownText(); // other words are shown, whoever wrote them: prompts and heights follow it
    Listeners<>& onFocusIn();
    Listeners<>& onFocusOut();

    bool hasFocus() const;

    QRectF contentBox() const override;
    void paint(Canvas& canvas) const override;
    quint64 contentVersion() const override;

    // The word that is held back becomes text, since its user does something else.
    void settle();
    // How an input method is told to write that word, or to forget it. Tests put one of their own in its place.
    enum class HeldWord { Write, Forget };
    static std::function<void(HeldWord)>& inputMethod();

    // --- called by the stage ---
    void focusChanged(bool focused);
    virtual void keyPressed(int qtKey, int modifiers, const QString& text);
    void pointerPressed(QPointF own, bool extend);

    // --- called by the window, for the phone's keyboard and other input methods ---
    virtual void compose(const QInputMethodEvent& event);
    // What they ask of the field; boxes are those on the stage.
    QVariant answer(Qt::InputMethodQuery query) const;

private:
    struct Data;
    struct Range {
        int from = 0;
        int to = 0;
    };

    QRectF paintLines(Canvas& canvas, const QRectF& box) const; // gives what they cover
    void paintCaret(Canvas& canvas) const;
    void textChanged();
    void resized();
    void moveCaret(int index, bool extend);
    void showCaret();
    void blink();
    bool commandPressed(int qtKey);
    bool moveKeyPressed(int qtKey, bool far, bool extend);
    void replaceText(const QString& text, int caret, int anchor);
    void fingerDragged(QPointF own);
    void onWheel(PointerEvent& event);
    Range unitAt(QPointF own, int taps) const;
    QString fitting(const QString& text, int room) const;
    int room(int others) const;

    void dropComposed();
    Qt::InputMethodHints hints() const;
    void tellKeyboard(Qt::InputMethodQueries what) const;

    std::unique_ptr<Data> m_data;
};
