/*
 * Declares the home tab, which overrides the life cycle of PaymentsTab and keeps its row and
 * button handlers private, as they are reached through callbacks.
 */
#pragma once

#include "screens/payments/PaymentsTab.h"

class IconButton;
class LinkRow;
class List;
class TextField;

// The first tab: the customer's number and his wallets, each leading to its details.
class PaymentsHomeScreen : public PaymentsTab {
public:
    void drawViewLang() override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

private:
    void showWallets();
    void showCustomer();
    void showWalletDetails(const std::shared_ptr<Object>& wallet);
    void onItemHold(const std::shared_ptr<Object>& wallet);
    void createNew();

    std::shared_ptr<List> m_list {};
    // Parent of the label and the add button, so both move with it.
    std::shared_ptr<Sprite> m_strip {};
    std::shared_ptr<TextField> m_customer {};
    std::shared_ptr<IconButton> m_add {};
};
