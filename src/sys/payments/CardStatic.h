#pragma once

// The states of cards, as the payments servers write them.
class CardStatic {
public:
    // `status` of a prepaid card
    static constexpr const char* STATUS_NEW = "N"; // to be activated
    static constexpr const char* STATUS_ACTIVE = "A";
    static constexpr const char* STATUS_SOFT_BLOCKED = "S"; // can be unblocked
    static constexpr const char* STATUS_HARD_BLOCKED = "H"; // for good
    static constexpr const char* STATUS_ORDERED = "O"; // the app's own: an order, no card yet
    static constexpr const char* STATUS_CLOSED = "Closed";

    // Its `status_name`
    static constexpr const char* TYPE_ACTIVE = "Active";
    static constexpr const char* STATUS_ORDERED_NAME = "Ordered";

    // `status` of one of the user's own bank cards
    static constexpr const char* STATUS_NOT_VERIFIED = "NOT VERIFIED";
    static constexpr const char* STATUS_PENDING = "PENDING";
    static constexpr const char* STATUS_VERIFIED = "VERIFIED"; // money can go to it and come from it
    static constexpr const char* STATUS_REJECTED = "REJECTED";
};
