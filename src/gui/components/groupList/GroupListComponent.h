#pragma once

#include "gui/components/groupList/ItemGroupList.h"

// A titled block of settings rows.
class GroupListComponent : public Sprite {
public:
    using Rows = std::vector<std::shared_ptr<ItemGroupList>>;
    void add(const QString& header, const Rows& rows); // once, before anything else
    void setWidthAndHeight(int width, int = 0); // the height is its own
    // Down to the last row's end.
    double height() const override;
    // Sets the switch of the first such row, without a call back.
    void changeState(const QString& type, const QString& id, bool selected);
    void dispose();

private:
    void drawView();

    int m_width = 320;
    QString m_headerText {};
    std::shared_ptr<Picture> m_header {};
    std::shared_ptr<Picture> m_line {};
    Rows m_rows {};
};
