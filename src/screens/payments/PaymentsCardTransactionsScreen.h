#pragma once

#include "data/SelectorItemData.h"
#include "screens/payments/PaymentsRowsScreen.h"
#include "vo/screen/CardScreenData.h"

class DDButton;
class TextField;

// A card's transactions as they were listed, and where the reader was.
class CardStatement : public CardScreenData {
public:
    using CardScreenData::CardScreenData;
    std::shared_ptr<SelectorItemData> type {};
    std::shared_ptr<SelectorItemData> month {};
    PayRecords rows {}; // none before they came
    double offset = 0; // of the list
};

// What was paid with a prepaid card in a month, or is on hold. Takes a CardScreenData, or on the way back from an
// operation the statement as it was.
class PaymentsCardTransactionsScreen : public PaymentsRowsScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void drawViewLang() override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    std::shared_ptr<PaymentsTitleBar> makeBar() const override;
    int listTop() const override;
    void onRowTap(const std::shared_ptr<PayRecord>& row, int index) override;

private:
    void pickType();
    void onType(const std::shared_ptr<SelectorItemData>& type);
    void pickMonth();
    void onMonth(const std::shared_ptr<SelectorItemData>& month);
    void loadAnew();
    void load();
    void onTransactions(const QJsonValue& transactions, const QString& callID);
    bool isAboutHolds() const;
    void updateFilters();

    std::shared_ptr<CardStatement> m_statement {};
    bool m_isNew = true; // nothing was asked for yet
    std::shared_ptr<Sprite> m_filters {};
    std::shared_ptr<TextField> m_typeLabel {};
    std::shared_ptr<DDButton> m_type {};
    std::shared_ptr<TextField> m_monthLabel {};
    std::shared_ptr<DDButton> m_month {};
};
