/*
 * Finds a card's scheme by comparing the length and the first digits of its number with a table,
 * and returns the scheme's name or its mark. Both public methods go through schemeOf(), so they
 * agree on which scheme a number has.
 */
#include "sys/payments/CardCommon.h"

#include "sys/assets/Assets.h"

#include <QStringList>

namespace {
struct CardScheme {
    const char* type;
    const char* lengths;
    const char* prefixes;
    IconId mark;
};

// The first that fits counts.
constexpr CardScheme cardSchemes[] = {
    {CardCommon::TYPE_VISA_ELECTRON, "16", "4026 4175 4405 4508 4844 4913 4917", IconId::PAYMENT_ICON_ELECTRON_VISA},
    {CardCommon::TYPE_MAESTRO, "12 13 14 15 16 17 18 19",
        "5010 5011 5012 5013 5014 5015 5016 5017 5018 502 503 504 505 506 507 508 "
        "6012 6013 6014 6015 6016 6017 6018 6019 602 603 604 605 6060 677 675 674 673 672 671 670 "
        "6760 6761 6762 6763 6764 6765 6766 6768 6769",
        IconId::PAYMENT_ICON_MAESTRO},
    {CardCommon::TYPE_MASTERCARD, "16", "50 51 52 53 54 55", IconId::PAYMENT_ICON_MASTERCARD},
    {CardCommon::TYPE_VISA, "13 16", "4", IconId::PAYMENT_ICON_VISA},
};

QStringList words(const char* list) { return QString::fromLatin1(list).split(' '); }

// Length and prefix must both fit. The length is that of the whole text: "4111 1111 1111 1111" has
// 19 characters with its blanks and fits neither Visa row.
bool fits(const CardScheme& scheme, const QString& number)
{
    const QStringList prefixes = words(scheme.prefixes);
    return words(scheme.lengths).contains(QString::number(number.size()))
        && std::ranges::any_of(prefixes, [&number](const QString& prefix) { return number.startsWith(prefix); });
}

// The order of the table decides: 16 digits beginning with 4026 fit Electron and Visa, and
// Electron comes first. With 13 digits Electron fails by length, and Visa is found.
const CardScheme* schemeOf(const QString& number)
{
    const auto found
        = std::ranges::find_if(cardSchemes, [&](const CardScheme& scheme) { return fits(scheme, number); });
    return found == std::end(cardSchemes) ? nullptr : found;
}
}

QString CardCommon::getTypeCardByNumberCard(const QString& number)
{
    const CardScheme* scheme = schemeOf(number);
    return scheme ? QString::fromLatin1(scheme->type) : QStringLiteral("");
}

std::shared_ptr<ImageBitmapData> CardCommon::getBitmapDataCardByNumberCard(const QString& number)
{
    const CardScheme* scheme = schemeOf(number);
    return scheme ? Assets::getAsset(scheme->mark) : nullptr;
}
