#pragma once

#include "screens/payments/PaymentsTitledFormScreen.h"
#include "vo/screen/CardScreenData.h"

class FormPicture;
class IListPayCardAdvanced;
class PayWait;

// The base of the screens that tell all about one card: its face, what is known of it, and what can be done with it in
// its state. Takes a CardScreenData.
class CardDetailsScreen : public PaymentsTitledFormScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void onBack() override; // to the cards

protected:
    struct Action {
        LangText text;
        QStringList statuses {}; // of the cards that it is for
        Callback<> onTap {};
        bool canBeOff = false; // the bank may withdraw it from all cards
    };
    virtual std::vector<Action> actions() = 0;
    virtual std::shared_ptr<IListPayCardAdvanced> makeFace() const = 0;

    void createView() override;
    void layOut() override;
    QString title() const override;
    std::shared_ptr<BitmapButton> busyButton() const override;

    // What the screen was opened with; a changed card takes its place.
    const std::shared_ptr<PayRecord>& card() const { return m_opened->card; }
    const std::shared_ptr<CardScreenData>& opened() const { return m_opened; }
    // All that the server knows of it, once it has come; null = what the list of cards told.
    void showDetails(const std::shared_ptr<PayRecord>& details);

    // What a tapped action asks of the server. Until it has answered, there is no other.
    using Request = std::function<bool(const QString& callID)>;
    void send(const Request& request);
    void sendIfSure(const QString& question, const QString& button, const Request& request);
    const std::shared_ptr<PayWait>& sent() const { return m_wait; }
    void topUp();

private:
    struct Offer {
        Action action;
        std::shared_ptr<BitmapButton> button {};
        bool isOnShow = false;
    };
    bool isOffered(const Action& action) const;
    void onTap(const QString& index);
    void onWait();
    void leave();

    std::shared_ptr<CardScreenData> m_opened {};
    std::shared_ptr<PayRecord> m_details {};
    std::shared_ptr<FormPicture> m_face {};
    std::shared_ptr<TextField> m_info {};
    std::vector<Offer> m_offers {};
    std::size_t m_tapped = 0;
    std::shared_ptr<PayWait> m_wait {};
};
