#pragma once

#include "platform/Picture.h"
#include "platform/Sprite.h"

#include <functional>

// Widgets to look at, each in its states. Every file of this folder adds its own page:
//
//     const GalleryPage page {"buttons", [](GalleryBoard& board) {
//         board.row("A button");
//         board.add(button);
//     }};
//
// Sample texts go through say(): `--settings tests/gallery/russian.json` shows them, and the app's own, in Russian.
QString say(const char* english);

// A finger in the middle of the widget, that stays there whatever else is pressed.
void pressDown(const Node& widget);

// A plain ground for widgets that need one.
std::shared_ptr<Sprite> plate(double width, double height, Rgb colour);

class GalleryBoard : public Sprite {
public:
    explicit GalleryBoard(int width)
        : m_width(width)
    {
    }

    int viewWidth() const { return m_width; }
    int column() const; // what a widget has between the margins
    // A new row below the last one, under a caption.
    void row(const QString& caption);
    // Beside the last one, or below where there is no room. Widgets that draw late, or hide a part, name their size.
    void add(const std::shared_ptr<Node>& widget, double width = 0, double height = 0);
    // A bitmap as it is.
    void add(const std::shared_ptr<Pixels>& bitmap);
    // Kept as long as the page.
    void keep(const std::shared_ptr<Object>& object) { m_kept.push_back(object); }

private:
    void nextLine();

    int m_width;
    double m_x = 0;
    double m_y = 0;
    double m_lineHeight = 0;
    std::vector<std::shared_ptr<Object>> m_kept {};
};

struct GalleryPage {
    using Fill = std::function<void(GalleryBoard& board)>;
    GalleryPage(const char* name, Fill fill);

    const char* name;
    Fill fill;
    static std::vector<const GalleryPage*>& all();
};
