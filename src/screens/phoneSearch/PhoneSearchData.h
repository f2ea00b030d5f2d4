#pragma once

#include "vo/screen/ScreenData.h"

class ContactVO;

enum class PhoneSearchState {
    None, // before the first one
    Start,
    Search,
    FoundInContacts,
    Found,
    AddedToContacts,
    AddedToPhone,
    NotFound,
    Error,
};

// Brings a search by phone number back as it was left: to whom it had found, or to the number that was being typed.
class PhoneSearchData : public ScreenData {
public:
    PhoneSearchState state = PhoneSearchState::None;
    std::shared_ptr<ContactVO> contact {};
    QString name {}; // on his card
    QString number {}; // as typed
};
