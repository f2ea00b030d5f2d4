#pragma once

// The numbers travel in messages.
class InvoiceStatus {
public:
    static constexpr int NEW = 0;
    static constexpr int CANCELLED = 1; // by who asks for the money
    static constexpr int REJECTED = 2; // by who was to pay
    static constexpr int ACCEPTED = 3; // paid
};
