/*
 * Sorts cards into the sections of a tab by their status and, for new and active ones, by their
 * programme. takeCards rebuilds three of the lists and takeOwnCards the fourth, so neither
 * disturbs the other's result.
 */
#include "screens/payments/card/CardSections.h"

#include "sys/payments/CardStatic.h"

namespace {
constexpr int hiddenDigits = 16;

CardSections::Section sectionByProgramme(const PayRecord& card)
{
    return card.text("programme") == "virtual" ? CardSections::Virtual : CardSections::Plastic;
}

std::optional<CardSections::Section> sectionOf(const PayRecord& card)
{
    const QString status = card.text("status");
    if (status == CardStatic::STATUS_ACTIVE || status == CardStatic::STATUS_NEW)
        return sectionByProgramme(card);
    const bool isBlocked = status == CardStatic::STATUS_SOFT_BLOCKED || status == CardStatic::STATUS_HARD_BLOCKED;
    // A card without a status counts as deactivated, while one with a status not named here gets
    // no section and is left out.
    if (isBlocked || !card.has("status"))
        return CardSections::Deactivated;
    return {};
}
}

const PayRecords* CardSections::in(Section section) const { return m_lists[section] ? &*m_lists[section] : nullptr; }

void CardSections::takeCards(const PayCards& cards)
{
    if (cards.hasExtra) {
        m_orders = cards.orders;
        m_showActivate = cards.showActivate;
    }
    // This empties the list and also marks it as received, so in() no longer gives null even if no
    // card falls into it.
    for (const Section section : {Virtual, Plastic, Deactivated})
        m_lists[section].emplace();
    for (const auto& card : cards.cards)
        if (const auto section = sectionOf(*card))
            m_lists[*section]->push_back(card);
    // The remembered orders are written to in place and appended after the cards; setting the same
    // values again on the next call does no harm.
    for (const auto& order : m_orders) {
        order->set("status", CardStatic::STATUS_ORDERED);
        order->set("status_name", CardStatic::STATUS_ORDERED_NAME);
        order->set("masked", QString(hiddenDigits, '*'));
        m_lists[sectionByProgramme(*order)]->push_back(order);
    }
}

void CardSections::takeOwnCards(const PayCards& cards)
{
    m_lists[Own] = cards.cards;
    // Unlike in takeCards, a record without a status is dropped here.
    std::erase_if(*m_lists[Own], [](const auto& card) { return !card->has("status"); });
}
