#pragma once

#include "langs/LangText.h"
#include "screens/purchase/PurchasePopup.h"
#include "sys/usersManager/paidBan/PaidBan.h"
#include "vo/users/UserUse.h"

class ImageBitmapData;
struct PaidBanCost;

// What the popups that sell bans, their end and protection share: the prices may have to come first, and PaidBan does
// the buying.
class PaidBanPopup : public PurchasePopup {
public:
    void onBack() override;
    void dispose() override;

protected:
    struct Kind {
        const ScreenClass& screen;
        PaidBan::Purchase purchase;
        PaidBan::PurchaseSignal& ended;
        LangText done;
    };
    explicit PaidBanPopup(const Kind& kind)
        : PurchasePopup(kind.screen)
        , m_kind(kind)
    {
    }

    // False when it closes at once.
    bool open(const std::shared_ptr<UserVO>& user);
    const std::shared_ptr<UserVO>& user() const { return m_user.get(); }
    // Listens for the end of the purchase that the caller begins next.
    void awaitPurchase(const QString& requestId);
    bool isBuying() const { return !m_requestId.isEmpty(); }
    virtual bool isWanted() const { return true; } // else it closes unless it is buying
    virtual void closeUnwanted() { close(); }
    virtual void onBanUpdated(const QString& uid);
    QString payingWallet() const;

    std::shared_ptr<PayTaskVO> accountTask() const override;
    void openWallets() override;
    std::shared_ptr<PurchaseBand> makeBand(int width) const override;
    virtual void showResult();

    // "3 Days", one of several
    static void pickCount(const QString& title, int most, const QString& one, const QString& many, Answer<int> chosen);
    static QString priceText(double amount, const QString& currency); // "6 €"
    struct InfoLine {
        QString text {};
        double size = 0.3; // fingers
    };
    // The grey area at the top of a page, an icon with words beside it. Gives its height.
    static int drawInfo(
        Sprite& info, int width, const std::shared_ptr<ImageBitmapData>& icon, std::initializer_list<InfoLine> lines);

private:
    void setLocked(bool locked);
    void onPrices(bool success);
    void onPurchaseEnd(const PaidBan::PurchaseEnd& end);
    void stopWaiting();

    const Kind m_kind;
    UserUse m_user {};
    QString m_requestId {};
    bool m_isLocked = false;
};
