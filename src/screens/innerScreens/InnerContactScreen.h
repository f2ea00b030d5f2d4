#pragma once

#include "gui/components/SearchBar.h"
#include "screens/innerScreens/InnerListScreen.h"
#include "sys/phonebookManager/PhonebookManager.h"

#include <map>

class AddNewContactAction;
class Preloader;
struct PHPRespond;

// The people the user can reach: contacts, phone book and support. The home screen's search finds them here
// at once, and strangers on the server.
class InnerContactScreen : public InnerListScreen {
public:
    InnerContactScreen();

    void activateScreen() override;
    void deactivateScreen() override;
    void clearView() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    void drawViewLang() override;
    void fill() override;
    bool isLoaded() const override;
    void onItemTap(const std::shared_ptr<Object>& record, int index) override;

private:
    PhonebookManager::Rows& rows(const QString& filter);
    void fillFound();
    void checkSearch();
    PhonebookManager::Rows friends();
    void addActionRow(PhonebookManager::Rows& rows) const;

    void onSearch(const std::shared_ptr<SearchBar>& bar);
    void askServer();
    void onFound(const QString& text, const PHPRespond& respond);
    void hidePreloader();

    void hearPeople();
    void followManagers(bool on);
    void onPeople();
    void onInvited(const PhonebookManager::Invitation& invitation);

    std::map<QString, PhonebookManager::Rows> m_rows {}; // by filter; built anew when missing
    std::shared_ptr<AddNewContactAction> m_addNewContact {};
    std::shared_ptr<SearchBar> m_searchBar {};
    QString m_searchText {}; // not empty: the list shows who was found
    PhonebookManager::Rows m_strangers {}; // found by the server for this text
    double m_placeBeforeSearch = 0;
    std::shared_ptr<Preloader> m_preloader {};
};
