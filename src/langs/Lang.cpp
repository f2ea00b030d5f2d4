/*
 * Holds the interface texts in one array and finds them by position or by name. The names and the
 * texts are both expanded from langs/texts.def, so a position means the same key in either.
 * installLanguage() overwrites texts in place and then signals the change.
 */
#include "langs/Lang.h"

#include "platform/Settings.h"
#include "sys/echo/echo.h"

#include <array>

namespace {
constexpr QStringView names[] = {
#define TEXT(key, wording) u"" #key,
#include "langs/texts.def"
#undef TEXT
};

struct State {
    std::array<QString, std::size(names)> texts = {
#define TEXT(key, wording) Settings::text("Lang." #key, wording),
#include "langs/texts.def"
#undef TEXT
    };
    // The keys are views of the literals in names, which last as long as the program.
    QHash<QStringView, int> indexes;
    QHash<QString, QString> refCodes;

    State()
    {
        for (int i = 0; i < int(std::size(names)); ++i)
            indexes.insert(names[i], i);
    }
};

State& state()
{
    // Never deleted, so texts can still be read while other static objects are destroyed at exit.
    static State& state = *new State;
    return state;
}
}

constinit Signal<> Lang::S_LANG_CHANGED {"SIGNAL Lang -> S_LANG_CHANGED"};

QString LangText::text() const { return state().texts[_index]; }

QString Lang::textByName(const QString& name)
{
    int index = state().indexes.value(name, -1);
    return index < 0 ? QString() : state().texts[index];
}

QJsonObject Lang::allTexts()
{
    QJsonObject result;
    for (int i = 0; i < int(std::size(names)); ++i)
        result.insert(names[i], state().texts[i]);
    return result;
}

QString Lang::getMonthTitleByIndex(int index)
{
    static constexpr std::array months = {
        month_0, month_1, month_2, month_3, month_4, month_5, month_6, month_7, month_8, month_9, month_10, month_11};
    // 0 to 11 give a month; -1 or 12 gives an empty text.
    return index >= 0 && index < int(months.size()) ? months[index].text() : QString("");
}

const QHash<QString, QString>& Lang::refCodesText() { return state().refCodes; }

void Lang::installLanguage(const QJsonObject& keys)
{
    // Keys that are absent, or whose value is not a string, leave the present text as it was.
    for (auto key = keys.begin(); key != keys.end(); ++key) {
        const int index = state().indexes.value(key.key(), -1);
        // These need no entry in names and are stored in upper case: REFERAL_ab is found as
        // REFERAL_AB.
        if (key.key().startsWith("REFERAL_"))
            state().refCodes.insert(key.key().toUpper(), key.value().toString());
        else if (index < 0)
            echo("Lang", "installLanguage", "Can`t add  text to Lang file, the key: " + key.key() + " are missed");
        else if (key.value().isString())
            state().texts[index] = key.value().toString();
    }
    // Comes after the loop, so listeners see the whole new set.
    S_LANG_CHANGED.invoke();
}
