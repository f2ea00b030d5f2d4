#pragma once

#include "screens/dialogs/userPopup/UserPopup.h"

class BanDetails;

// Lifts the member's ban, and shows what it was for.
class UnbanUserPopup : public UserPopup {
public:
    void dispose() override;

protected:
    void preinitialize() override;
    void layOutCustomContent() override;

private:
    void addMark();

    std::shared_ptr<BanDetails> m_details {};
};
