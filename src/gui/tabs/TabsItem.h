#pragma once

#include "gui/tabs/TabsItemVO.h"
#include "platform/Sprite.h"
#include "sys/theme/AppTheme.h"

class Picture;
class TextField;

// One tab of a Tabs strip, as wide as its text. The strip shows which one is chosen.
class TabsItem : public Sprite {
public:
    struct Look {
        Rgb backgroundColour = AppTheme::WHITE;
        double backgroundAlpha = 1;
        Rgb textColour = 0;
    };

    TabsItem(TabsItemVO data, const Look& look);

    const QString& id() const { return m_data.id; }
    bool doSelection() const { return m_data.doSelection; }

    void rebuild(int height);
    // Its share of the strip's free width: a tab that can grow takes it with the next rebuild().
    virtual void cutByLeft(int) {}

    double width() const override { return m_width; }
    double height() const override { return m_height; }

protected:
    void construct() override;
    // Beside the text, both sides together.
    virtual double sides() const;
    static int margin();

private:
    TabsItemVO m_data;
    Look m_look;
    int m_width = 0;
    int m_height = 0;
    std::shared_ptr<TextField> m_text {};
    std::shared_ptr<Picture> m_icon {};
};

// A tab that grows to fill the strip.
class TabsItemNew : public TabsItem {
public:
    using TabsItem::TabsItem;
    void cutByLeft(int width) override { m_shiftMargin = width; }

protected:
    double sides() const override;

private:
    int m_shiftMargin = 0;
};
