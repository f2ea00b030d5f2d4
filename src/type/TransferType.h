/*
 * Names the types of payment operations as compile-time C strings and declares the lookup from
 * such a type to a text for the user. The values are there to be compared with incoming data, so
 * their spelling counts to the letter. The lookup ignores case, but a plain comparison with a
 * constant does not. Deposits, withdrawals, card orders and the internal, incoming and outgoing
 * transfers have a text; the other types are shown as they arrive.
 */
#pragma once

#include <QString>

// The TYPE of an operation, as the payments servers write it.
class TransferType {
public:
    static constexpr const char* DEPOSIT = "DEPOSIT";
    static constexpr const char* WITHDRAWAL = "WITHDRAWAL";
    // Has no row in the label table, so getTextByType gives it back unchanged.
    static constexpr const char* TRANSACTION = "TRANSACTION";
    static constexpr const char* INTERNAL_TRANSFER = "INTERNAL TRANSFER";
    static constexpr const char* INCOMING_TRANSFER = "INCOMING TRANSFER";
    static constexpr const char* OUTGOING_TRANSFER = "OUTGOING TRANSFER";
    static constexpr const char* ORDER_OF_PREPAID_CARD = "ORDER OF PREPAID CARD";
    static constexpr const char* MERCHANT_TRANSFER = "MERCHANT TRANSFER";
    // The one value in mixed case: an exact comparison with "PREPAID CARD ORDER" fails, while
    // getTextByType accepts both.
    static constexpr const char* PREPAID_CARD_ORDER = "Prepaid Card Order";
    // From here to the end of the list no type has a row in the label table.
    static constexpr const char* WITHDRAWAL_FEE = "WITHDRAWAL FEE";
    static constexpr const char* TRANSFER_FEE = "TRANSFER FEE";
    static constexpr const char* TAX_FEE = "TAX FEE";
    static constexpr const char* REVERSE_WITHDRAWAL_FEE = "REVERSE WITHDRAWAL FEE";
    static constexpr const char* REVERSE_WITHDRAWAL = "REVERSE WITHDRAWAL";
    static constexpr const char* REVERSE_TRANSFER_FEE = "REVERSE TRANSFER FEE";
    static constexpr const char* REVERSE_PREPAID_CARD_WITHDRAWAL_FEE = "REVERSE PREPAID CARD WITHDRAWAL FEE";
    static constexpr const char* REVERSE_PREPAID_CARD_WITHDRAWAL = "REVERSE PREPAID CARD WITHDRAWAL";
    static constexpr const char* REVERSE_PREPAID_CARD_FEE = "REVERSE PREPAID CARD FEE";
    static constexpr const char* REVERSE_INTERNAL_TRANSFER = "REVERSE INTERNAL TRANSFER";
    static constexpr const char* REVERSE_DEPOSITE_FEE = "REVERSE DEPOSITE FEE";
    static constexpr const char* REVERSE_DEPOSITE = "REVERSE DEPOSITE";
    static constexpr const char* REFUND = "REFUND";
    static constexpr const char* PREPAID_CARD_WITHDRAWAL = "PREPAID CARD WITHDRAWAL";
    static constexpr const char* PREPAID_CARD_WITHDRAWAL_FEE = "PREPAID CARD WITHDRAWAL FEE";
    static constexpr const char* PREPAID_CARD_FEE = "PREPAID CARD FEE";
    static constexpr const char* DEPOSIT_FEE = "DEPOSIT FEE";
    static constexpr const char* CORRECTION = "CORRECTION";
    static constexpr const char* DEBIT = "DEBIT";
    static constexpr const char* CREDIT = "CREDIT";

    // The type in the user's language, whatever its capitals; as it was given when there is no text for it.
    static QString getTextByType(const QString& type);
};
