#pragma once

#include "screens/dialogs/questions/LoadingListDialog.h"
#include "sys/channelsManager/ChannelsManager.h"

class Animator;
class FilterTabs;

// Who got likes in the chat of a public question. Its owner chooses there who gets the tips. Shown with a
// QuestionReactionsData.
class ScreenQuestionReactionsDialog : public LoadingListDialog {
public:
    ScreenQuestionReactionsDialog();
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    int drawHead(int y) override;
    void onItemTap(const std::shared_ptr<Object>& row) override;

private:
    void onReactions(const std::shared_ptr<ChannelsManager::Reactions>& reactions, const QString& chatUID);
    void onFilter();
    void showRows();

    QString m_questionUID {};
    QString m_chatUID {};
    ChannelsManager::Reactions m_reactions {};
    std::shared_ptr<TextField> m_sortBy {};
    std::shared_ptr<FilterTabs> m_tabs {};
    std::shared_ptr<Animator> m_pulse {}; // of the title, while a winner is to be chosen
};
