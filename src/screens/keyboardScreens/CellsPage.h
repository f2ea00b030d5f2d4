/*
 * Cuts a list of cells into rows as wide as the page allows and reports a tap as the cell it hit.
 * The data carries a function instead of the cells, and drawView calls it anew each time, so a
 * page drawn again shows the current list. A derived class gives the size of a cell and handles
 * the tapped one.
 */
#pragma once

#include "data/CellRow.h"
#include "gui/list/List.h"
#include "screens/base/BaseScreen.h"
#include "sys/theme/AppTheme.h"

#include <functional>

// The cells of a page, as the manager has them by then: their order may change, and the recent ones end with the
// session.
template <class Cell> class CellsData : public ScreenData {
public:
    using Cells = std::function<const std::vector<Cell>&()>;

    // The function hands out a reference, so the vector behind it must outlive the call.
    explicit CellsData(Cells cells)
        : cells(std::move(cells))
    {
    }

    const Cells cells;

    QString describe() const override { return {}; }
};

// A grid of cells to tap, in one of the panels of the chat's keyboard.
template <class Cell> class CellsPage : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override
    {
        BaseScreen::initScreen(data);
        // Keeps the page after it closes, so that it can come back with other cells.
        _params.doDisposeAfterClose = false;
    }

    void activateScreen() override
    {
        BaseScreen::activateScreen();
        // If the base class did not activate the screen, the list stays inactive too.
        if (!_isActivated)
            return;
        m_list->activate();
    }

    void deactivateScreen() override
    {
        BaseScreen::deactivateScreen();
        m_list->deactivate();
    }

    void dispose() override
    {
        if (_isDisposed)
            return;
        BaseScreen::dispose();
        m_list->dispose();
    }

protected:
    using Row = CellRow<Cell>;

    CellsPage(const char* listName, RendererClass renderer)
        : m_name(listName)
        , m_renderer(renderer)
    {
    }

    void createView() override
    {
        BaseScreen::createView();
        m_list = make<List>(QString::fromLatin1(m_name));
        m_list->setMask();
        m_list->S_ITEM_TAP.add(bind<&CellsPage::onRow>(this));
        _view->addChild(m_list->view());
    }

    void drawView() override
    {
        _view->graphics().clear();
        _view->graphics().fillRect(0, 0, _width, _height, AppTheme::WHITE);
        m_list->setWidthAndHeight(gridWidth(), _height);
        // At least one column, even on a page narrower than a cell: with 0 columns the loop in
        // rows() would never advance.
        m_list->setData(rows(std::max(1, gridWidth() / cellSide())), m_renderer);
    }

    virtual int gridWidth() const { return _width; }
    virtual int cellSide() const = 0;
    virtual void onCell(const Cell& cell) = 0;

    const std::shared_ptr<List>& list() const { return m_list; }

private:
    std::vector<std::shared_ptr<Row>> rows(int columns) const
    {
        std::vector<std::shared_ptr<Row>> rows;
        const auto data = dataAs<CellsData<Cell>>();
        if (!data)
            return rows;
        const std::vector<Cell>& cells = data->cells();
        for (auto first = cells.begin(); first != cells.end();) {
            // Twenty cells in 8 columns give rows of 8, 8 and 4. The row gets the column count as
            // well, since a short last row can't tell it.
            const auto last = first + std::min<std::ptrdiff_t>(columns, cells.end() - first);
            rows.push_back(make<Row>(std::vector<Cell>(first, last), columns));
            first = last;
        }
        return rows;
    }

    void onRow(const std::shared_ptr<Object>& record, int index)
    {
        // The zone is the index of the cell within its row, as text; a null one is ignored.
        const QString zone = m_list->tappedZone(index);
        const auto row = std::dynamic_pointer_cast<Row>(record);
        if (row && !zone.isNull())
            onCell(row->cells[zone.toUInt()]);
    }

    const char* m_name;
    RendererClass m_renderer;
    std::shared_ptr<List> m_list {};
};
