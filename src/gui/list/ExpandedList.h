#pragma once

#include "gui/list/List.h"

class Preloader;

// A list that asks for more rows when it is pulled past its end.
//
//     m_list->page = 1;
//     m_list->totalPages = 3;
//     m_list->S_ASK_REFRESH.add(bind<&HistoryScreen::loadNextPage>(this)); // then appendData(all rows so far, ...)
class ExpandedList : public List {
public:
    using List::List;

    int page = 0;
    int totalPages = 0;
    Signal<> S_ASK_REFRESH {"ExpandedList.S_ASK_REFRESH"};

    // The whole list so far, new rows included; stays where it was.
    template <class Records> void appendData(const Records& records, RendererClass renderer)
    {
        const double offset = m_askedAt;
        setData(records, renderer);
        setBoxY(offset);
    }
    void reset();
    void dispose() override;

protected:
    void construct() override;
    void setRows(
        Rows rows, RendererClass renderer, const QStringList& imageFields, const QStringList& fadingFields) override;
    double bottomLimit() const override;

private:
    void onMoving(double offset);
    void onUp();
    void showPreloader(bool shown);

    std::shared_ptr<Preloader> m_preloader {};
    double m_askedAt = 0;
    bool m_isAsking = false;
};
