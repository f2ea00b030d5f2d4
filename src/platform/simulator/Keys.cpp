/*
 * Turns text and key names into key strokes on the stage. Text goes character by character through
 * asOnPhone(), which may make a capital of it, while named keys come from a table that gives both
 * the key and the text it writes.
 */
#include "platform/simulator/Keys.h"

#include "platform/Device.h"
#include "platform/Stage.h"
#include "platform/TextField.h"

#include <QList>
#include <QRegularExpression>

namespace {
struct Named {
    const char* name;
    Qt::Key key;
    const char* text;
};

constexpr Named named[] = {
    {"back", Qt::Key_Back, ""},
    {"enter", Qt::Key_Return, "\r"},
    {"backspace", Qt::Key_Backspace, "\b"},
    {"escape", Qt::Key_Escape, "\x1b"},
    {"tab", Qt::Key_Tab, "\t"},
    {"insert", Qt::Key_Insert, ""},
    {"delete", Qt::Key_Delete, "\x7f"},
    {"left", Qt::Key_Left, ""},
    {"right", Qt::Key_Right, ""},
    {"up", Qt::Key_Up, ""},
    {"down", Qt::Key_Down, ""},
    {"home", Qt::Key_Home, ""},
    {"end", Qt::Key_End, ""},
};
}

void Keys::type(Stage& stage, const QString& text)
{
    // By whole code points: an emoji is two QChars in a QString but has to be one stroke.
    for (const char32_t character : text.toUcs4()) {
        if (character == U'\n') {
            press(stage, QStringLiteral("enter"));
            continue;
        }
        const QString one = asOnPhone(stage, QString::fromUcs4(&character, 1));
        // Qt's codes for letters are those of the capitals, so "a" gives 65; characters beyond
        // ASCII have no code here and count by their text.
        const int key = character < 0x7F ? one[0].toUpper().unicode() : int(Qt::Key_unknown);
        // Only capitals count as shifted: "A" does, "1" and "!" don't.
        const bool shifted = one != one.toLower();
        stage.type(key, shifted ? int(Qt::ShiftModifier) : 0, one);
    }
}

QString Keys::asOnPhone(const Stage& stage, const QString& letter)
{
    const auto field = stage.focus();
    if (!Device::facts().isPhone || !field || !field->takesKeyboard() || !field->editing().capitalSentences)
        return letter;
    // Matches at the start, after a line break, or after an end mark and a space: "Hi. " asks for
    // a capital, "Hi." and "3." don't yet.
    static const QRegularExpression sentence(QStringLiteral(R"((^|\n|[.!?…]\s)\s*$)"));
    return sentence.match(field->text().left(field->selectionBegin())).hasMatch() ? letter.toUpper() : letter;
}

bool Keys::press(Stage& stage, const QString& name)
{
    QString key = name.toLower();
    int modifiers = 0;
    // "ctrl+enter" leaves "enter" to be looked up, with the control modifier kept aside.
    for (const auto& [prefix, modifier] : {std::pair("ctrl+", Qt::ControlModifier), {"shift+", Qt::ShiftModifier}}) {
        if (key.startsWith(QLatin1String(prefix))) {
            key.remove(QLatin1String(prefix));
            modifiers = modifier;
        }
    }
    for (const Named& row : named) {
        if (key == QLatin1String(row.name)) {
            stage.type(row.key, modifiers, QString::fromLatin1(row.text));
            return true;
        }
    }
    return false;
}
