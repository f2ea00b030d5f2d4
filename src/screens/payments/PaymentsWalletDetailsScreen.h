#pragma once

#include "screens/payments/PaymentsRowsScreen.h"

class TextComposer;

// A wallet's statement as far as it was read, and where the reader was.
class WalletStatement : public ScreenData {
public:
    std::shared_ptr<PayRecord> wallet {};
    PayRecords rows {}; // none before the first page
    int page = 0; // the last one that came
    int pageCount = 1;
    double offset = 0; // of the list
};

// One wallet: its balance, its description, which can be changed, and its statement. Takes the wallet's record, or on
// the way back from an operation the statement as it was.
class PaymentsWalletDetailsScreen : public PaymentsRowsScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void dispose() override;
    void onBack() override;

protected:
    void createView() override;
    std::shared_ptr<PaymentsTitleBar> makeBar() const override;
    int listTop() const override;
    void onRowTap(const std::shared_ptr<PayRecord>& row, int index) override;
    void onWait() override;

private:
    void onSync();
    void load(int page);
    void loadNextPage();
    void onStatement(const QString& callID, const QJsonValue& data);
    void endFailed();
    void showRows();

    void openOperation(const PayRecord& entry);
    void editDescription(const std::shared_ptr<PayRecord>& row, int index);
    void editUnfinished(); // which a call has interrupted
    void onComposed(bool ok, const QString& text);

    std::shared_ptr<WalletStatement> m_statement {};
    int m_askedPage = 0;
    std::shared_ptr<TextComposer> m_composer {};
    std::shared_ptr<PayRecord> m_editedRow {}; // while the composer is open
    int m_editedIndex = -1;
};
