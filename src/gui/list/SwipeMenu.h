#pragma once

#include "gui/list/ContextAction.h"
#include "gui/list/ListItem.h"

// The actions behind a row that is swiped to the left.
class SwipeMenu : public Object {
public:
    SwipeMenu(const std::shared_ptr<ListItem>& item, std::vector<ContextAction> actions)
        : m_item(item)
        , m_actions(std::move(actions))
    {
    }

    const std::shared_ptr<ListItem>& item() const { return m_item; }
    const std::shared_ptr<Sprite>& view() const { return m_view; }
    // How far the row is drawn aside.
    double open() const { return m_open; }
    void setOpen(double pixels);
    void glideToNearerEnd();
    void close() { glideTo(0); }
    bool isOpen() const { return m_goal > 0; }
    void remove();
    // Null beside the actions; in the row's coordinates.
    const ContextAction* actionAt(double x) const;

protected:
    void construct() override;

private:
    double fullWidth() const;
    void glideTo(double open);
    void show(double open);

    std::shared_ptr<ListItem> m_item;
    std::vector<ContextAction> m_actions;
    std::shared_ptr<Sprite> m_view {};
    double m_open = 0;
    double m_goal = 0;
};
