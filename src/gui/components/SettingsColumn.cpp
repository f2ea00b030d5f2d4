/*
 * Keeps an ordered list of parts and stacks them down a scroll panel. Adding a part records it and
 * hands its object to the panel; widths and places come with layOut, which has to run again after
 * the list changes. The rows are made here and disposed by clear, while other objects are merely
 * taken out of the panel.
 */
#include "gui/components/SettingsColumn.h"

#include "Config.h"
#include "gui/button/RowLabel.h"
#include "gui/components/ScrollPanel.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"

#include <cmath>

namespace {
constexpr Rgb lineColour = AppTheme::GREY_SEMI_LIGHT;
int captionSize() { return Config::fingers(0.26); }
}

void SettingsColumn::add(const Part& part)
{
    // A mere space has no object and counts in layOut alone.
    if (part.object)
        m_panel->addObject(part.object);
    m_parts.push_back(part);
}

std::shared_ptr<SettingsRow> SettingsColumn::addRow(const SettingsRow::Content& content)
{
    const auto row = make<SettingsRow>(content, m_room);
    add({.object = row, .row = row, .space = m_gapBelowRows});
    // A row that joins a column in use takes touches at once, like those activate has reached.
    if (m_isActive)
        row->activate();
    return row;
}

void SettingsColumn::addLine()
{
    const auto line = make<Picture>(UI::getColorTexture(lineColour));
    line->setHeight(1);
    add({.object = line, .isLine = true});
}

void SettingsColumn::addCaption(const QString& text)
{
    const int gap = int(1.5 * Config::MARGIN());
    // The room above is a part of its own, the same room below belongs to the caption.
    addSpace(gap);
    // Stays empty until layOut, because the text is rendered to the width of the column.
    const auto caption = make<Picture>(nullptr, true);
    add({.object = caption, .caption = caption, .text = text, .space = gap});
}

void SettingsColumn::addSpace(int pixels) { add({.space = pixels}); }

void SettingsColumn::add(const std::shared_ptr<Node>& object) { add({.object = object, .isOwn = true}); }

void SettingsColumn::clear()
{
    for (const Part& part : std::exchange(m_parts, {})) {
        if (part.object)
            m_panel->removeObject(part.object);
        if (part.row)
            part.row->dispose();
    }
}

int SettingsColumn::layOut(QPoint corner, int width)
{
    int y = corner.y();
    for (const Part& part : m_parts) {
        // Widths come before places: a caption gets its bitmap here, and its height decides where
        // the next part begins.
        if (part.row)
            part.row->setWidthAndHeight(width);
        if (part.isLine)
            part.object->setWidth(width);
        if (part.caption)
            UI::replaceBitmap(*part.caption, RowLabel::render(part.text, width, captionSize(), AppTheme::GREY_MEDIUM));
        if (part.object) {
            if (!part.isOwn)
                part.object->setX(corner.x());
            part.object->setY(y);
            // Rounded up so that parts start on whole pixels and do not overlap: from y 10, a
            // height of 20.4 and a space of 5 lead to 10 + 21 + 5 = 36.
            y += int(std::ceil(part.object->height()));
        }
        y += part.space;
    }
    m_panel->updateObjects();
    return y;
}

void SettingsColumn::activate()
{
    m_isActive = true;
    for (const Part& part : m_parts)
        if (part.row)
            part.row->activate();
}

void SettingsColumn::deactivate()
{
    m_isActive = false;
    for (const Part& part : m_parts)
        if (part.row)
            part.row->deactivate();
}
