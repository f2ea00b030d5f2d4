#pragma once

#include "screens/dialogs/ScreenAlertDialog.h"
#include "sys/payments/PayReadiness.h"

class DDFieldButton;
class DotLoader;
class Input;

// Composes something that others are to pay for: an amount and a currency of the payments server stand above what the
// subclass adds. The composition is the PriceDialogData itself: the list of currencies takes the dialog's place, and
// opens it again with that record.
class PriceDialog : public ScreenAlertDialog {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    void recreateContent(double padding) override;
    double getMaxContentHeight() const override;
    double roomBelow(double y) const; // of the content, before one has to scroll
    void updateContentHeight() override;
    void repositionButtons() override;
    void btn0Clicked() override;

    // Adds what stands below the price, from y on; gives where it ends.
    virtual double recreateDetails(double y) = 0;
    virtual bool isValid(const QString& amount) const = 0;
    virtual bool isComplete() const { return true; } // besides the price
    virtual void send() = 0;
    // Opens this dialog again.
    using Reopen = void (*)(const std::shared_ptr<PriceDialogData>& composition);
    virtual Reopen reopen() const = 0;

    // After a change: whether all is there to be sent.
    bool check();
    int areaWidth() const; // of the content

private:
    std::shared_ptr<Picture> makeLabel(const QString& text) const;
    void onOptions(PayReadiness::State state);
    void showCurrency();
    void onAmount();
    void onCurrencyTap();

    std::shared_ptr<PriceDialogData> m_price {};
    std::shared_ptr<PayReadiness> m_options {};
    std::shared_ptr<Input> m_amount {};
    std::shared_ptr<DDFieldButton> m_currency {};
    std::shared_ptr<DotLoader> m_loader {}; // in place of the currency while there is none
    std::shared_ptr<Picture> m_amountLabel {};
    std::shared_ptr<Picture> m_currencyLabel {};
    std::shared_ptr<Sprite> m_spacer {}; // above the buttons
};
