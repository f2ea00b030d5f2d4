#pragma once

#include "platform/Sprite.h"

class BitmapButton;
class PaymentsBranding;
class Preloader;
class TextField;

// What the payments show until their tabs stand: the bank's picture, and over it a spinner, the offer to open an
// account, or that the bank can't be reached.
class PaymentsEntrance : public Sprite {
public:
    void draw(int width, int height);
    void showBank(bool shown);
    void setLoading(bool loading);
    void offerAccount(bool offered);
    void tellLost(bool lost); // the connection

    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    void drawBank();
    void drawOffer();
    void placeWords();

    std::shared_ptr<PaymentsBranding> m_bank {};
    std::shared_ptr<BitmapButton> m_openAccount {};
    std::shared_ptr<Preloader> m_spinner {};
    std::shared_ptr<TextField> m_lost {};
    bool m_showsBank = false;
    int m_width = 0;
    int m_height = 0;
};
