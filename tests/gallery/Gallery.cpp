/*
 * Places widgets on a board from left to right and top to bottom, and gathers the gallery's pages
 * in one list as they are constructed. A caption or a lack of room moves the next widget below the
 * tallest one of the line.
 */
#include "Gallery.h"

#include "Config.h"
#include "platform/Settings.h"
#include "platform/Stage.h"
#include "platform/TextField.h"

#include <algorithm>

QString say(const char* english) { return Settings::text(english, english); }

void pressDown(const Node& widget)
{
    Stage::current()->press(widget.toStage({widget.width() / 2, widget.height() / 2}));
}

GalleryPage::GalleryPage(const char* name, Fill fill)
    : name(name)
    , fill(std::move(fill))
{
    all().push_back(this);
}

std::vector<const GalleryPage*>& GalleryPage::all()
{
    // A static inside the function exists before the first page asks for it, whatever order the
    // files' globals are built in.
    static std::vector<const GalleryPage*> pages;
    return pages;
}

std::shared_ptr<Sprite> plate(double width, double height, Rgb colour)
{
    const auto plate = make<Sprite>();
    plate->graphics().fillRect(0, 0, width, height, colour);
    return plate;
}

int GalleryBoard::column() const { return m_width - 2 * Config::MARGIN(); }

void GalleryBoard::nextLine()
{
    m_x = Config::MARGIN();
    m_y += m_lineHeight + Config::MARGIN();
    m_lineHeight = 0;
}

void GalleryBoard::row(const QString& caption)
{
    nextLine();
    const auto field = make<TextField>();
    field->setAutoSize(AutoSize::Left);
    field->setMultiline(true);
    field->setWordWrap(true);
    field->setWidth(column());
    field->setFormat({.size = 0.2 * Config::FINGER_SIZE(), .colour = 0x93A2AE});
    field->setText(caption);
    add(field);
    nextLine();
}

void GalleryBoard::add(const std::shared_ptr<Node>& widget, double width, double height)
{
    if (width == 0)
        width = widget->width();
    if (height == 0)
        height = widget->height();
    // The first widget of a line stays even when too wide. With a margin of 10 and a width of 300,
    // one of 60 at x 250 would end at 310, so it wraps.
    if (m_x > Config::MARGIN() && m_x + width > m_width)
        nextLine();
    widget->setX(m_x);
    widget->setY(m_y);
    addChild(widget);
    m_x += width + 2 * Config::MARGIN();
    m_lineHeight = std::max(m_lineHeight, height);
}

void GalleryBoard::add(const std::shared_ptr<Pixels>& bitmap) { add(make<Picture>(bitmap), 0, 0); }
