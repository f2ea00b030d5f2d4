#pragma once

#include "gui/button/Pressable.h"
#include "sys/assets/IconId.h"
#include "sys/theme/AppTheme.h"

class Picture;
class TextField;

struct TabBarLook {
    Rgb itemColour = AppTheme::WHITE;
    Rgb textColour = 0x000000;
    double itemAlpha = 1;
    bool collapsable = false; // rests half hidden and comes up under a finger
    bool line = false; // along the top
};

struct TabBarItem {
    QString id {};
    QString name {}; // centred; most tabs have their icon alone
    IconId icon = IconId::None; // while selected
    IconId notSelectedIcon = IconId::None;
    int iconSize = 0;
};

// One tab of a TabBar, with its badges: a mark that asks for attention, and a count.
class TabsItemBottom : public Pressable {
public:
    TabsItemBottom(TabBarItem item, const TabBarLook& look);

    const QString& id() const { return m_item.id; }
    Callback<QString> tapCallback {}; // gets the id

    void rebuild(int height, int width);
    void select(bool selected = false);
    void notificate(bool shown); // a press takes the mark away
    void displayNewItemsNum(int count); // hidden without any

    double width() const override { return m_width; }
    double height() const override { return m_height; }

protected:
    void construct() override;
    void pressed() override;
    void released(bool inside) override;
    void cancelled() override {}

private:
    void drawCount();

    TabBarItem m_item;
    TabBarLook m_look;
    int m_width = 0;
    int m_height = 0;
    std::shared_ptr<TextField> m_name {};
    std::shared_ptr<Picture> m_icon {};
    std::shared_ptr<Picture> m_notSelectedIcon {};
    std::shared_ptr<Picture> m_attention {};
    std::shared_ptr<Sprite> m_count {};
    std::shared_ptr<TextField> m_countText {};
};
