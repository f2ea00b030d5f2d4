/*
 * Declares the addressee picker on top of ListScreen, which it gives the rows and the reaction to
 * taps. Its state is two row lists, the filter that says which of them is shown, and a flag that
 * ends the choice.
 */
#pragma once

#include "data/IContactsChatsSelectionListItem.h"
#include "screens/chat/ListScreen.h"
#include "screens/chat/selectAdressee/SelectAresseeScreenDataVO.h"

#include <vector>

class FilterTabs;

// Where the user chooses chats or people to send something to. Shown with a SelectAresseeScreenDataVO.
class SelectAdresseeScreen : public ListScreen {
public:
    // Forwarding asks by it: ChatNeighbours::chooseAddressee.
    static void init();

    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void clearView() override;
    void onBack() override;

protected:
    void createView() override;
    void drawView() override;
    int listTop() const override;
    void fill() override;
    void onItemTap(const std::shared_ptr<Object>& record, int index) override;

private:
    using Rows = std::vector<std::shared_ptr<IContactsChatsSelectionListItem>>;

    // Null if the data is of another kind; initScreen() then puts a default order in its place.
    std::shared_ptr<SelectAresseeScreenDataVO> order() const { return dataAs<SelectAresseeScreenDataVO>(); }
    const Rows& rows() const;
    void onFilter(const QString& id);
    void finish();

    // The id of the chosen tab; rows() picks the list by it.
    QString m_filter {};
    // Set by finish() or onBack() and not reset, so one instance answers once.
    bool m_hasAnswered = false;
    // Both lists are kept at a time, so that a change of tab loses no choice.
    Rows m_contacts {};
    Rows m_chats {};
    std::shared_ptr<FilterTabs> m_tabs {};
};
