#pragma once

#include "langs/LangText.h"
#include "sys/signals/Signal.h"

#include <QHash>
#include <QJsonObject>

// Every text that the app shows, one field for each: Lang::textOk. The wording lies in texts.def. A
// deployment sets its own names, phone numbers and links ("Lang.BANK_PHONE_SWISS" in its settings), and
// language packs replace texts while the app runs. The names are data: packs refer to them.
class Lang {
    enum class Index {
#define TEXT(key, wording) key,
#include "langs/texts.def"
#undef TEXT
    };

public:
#define TEXT(key, wording) static constexpr LangText key {int(Index::key)};
#include "langs/texts.def"
#undef TEXT

    // The place for a value in a text; LangManager::replace fills them.
    static constexpr QStringView regExtValue = u"%@";

    // The wording in force by the name of the field; null when there is no such text.
    static QString textByName(const QString& name);
    static QJsonObject allTexts();

    // "January" for 0; "" outside 0 to 11.
    static QString getMonthTitleByIndex(int index);

    // Descriptions of referral codes by "REFERAL_" and the code in upper case.
    static const QHash<QString, QString>& refCodesText();

    // A pack was installed: who keeps a drawn or built text takes the new wording.
    static Signal<> S_LANG_CHANGED;

private:
    friend class LangModel;
    friend class LangTest;
    // Texts by name; what is not named stays as it is.
    static void installLanguage(const QJsonObject& keys);
};
