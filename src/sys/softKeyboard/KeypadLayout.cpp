/*
 * Builds the rows of keys for a kind of input and says how each key is to look. All modes share
 * the digits 1 to 9 and differ in the rows around them; SoftKeyboard divides its height by the
 * number of rows.
 */
#include "sys/softKeyboard/KeypadLayout.h"

#include "langs/Lang.h"
#include "sys/softKeyboard/SoftKeyboard.h"

namespace {
constexpr KeypadLayout::Row digits[] = {
    {{{"1"}, {"2", "ABC"}, {"3", "DEF"}}},
    {{{"4", "GHI"}, {"5", "JKL"}, {"6", "MNO"}}},
    {{{"7", "PQRS"}, {"8", "TUV"}, {"9", "WXYZ"}}},
};
constexpr KeypadLayout::Key backspace {.code = SoftKeyboard::BACKSPACE};
constexpr KeypadLayout::Key done {.code = SoftKeyboard::DONE}; // in the user's language
constexpr KeypadLayout::Key zero {.text = "0", .code = SoftKeyboard::ZERO};
}

std::vector<KeypadLayout::Row> KeypadLayout::rowsOf(const QString& mode)
{
    std::vector<Row> rows(std::begin(digits), std::end(digits));
    if (mode == QLatin1String("digitdecimal")) {
        // Two blank keys fill the row, as a Row has three places. This mode thus has five rows,
        // the others four.
        rows.insert(rows.begin(), {{{}, {}, done}});
        rows.push_back({{{"."}, zero, backspace}});
    } else if (mode == QLatin1String("digit")) {
        rows.push_back({{backspace, zero, done}});
    } else {
        rows.push_back({{backspace, {"0", "+"}, done}});
    }
    return rows;
}

SoftKeyboardFlatButton::Face KeypadLayout::faceOf(const Key& key)
{
    // A key without a code shows its own text; DONE has none and takes the word from Lang.
    return {
        .text = key.code == SoftKeyboard::DONE ? Lang::done.text().toUpper() : QString::fromLatin1(key.text),
        .label = QString::fromLatin1(key.label),
        .isSystem = key.code != 0,
        .isWhite = key.code == SoftKeyboard::ZERO,
        .isBackspace = key.code == SoftKeyboard::BACKSPACE,
    };
}
