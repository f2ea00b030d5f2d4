/*
 * Holds currency codes as plain C strings, each with the same text as its name. Two of them
 * compared with == compare addresses, not text, so one side should be a QString.
 */
#pragma once

// The currencies that the payments servers know; each has a flag (UI::getFlagByCurrency).
class TypeCurrency {
public:
    static constexpr const char* EUR = "EUR";
    static constexpr const char* CHF = "CHF";
    static constexpr const char* USD = "USD";
    static constexpr const char* GBP = "GBP";
    static constexpr const char* AUD = "AUD";
    static constexpr const char* CAD = "CAD";
    static constexpr const char* PLN = "PLN";
    static constexpr const char* RUB = "RUB";
    static constexpr const char* JPY = "JPY";
    // The market's code for offshore renminbi; ISO 4217 lists only CNY, so a lookup by ISO code
    // doesn't find this one.
    static constexpr const char* CNH = "CNH";
    static constexpr const char* DKK = "DKK";
    static constexpr const char* SEK = "SEK";
    static constexpr const char* NOK = "NOK";
    static constexpr const char* SGD = "SGD";
    static constexpr const char* HKD = "HKD";
    static constexpr const char* MXN = "MXN";
    static constexpr const char* NZD = "NZD";
    static constexpr const char* TRY = "TRY";
    static constexpr const char* ZAR = "ZAR";
    static constexpr const char* RON = "RON";
    static constexpr const char* ILS = "ILS";
    static constexpr const char* CHZ = "CHZ";
    static constexpr const char* HUF = "HUF";
};
