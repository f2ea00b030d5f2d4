#pragma once

#include "screens/purchase/PurchasePopup.h"
#include "sys/payments/PayReadiness.h"
#include "vo/users/UserUse.h"

class ChatVO;
class DDFieldButton;
class FullscreenTextEditor;
class GiftData;
class Input;
class PayRespond;
class Picture;

// Gives a gift, sends money or pays tips to one person. See Gifts::startGift().
class CreateGiftPopup : public PurchasePopup {
public:
    CreateGiftPopup();

    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void dispose() override;

protected:
    Price price() const override;
    std::shared_ptr<PayTaskVO> accountTask() const override;
    int layOutPage(int width) override;
    void layOutSecondPage(QSize size) override;
    bool canProceed() const override;
    void onNext() override;
    void onWalletsReady() override;
    std::shared_ptr<PurchaseBand> makeBand(int width) const override;
    QString totalText() const override;
    QString walletText(const PayRecord& wallet) const override;

private:
    int place(int width, int pictureHeight, int gap);
    bool isSumOpen() const; // the user chooses amount and currency
    double typedAmount() const; // NaN while nothing is typed
    QString currency() const; // null before a choice
    QString sentence() const;

    void addSumFields();
    void onAmount();
    void onCurrencyTap();
    void setCurrency(const QString& currency);
    void loadCurrencies();
    void onOptions(PayReadiness::State state);
    void showCurrency();

    void drawComment();
    void onCommentTap();
    void onCommentEdited(bool ok, const QString& text);

    std::shared_ptr<ChatVO> rewardedAnswer() const; // null for any other gift
    void pay();
    void onAnswerKnown(bool mayAccept);
    void send();
    void onQuestion();
    void onTransferWait();
    void onPaid(const std::shared_ptr<PayTaskVO>& task);
    void onTransferReply(const PayRespond& respond);

    std::shared_ptr<GiftData> m_gift {};
    UserUse m_user {};
    std::shared_ptr<PayTaskVO> m_task {};
    std::shared_ptr<PayWait> m_transfer {};
    std::shared_ptr<PayReadiness> m_options {}; // where the currency is to be chosen
    bool m_isAmountRefused = false; // what was typed last is no sum to pay

    std::shared_ptr<Picture> m_picture {};
    std::shared_ptr<TextField> m_sentence {};
    std::shared_ptr<Input> m_amount {};
    std::shared_ptr<DDFieldButton> m_currency {};
    std::shared_ptr<BitmapButton> m_comment {};
    std::shared_ptr<FullscreenTextEditor> m_editor {};
    QSize m_commentRoom {};
};
