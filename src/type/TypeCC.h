#pragma once

// How money comes into a wallet or leaves it: the `type` of deposits and withdrawals.
class TypeCC {
public:
    static constexpr const char* CC = "CC"; // a bank card, on the bank's page
    static constexpr const char* WIRE = "WIRE";
    static constexpr const char* DINPAY = "DINPAY"; // a transfer in Chinese yuan
    static constexpr const char* MCARD = "MCARD"; // one of the user's own cards
};
