/*
 * Carries the exchange between a text field and the platform's input method: compose() takes in
 * what is written, answer() and hints() say what the input method asks for. A word still being
 * written is held apart from the text and only shown at the caret. settle() turns it into text,
 * dropComposed() throws it away, and both leave its spelling in the program-wide wordDoneWith(),
 * by which compose() knows a late repetition.
 */
#include "platform/TextFieldData.h"

#include <QGuiApplication>
#include <QInputMethodEvent>

namespace {
// An event with neither preedit nor commit keeps the remembered word; any other uses it up, so the
// same word written twice is skipped at most once.
bool isWrittenAgain(const QInputMethodEvent& event, QString& doneWith)
{
    const bool begins = !event.preeditString().isEmpty();
    if (!begins && event.commitString().isEmpty())
        return false;
    const QString word = std::exchange(doneWith, {});
    return !begins && event.commitString() == word;
}
}

void TextField::tellKeyboard(Qt::InputMethodQueries what) const
{
    if (m_data->focused)
        QGuiApplication::inputMethod()->update(what);
}

std::function<void(TextField::HeldWord)>& TextField::inputMethod()
{
    static auto* one = new std::function<void(HeldWord)>([](HeldWord word) {
        QInputMethod* const method = QGuiApplication::inputMethod();
        word == HeldWord::Write ? method->commit() : method->reset();
    });
    return *one;
}

// Some input methods write the word even when they are to forget it.
void TextField::dropComposed()
{
    if (m_data->composed.isEmpty())
        return;
    m_data->composed.clear();
    m_data->composedCaret = 0;
    textChanged();
    // Stored before the call below, because a reset may write the word at once and compose() must
    // then find it here.
    Data::wordDoneWith() = m_data->preedit;
    inputMethod()(HeldWord::Forget);
}

void TextField::settle()
{
    if (m_data->composed.isEmpty())
        return;
    const QString preedit = m_data->preedit;
    // A commit may run compose() at once, which writes the word and empties composed. The word is
    // remembered only afterwards, else compose() would take this very commit for a repetition. If
    // composed is still filled, it is inserted by hand below.
    inputMethod()(HeldWord::Write);
    Data::wordDoneWith() = preedit;
    // Not all of them do.
    const QString composed = m_data->composed;
    dropComposed();
    if (!composed.isEmpty())
        insert(composed);
}

void TextField::compose(const QInputMethodEvent& event)
{
    // The check for a repetition comes first, so it uses up the word even in a field that takes no
    // keyboard.
    if (isWrittenAgain(event, Data::wordDoneWith()) || !takesKeyboard())
        return;
    Data& data = *m_data;
    // What is written replaces the selection, and a range that is counted from the caret.
    const int begin = selectionBegin();
    const QString rest = data.text.left(begin) + data.text.mid(selectionEnd());
    const int from = std::clamp(begin + event.replacementStart(), 0, int(rest.size()));
    const int length = std::min(event.replacementLength(), int(rest.size()) - from);
    const QString written = fitting(event.commitString(), room(int(rest.size()) - length));
    // A commit of which nothing fits leaves text and selection as they are.
    const bool isRefused = written.isEmpty() && !event.commitString().isEmpty();
    const bool begins = !fitting(event.preeditString(), 1).isEmpty();
    const bool edits = !isRefused && (!written.isEmpty() || length > 0 || begins);
    const QString text = edits ? QString(rest).replace(from, length, written) : data.text;
    int caret = edits ? begin : data.caret;
    // With the caret at 5 in "hello", a start of -5, a length of 5 and "Hello!" to write, from is
    // 0 and the caret lands at max(0, 0) + 6 = 6. A range that starts after the caret leaves it at
    // begin.
    if (edits && begin >= from)
        caret = std::max(from, begin - length) + int(written.size());
    int anchor = edits ? caret : data.anchor;

    const bool isChanged = text != data.text;
    data.preedit = event.preeditString();
    // Room is counted from the new text. This must be set before replaceText(), which lays out the
    // text and this word together.
    data.composed = fitting(event.preeditString(), room(int(text.size())));
    data.composedCaret = int(data.composed.size());
    for (const QInputMethodEvent::Attribute& attribute : event.attributes()) {
        if (attribute.type == QInputMethodEvent::Cursor) {
            data.composedCaret = std::clamp(attribute.start, 0, int(data.composed.size()));
        } else if (attribute.type == QInputMethodEvent::Selection && data.composed.isEmpty()) {
            anchor = std::clamp(attribute.start, 0, int(text.size()));
            caret = std::clamp(attribute.start + attribute.length, 0, int(text.size()));
        }
    }
    replaceText(text, caret, anchor);
    if (isChanged)
        data.change.call();
}

QVariant TextField::answer(Qt::InputMethodQuery query) const
{
    const Data& data = *m_data;
    // A keyboard may learn what it is told.
    const QString text = data.editing.password ? QString(data.text.size(), Data::passwordDot) : data.text;
    const auto onStage
        = [this](const QRectF& box) { return QRectF(toStage(box.topLeft()), toStage(box.bottomRight())); };
    const auto edge = [&](int index) {
        QRectF box = data.boxOf(data.lines(), data.lines().lineOf(index), index, index);
        box.setWidth(1);
        return onStage(box);
    };
    switch (query) {
    case Qt::ImEnabled:
        return takesKeyboard();
    case Qt::ImReadOnly:
        return !data.editing.editable;
    case Qt::ImHints:
        return int(hints());
    case Qt::ImSurroundingText:
        return text;
    case Qt::ImTextBeforeCursor:
        return text.left(data.caret);
    case Qt::ImTextAfterCursor:
        return text.mid(data.caret);
    case Qt::ImCurrentSelection:
        return text.mid(selectionBegin(), selectionEnd() - selectionBegin());
    case Qt::ImCursorPosition:
    case Qt::ImAbsolutePosition:
        return data.caret;
    case Qt::ImAnchorPosition:
        return data.anchor;
    case Qt::ImMaximumTextLength:
        return data.editing.maxChars > 0 ? data.editing.maxChars : QVariant();
    case Qt::ImCursorRectangle:
        return edge(data.shownCaret());
    case Qt::ImAnchorRectangle:
        // While a word is being composed, the anchor rectangle marks where it begins and the
        // cursor rectangle the place within it.
        return edge(data.composed.isEmpty() ? data.anchor : data.caret);
    case Qt::ImInputItemClipRectangle:
        return onStage(contentBox());
    default:
        return {};
    }
}

Qt::InputMethodHints TextField::hints() const
{
    const Editing& editing = m_data->editing;
    Qt::InputMethodHints hints = m_data->multiline ? Qt::ImhMultiLine : Qt::ImhNone;
    if (editing.password)
        hints |= Qt::ImhHiddenText | Qt::ImhSensitiveData;
    // A password gets neither prediction nor automatic capitals, whatever the other settings say.
    if (editing.password || !editing.autoCorrect)
        hints |= Qt::ImhNoPredictiveText;
    if (editing.password || !editing.capitalSentences)
        hints |= Qt::ImhNoAutoUppercase;
    return hints;
}
