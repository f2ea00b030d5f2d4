/*
 * Translates a payment record into the Face that a card row draws: texts, colours, pattern and
 * logo. There is one faceOf() for each of the two card renderers, and they read different fields
 * of the record. What they don't set keeps the default of Face.
 */
#include "gui/list/renderers/ListPayCardAdvanced.h"
#include "gui/list/renderers/ListPayMyCardAdvanced.h"
#include "langs/Lang.h"
#include "sys/payments/CardStatic.h"
#include "sys/payments/PayAPIManager.h"
#include "sys/payments/vo/PayRecord.h"
#include "sys/theme/AppTheme.h"
#include "utils/Convert.h"

namespace {
constexpr const char* unknownNumber = "XXX";

// The first field that is there wins, whatever it holds; `otherwise` counts when none is.
QString firstOf(const PayRecord& card, std::initializer_list<const char*> names, const QString& otherwise = {})
{
    for (const char* name : names)
        if (card.has(name))
            return card.text(name);
    return otherwise;
}
}

IListPayCardAdvanced::Face ListPayCardAdvanced::faceOf(const PayRecord& card) const
{
    // Lower case, for the comparisons below and for the title: "Active" and "VIRTUAL" make "Active
    // virtual card".
    const QString kind = card.has("programme") ? card.text("programme").toLower() : QString(Lang::TEXT_MY_CARDS);
    const bool isOrder = card.text("status") == CardStatic::STATUS_ORDERED;
    Face face {
        .number = firstOf(card, {"number", "masked"}, unknownNumber),
        .title = card.text("status_name") + ' ' + kind + " card",
        .caption = isOrder ? "ORDER DATE:\n" + card.text("created") : QStringLiteral("VALID\nTHRU"),
        .date = card.text("valid"),
        .balance = card.text("available"),
        .currency = firstOf(card, {"currency", "ccy"}),
    };
    // Leaves early, so a virtual card keeps the default text colour, shadow and pattern.
    if (kind == "virtual") {
        face.logo = IconId::SWFMVCardLogoBlack;
        face.glare = 0.21;
        return face;
    }
    // Red needs both a plastic card and the Swiss case; other cards get the common pattern.
    const bool isRed = kind == "plastic" && PayAPIManager::isCurrentlySwiss();
    face.textColour = AppTheme::WHITE;
    face.shadowColour = isRed ? 0x4E1717 : 0x000000;
    face.pattern = isRed ? IconId::BG_CARD_RED : IconId::BG_CARD;
    face.logo = IconId::SWFMVCardLogoWhite;
    return face;
}

IListPayCardAdvanced::Face ListPayMyCardAdvanced::faceOf(const PayRecord& card) const
{
    // The raw value is tested, since a balance that isn't truthy has to stay a null text.
    const QJsonValue available = card.value("available");
    return {
        .number = firstOf(card, {"number"}, unknownNumber),
        .title = card.text("status"),
        .date = card.text("valid"),
        .balance = Convert::truthy(available) ? card.text("available") : QString(),
        .currency = card.text("ccy"),
        .glare = 0.1,
    };
}
