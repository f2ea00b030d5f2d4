#pragma once

#include "screens/payments/PayPicker.h"
#include "screens/payments/PaymentsTab.h"

#include <array>

class DDButton;
class ExpandedList;
class InputWithPrompt;
class PayWait;
class Preloader;
class TextField;
struct PayHistoryFilter;

// The operations of the account, page by page, by type, status, month and destination.
class PaymentsHistoryScreen : public PaymentsTab {
public:
    bool imidiateSync() override;
    void drawViewLang() override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

private:
    struct Selector;
    static const Selector selectors[3];
    struct Choice {
        std::shared_ptr<TextField> label {};
        std::shared_ptr<DDButton> button {};
        std::shared_ptr<SelectorItemData> chosen {};
    };

    void choose(const QString& selector);
    void onChosen(std::size_t selector, const std::shared_ptr<SelectorItemData>& entry);
    void onDestination();
    void loadAnew();

    QString destination() const;
    PayHistoryFilter filter() const;
    void callHistory(int page);
    void loadFirstPage() { callHistory(1); }
    void loadNextPage();
    void onWait();
    void onConnected();
    void onPaymentFound();
    void onHistory(const QString& callID, const QJsonValue& data);
    void endFailed();
    void onDetails(const QString& uid, const QJsonValue& details);
    void showRows();
    void keepDestinationInSight();
    void movePanel();
    void openOperation(const std::shared_ptr<Object>& row);
    void drawSelectors();

    std::shared_ptr<ExpandedList> m_list {};
    std::shared_ptr<TextField> m_nothing {}; // instead of rows
    std::shared_ptr<Sprite> m_panel {}; // scrolls away with the rows
    std::array<Choice, 3> m_choices {}; // type, status, month
    std::shared_ptr<InputWithPrompt> m_destination {};
    std::shared_ptr<Preloader> m_spinner {};
    std::shared_ptr<PayWait> m_wait {};
    PayRecords m_rows {};
    int m_page = 0; // the last one that came
    int m_askedPage = 0; // of the latest request
    int m_pageCount = 1;
    bool m_isCutOff = false; // the latest page did not come
};
