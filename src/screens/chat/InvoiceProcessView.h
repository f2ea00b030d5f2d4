#pragma once

#include "gui/components/Overlay.h"
#include "sys/payments/PayWait.h"

class BitmapButton;
class DDAccountButton;
class IconButton;
class PayRecord;
class Picture;
class Preloader;
class ScrollPanel;
class TextField;

// Slides up over a chat and lets the user pay the current task of InvoiceManager: choose a wallet, see what it costs,
// send. Tasks that a screen of their own shows leave it where it is.
class InvoiceProcessView : public Overlay {
public:
    void dispose();

protected:
    void construct() override;
    void layOut(QSize stage) override;

private:
    void placeHeader(int width);
    void placeSend(int width, double y);
    void onTaskStart();
    void onTaskStop();
    void followTask(bool on);
    void showScreen();
    void hideScreen();
    void onShown();
    void onHidden();

    void onAccountReady();
    void onAccountFailed();
    void offerOneClick();
    void chooseDefaultWallet();
    void chooseWallet(const std::shared_ptr<PayRecord>& wallet);
    void onWalletTap();

    void onCommissionAsked();
    void onCommission();
    void onCommissionFailed();
    void showSummary(const QString& html);
    void updateScrolling();
    void scrollToFee();
    void onSend();
    void onTransferWait();
    void updateInput();
    void showSpinner(bool show);

    bool m_isOpen = false;
    bool m_isInPlace = false; // open, and the way up is over
    bool m_awaitsAccount = false;
    bool m_commissionReady = false;
    QString m_wallet = QStringLiteral("");
    std::shared_ptr<PayWait> m_transfer {};

    std::shared_ptr<Picture> m_title {};
    std::shared_ptr<IconButton> m_close {};
    std::shared_ptr<DDAccountButton> m_walletField {};
    std::shared_ptr<ScrollPanel> m_summaryPanel {};
    std::shared_ptr<TextField> m_summary {};
    std::shared_ptr<BitmapButton> m_send {};
    std::shared_ptr<Preloader> m_spinner {};
};
