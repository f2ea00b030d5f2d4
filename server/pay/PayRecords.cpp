/*
 * Finds a part of an account by one of its fields: the first match, or null. The pointer leads
 * into the account's own vector, so adding to that vector or erasing from it can leave it
 * dangling.
 */
#include "pay/PayRecords.h"

#include <algorithm>

namespace {
template <class List, class Key, class Field> auto* find(List& list, const Key& key, Field field)
{
    const auto found = std::ranges::find(list, key, field);
    return found == list.end() ? nullptr : &*found;
}
}

Wallet* Account::wallet(const QString& number) { return find(wallets, number, &Wallet::number); }

Wallet* Account::walletIn(const QString& currency) { return find(wallets, currency, &Wallet::currency); }

// Text that is no number becomes 0 here.
PrepaidCard* Account::card(const QString& id) { return find(cards, id.toLongLong(), &PrepaidCard::id); }

OwnCard* Account::ownCard(const QString& uid) { return find(ownCards, uid, &OwnCard::uid); }
