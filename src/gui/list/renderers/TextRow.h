#pragma once

#include "Config.h"
#include "gui/list/renderers/IListRenderer.h"
#include "platform/Sprite.h"
#include "platform/TextField.h"
#include "sys/theme/AppTheme.h"

class OnlineStatus;

// A row of one line of text: the base of what pickers and menus show.
class TextRow : public IListRenderer {
public:
    int getHeight(ListItem& item, int width) override;
    std::shared_ptr<Node> getView(ListItem& item, int height, int width, bool highlight = false) override;
    bool isTransparent() const override { return true; }
    void dispose() override { m_view->removeChildren(); }

    // Colours the first place where the text occurs, in any case.
    static void mark(TextField& field, const QString& searched);

protected:
    struct Label {
        QString text {};
        double x = Config::DOUBLE_MARGIN();
        double right = Config::DOUBLE_MARGIN(); // what stays free beside it
        double size = 0.3 * Config::FINGER_SIZE(); // smallSize() for what stands below
        Rgb colour = AppTheme::GREY_DARK;
        bool isHtml = false;
    };

    void construct() override { m_view = make<Sprite>(); }
    // Adds what the row shows.
    virtual void fill(const ListItem& item);
    virtual QString textOf(const ListItem&) const { return {}; }

    // The size of the row that is being drawn.
    int width() const { return m_width; }
    int height() const { return m_height; }

    // Vertically centred, and cut to one line.
    std::shared_ptr<TextField> addText(const Label& label);
    std::shared_ptr<Node> addIcon(IconId icon, double x, int side, std::optional<Rgb> colour = {});
    // What the user is online with, leftwards from `right` pixels off the row's end; gives the width that they take.
    double addDevices(const OnlineStatus& status, double right, int side);
    void add(const std::shared_ptr<Node>& node) { m_view->addChild(node); }
    // One below the other, both around the row's middle.
    void stack(Node& upper, Node& lower) const;
    static double smallSize() { return 0.24 * Config::FINGER_SIZE(); }

private:
    std::shared_ptr<Sprite> m_view {};
    int m_width = 0;
    int m_height = 0;
};
