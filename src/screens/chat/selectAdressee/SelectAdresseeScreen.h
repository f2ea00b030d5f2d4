#pragma once

#include "screens/base/BaseScreen.h"
#include "screens/chat/selectAdressee/IContactsChatsSelectionListItem.h"
#include "screens/chat/selectAdressee/SelectAresseeScreenDataVO.h"

#include <vector>

class FilterTabs;
class List;
class ListUpdater;
class RectangleButton;
class TopBarScreen;

// Where the user chooses chats or people to send something to. Shown with a SelectAresseeScreenDataVO.
class SelectAdresseeScreen : public BaseScreen {
public:
    // Forwarding asks by it: ChatNeighbours::chooseAddressee.
    static void init();

    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void clearView() override;
    void dispose() override;
    void onBack() override;

protected:
    void createView() override;
    void drawView() override;

private:
    using Rows = std::vector<std::shared_ptr<IContactsChatsSelectionListItem>>;

    std::shared_ptr<SelectAresseeScreenDataVO> order() const { return dataAs<SelectAresseeScreenDataVO>(); }
    void followManagers(bool on);
    void fill();
    void onFilter(const QString& id);
    void onItemTap(const std::shared_ptr<Object>& record, int index);
    void finish();

    QString m_filter {};
    bool m_hasAnswered = false;
    Rows m_contacts {};
    Rows m_chats {};
    std::shared_ptr<TopBarScreen> m_topBar {};
    std::shared_ptr<FilterTabs> m_tabs {};
    std::shared_ptr<List> m_list {};
    std::shared_ptr<ListUpdater> m_updater {};
    std::shared_ptr<RectangleButton> m_ok {}; // where several can be chosen
};
