#pragma once

#include "gui/components/ScrollPanel.h"
#include "gui/components/setActive.h"
#include "platform/TextField.h"
#include "screens/base/BaseScreen.h"
#include "screens/purchase/PurchaseCommission.h"

#include <functional>

class BitmapButton;
class CircleAvatar;
class DDAccountButton;
class PayRecord;
class PayTaskVO;
class Preloader;
class PurchaseBand;
class PurchaseFooter;
class UserVO;

// The popup in which something is bought for a person: his picture over a card, what is sold, the wallet that pays,
// what it costs, and at the end that it is done. A subclass says what it sells:
//
//     void BuyBanPopup::initScreen(const std::shared_ptr<ScreenData>& data)
//     {
//         PurchasePopup::initScreen(data);
//         m_days = make<DDFieldButton>(bind<&BuyBanPopup::onDaysTap>(this));
//         add(m_days);
//         start({.user = user});
//     }
//     int BuyBanPopup::layOutPage(int) { ... return placeWallet(m_days->y() + m_days->height()); }
//     void BuyBanPopup::onNext() { setBusy(true); ... finish(); }
//
// While it is busy or another page comes, nothing takes input.
class PurchasePopup : public BaseScreen {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void onBack() override;
    void clearView() override;
    void dispose() override;

protected:
    // The popup's own class: its name marks the payments that it shows itself.
    explicit PurchasePopup(const ScreenClass& screen)
        : m_screen(screen)
    {
    }

    void createView() override;
    void drawView() override;

    enum class Page { First, Second, Done };
    Page page() const { return m_page; }

    // --- What is sold, and to whom ---
    struct Person {
        std::shared_ptr<UserVO> user {};
        bool isSecret = false; // neither name nor picture
        bool showJail = false;
    };
    // Without a user it closes at once, and false comes back.
    bool start(const Person& person);
    QString personName() const;
    const std::shared_ptr<CircleAvatar>& avatar() const { return m_avatar; }
    const std::shared_ptr<TextField>& secondLine() const { return m_secondLine; }

    using Price = PurchaseCommission::Price;
    virtual Price price() const = 0; // as the commission is asked for
    // With which the account is looked for, before there is a wallet to choose.
    virtual std::shared_ptr<PayTaskVO> accountTask() const = 0;

    // --- Pages ---
    // A control that takes input while its page is on show, and ends with the popup.
    template <class Field> void add(const std::shared_ptr<Field>& field, Page page = Page::First);
    template <class Text> void addText(const std::shared_ptr<Text>& text) { m_firstPage->addObject(text); }
    // Places everything on the first page, within its width, and gives the height; ends with placeWallet().
    virtual int layOutPage(int width) = 0;
    int placeWallet(int y);
    int pageRoom() const { return m_pageRoom; } // more can only be scrolled to
    virtual void layOutSecondPage(QSize) {}
    static int margin();
    static int verticalMargin();

    void showPage(Page page);
    virtual bool canProceed() const { return m_wallet != nullptr; }
    virtual void onNext() = 0; // not on the last page, where it closes
    void updateInput(); // what decides about Next has changed
    void setBusy(bool busy); // with a spinner
    bool isBusy() const { return m_isBusy || m_awaitsWallets; }
    void close();

    // --- Wallet and commission ---
    const std::shared_ptr<PayRecord>& wallet() const { return m_wallet; }
    virtual void openWallets();
    void pickWallet();
    void askCommission();
    void askCommissionSoon(); // while the user still types
    double commission() const;
    virtual void onWalletsReady(); // tells when the payments' options are missing

    // --- It is done ---
    void finish();
    virtual std::shared_ptr<PurchaseBand> makeBand(int width) const = 0;
    virtual QString totalText() const; // what was taken, commission included
    virtual QString walletText(const PayRecord& wallet) const; // null = none

private:
    struct Control {
        Page page;
        std::function<void(bool)> setActive {};
        std::function<void()> dispose {};
    };

    void addControl(const Control& control) { m_controls.push_back(control); }
    void layOut();
    void setRadius(int radius);
    void showFrame(bool shown);
    void showPerson(bool shown);
    void setCardHeight(int height);
    void placeNames(double top);
    void drawButton(BitmapButton& button, const QString& text, bool isMain, double width = -1);
    void onNextTap();
    std::shared_ptr<Node> nodeOf(Page page) const;
    void onPageShown();
    void updateSpinner();
    void placeSpinner();
    void release();

    void onAccountReady();
    void chooseWallet(const std::shared_ptr<PayRecord>& wallet);
    void setAccountText(const QString& text);

    void onBandGrows(double part);
    void onBandOpen();
    void layOutEnd();
    void drawEndButton();
    void drawFooter();
    void onAccount();

    const ScreenClass& m_screen;
    Person m_person {};
    Page m_page = Page::First;
    bool m_isChanging = false;
    bool m_isBusy = false;
    bool m_awaitsWallets = false;
    int m_radius = 0; // of his picture
    int m_pageRoom = 0;
    int m_cardHeight = 0; // with the upper half of the picture
    double m_bandHeight = 0;
    double m_bandInSight = 0; // from 0 to 1
    bool m_isBalanceNew = false;

    std::shared_ptr<PayRecord> m_wallet {};
    std::shared_ptr<PurchaseCommission> m_commission {};

    std::vector<Control> m_controls {};
    std::shared_ptr<Sprite> m_card {};
    std::shared_ptr<Sprite> m_ground {};
    std::shared_ptr<Sprite> m_band {};
    std::shared_ptr<CircleAvatar> m_avatar {};
    std::shared_ptr<TextField> m_name {};
    std::shared_ptr<TextField> m_secondLine {};
    std::shared_ptr<ScrollPanel> m_firstPage {};
    std::shared_ptr<Sprite> m_secondPage {};
    std::shared_ptr<DDAccountButton> m_walletField {};
    std::shared_ptr<TextField> m_accountText {};
    std::shared_ptr<PurchaseFooter> m_footer {};
    std::shared_ptr<BitmapButton> m_back {};
    std::shared_ptr<BitmapButton> m_next {};
    std::shared_ptr<Preloader> m_spinner {};
};

template <class Field> void PurchasePopup::add(const std::shared_ptr<Field>& field, Page page)
{
    std::shared_ptr<Node> node;
    if constexpr (std::is_base_of_v<Node, Field>)
        node = field;
    else
        node = field->view();
    if (page == Page::First)
        m_firstPage->addObject(node);
    else
        m_secondPage->addChild(node);
    addControl({
        .page = page,
        .setActive = [field](bool active) { setActive(active, field); },
        .dispose = [field] { field->dispose(); },
    });
}
