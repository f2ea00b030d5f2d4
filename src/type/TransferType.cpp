/*
 * Finds the user's text for an operation type by walking one small table, so supporting a further
 * type takes just a row there.
 */
#include "type/TransferType.h"

#include "langs/Lang.h"

namespace {
struct TransferLabel {
    const char* type;
    LangText text;
};

// "ORDER OF PREPAID CARD" and "Prepaid Card Order" differ in their words, which ignoring case does
// not bridge, so each has a row with the same text.
constexpr TransferLabel transferLabels[] = {
    {TransferType::DEPOSIT, Lang::TEXT_DEPOSIT},
    {TransferType::INTERNAL_TRANSFER, Lang::TEXT_INTERNAL_TRANSFER},
    {TransferType::WITHDRAWAL, Lang::TEXT_WITHDRAWAL},
    {TransferType::ORDER_OF_PREPAID_CARD, Lang::TEXT_PREPAID_CARD_ORDER},
    {TransferType::PREPAID_CARD_ORDER, Lang::TEXT_PREPAID_CARD_ORDER},
    {TransferType::OUTGOING_TRANSFER, Lang::TEXT_OUTGOING_TRANSFER},
    {TransferType::INCOMING_TRANSFER, Lang::TEXT_INCOMING_TRANSFER},
};
}

QString TransferType::getTextByType(const QString& type)
{
    for (const TransferLabel& label : transferLabels)
        if (type.compare(QLatin1String(label.type), Qt::CaseInsensitive) == 0)
            return label.text;
    return type;
}
