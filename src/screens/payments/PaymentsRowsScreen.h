#pragma once

#include "screens/base/BaseScreen.h"
#include "sys/payments/vo/PayRecord.h"

class ExpandedList;
class PaymentsTitleBar;
class PayWait;
class Preloader;

// The base of the payments screens that tell all about one thing, in rows below a title bar: an operation, a wallet.
class PaymentsRowsScreen : public BaseScreen {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    virtual std::shared_ptr<PaymentsTitleBar> makeBar() const;
    virtual int listTop() const;
    virtual void onRowTap(const std::shared_ptr<PayRecord>& row, int index) = 0;
    // The request has begun or ended.
    virtual void onWait();

    std::shared_ptr<PaymentsTitleBar> m_bar {};
    std::shared_ptr<ExpandedList> m_list {};
    std::shared_ptr<PayWait> m_wait {}; // while it runs, a spinner shows

private:
    void onItemTap(const std::shared_ptr<Object>& row, int index);

    std::shared_ptr<Preloader> m_spinner {};
};
