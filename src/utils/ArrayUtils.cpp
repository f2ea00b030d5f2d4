#include "utils/ArrayUtils.h"

namespace {
// Without Ё and the letters of other languages than Russian, as everywhere in the system.
bool beginsCyrillic(const QString& name)
{
    const char16_t first = name[0].unicode();
    return (first >= 0x410 && first <= 0x44F) || first == 0x451;
}
}

QList<int> ArrayUtils::orderOf(const QStringList& names)
{
    // Lower case, since upper case would put ё before а.
    QStringList folded;
    QList<int> order;
    for (const QString& name : names) {
        if (!name.isEmpty())
            order += folded.size();
        folded += name.toLower();
    }
    const auto latinBegin
        = std::stable_partition(order.begin(), order.end(), [&](int index) { return beginsCyrillic(names[index]); });
    const auto byName = [&](int one, int other) { return folded[one] < folded[other]; };
    std::sort(order.begin(), latinBegin, byName);
    std::sort(latinBegin, order.end(), byName);
    return order;
}

int ArrayUtils::priorityOf(const QString& language)
{
    static const QStringList ranked = {"en", "ru", "fr", "de", "hu", "pl", "cs", "sk", "zh", "ja"};
    const int rank = ranked.indexOf(language);
    return rank < 0 ? ranked.size() : rank;
}
