#pragma once

#include "gui/list/List.h"

#include <QDate>

#include <optional>

class ChatMessageVO;
class ChatSystemMessageData;
class ChatVO;
class DayRow;
class Preloader;

// The messages of the open chat, with a row for each new day among them. Loads older ones when it is pulled down.
class ChatMessageList : public Sprite {
public:
    using Message = std::shared_ptr<ChatMessageVO>;

    const std::shared_ptr<List>& list() const { return m_list; }
    // What was at the bottom stays there.
    void place(int top, int width, int height);
    void leaveAbove(int pixels); // for what covers its upper end

    // The chat has a page of messages, perhaps the one that is shown already.
    void show();
    void showOlder();
    void add(const Message& message);
    void update(const Message& message);
    void updateAll();
    void updateNames();
    void updateDays(); // they may begin elsewhere by now

    // What the app itself has to say, at the end. One of a kind; a notice without a type goes with the next page.
    void addNotice(const std::shared_ptr<ChatSystemMessageData>& notice);
    void forgetNotice(const QString& type); // from the next page on

    // A spinner, if nothing comes for a while.
    void awaitMessages();
    void giveUp(); // nothing will come
    void onLoadStart();
    void onLoadEnd();

    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    void refill();
    List::Rows rowsOf(const ChatVO& chat);
    std::shared_ptr<DayRow> newDay(const ChatMessageVO& message, bool isFirst);
    void append(const std::shared_ptr<Object>& row);
    bool isAtBottom(int tolerance = 0) const;
    double endOffset() const;
    void glideToBottom();
    void followEnd(double endBefore);
    void letGo();
    void onLeft();
    void onStop();
    void showSpinner();
    void stopWaiting();
    void onMove(double offset);
    void onRelease();
    void endHistoryLoad();

    std::shared_ptr<List> m_list {};
    QString m_hash {}; // of the page on show
    QDate m_day {}; // of the last day row
    std::vector<Message> m_notices {};
    std::shared_ptr<Preloader> m_spinner {};
    std::shared_ptr<Preloader> m_historySpinner {};
    QSize m_stage {};
    int m_roomAbove = 0;
    bool m_glidesToBottom = false; // it counts as there
    // What came while the user had a finger on the messages: they stay in his hand.
    std::optional<double> m_endInHand {}; // the offset at the end before it
    bool m_showsLater = false; // a new page
    bool m_hasMessages = false;
    bool m_loadsOnRelease = false;
    bool m_isLoadingHistory = false;
};
