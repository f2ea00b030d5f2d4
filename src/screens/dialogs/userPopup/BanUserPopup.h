/*
 * Declares the ban popup, which fills the hooks of UserPopup with two input controls of its own
 * and takes them through activation, deactivation and disposal along with the base.
 */
#pragma once

#include "screens/dialogs/userPopup/UserPopup.h"

class Selector;
class TitleTextEditor;

// Bans the member: for what, and for how long.
class BanUserPopup : public UserPopup {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void preinitialize() override;
    void layOutCustomContent() override;
    void updateResultData(UserPopupData& data) override;

private:
    std::shared_ptr<TitleTextEditor> m_reason {};
    std::shared_ptr<Selector> m_duration {};
};
