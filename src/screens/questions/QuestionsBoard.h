#pragma once

#include "gui/list/ListUpdater.h"
#include "gui/tabs/FilterTabs.h"
#include "platform/Sprite.h"
#include "type/ScreenClass.h"

#include <QJsonValue>
#include <map>

class BitmapButton;
class InfoButtonPanel;
class ListWait;
class QuestionVO;

// All, the user's own, and the chats in which he answers or is answered: what the tab of the question service and its
// own screen show alike. Above it a strip may lead to the rules.
class QuestionsBoard : public Sprite {
public:
    // Outlives the board: the user's next one begins where this one ended.
    struct Memory {
        struct Place {
            std::weak_ptr<Object> record {}; // of the first row on show
            int offset = 0; // of that row, below the top
            double boxY = 0; // of the list, when the row has gone
        };
        QString filter {};
        std::map<QString, Place> places {};
    };
    // What differs between the two
    struct Frame {
        const ScreenClass* screen = nullptr; // it stands on, and chats lead back to
        const char* infoKey = ""; // of the store: whether the strip is due
        bool isInfoDueWhenStored = false; // else until "1" is stored
        bool tipsButtonScrollsToTop = false;
    };

    explicit QuestionsBoard(const Frame& frame)
        : m_frame(frame)
    {
    }

    void setSize(int width, int height);
    void updateLabels(); // after a change of language
    void activate();
    void deactivate();
    void startOver(); // the next board begins with all questions
    void dispose();

    const QString& filter() const;

protected:
    void construct() override;

private:
    struct Filter;
    static const Filter filters[];
    const Filter& current() const;
    Memory& memory() const;

    // Rows
    void fill();
    void onFilter(const QString& id);
    void savePlace();
    void restorePlace();
    void onItemTap(const std::shared_ptr<Object>& record, int index);
    void onItemHold(const std::shared_ptr<Object>& record);
    void onQuestion(const std::shared_ptr<QuestionVO>& question);
    void onAnswers();
    void refresh();
    void follow(bool on);

    // The button that leaves only questions with tips
    void updateTipsButton();
    void placeTipsButton();
    void onTipsButton();
    std::shared_ptr<ListItem> lastPromoted() const;

    // The strip
    void onInfoKnown(const QJsonValue& value, bool error);
    void showInfo();
    void hideInfo();
    void onInfoTap(bool isCross);
    void slideTo(double top, double delay = 0);
    void onSlide(double top);
    void layOut();
    void stretchList(int top);

    Frame m_frame;
    int m_width = 0;
    int m_height = 0;
    int m_top = 0; // of the filters
    bool m_isActive = false;
    bool m_isFilled = false;
    std::shared_ptr<List> m_list {};
    std::shared_ptr<ListWait> m_wait {};
    std::shared_ptr<ListUpdater> m_updater {};
    std::shared_ptr<FilterTabs> m_tabs {};
    std::shared_ptr<InfoButtonPanel> m_info {};
    bool m_isInfoUnwanted = false; // by this board any more
    std::shared_ptr<BitmapButton> m_tipsButton {};
    bool m_isTipsFace = false;
};
