/*
 * Stacks a header, a thin line and the given rows, with a white ground behind the rows. add and
 * setWidthAndHeight both end in drawView, which renders the header and works out the places anew.
 * The rows get their width from setWidthAndHeight alone, so it has to follow add. The rows are
 * made elsewhere, but dispose disposes them, too.
 */
#include "gui/components/groupList/GroupListComponent.h"

#include "Config.h"
#include "gui/button/BitmapToggleSwitch.h"
#include "gui/button/OptionSwitcher.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "sys/theme/AppTheme.h"
#include "utils/findFirst.h"

void GroupListComponent::add(const QString& header, const Rows& rows)
{
    m_headerText = header;
    m_rows = rows;
    m_header = make<Picture>();
    addChild(m_header);
    for (const auto& row : m_rows)
        addChild(row);
    m_line = make<Picture>(UI::getColorTexture(AppTheme::GREY_LIGHT));
    m_line->setHeight(1);
    // Added after the rows, so that it lies over the upper edge of the first one.
    addChild(m_line);
    drawView();
}

void GroupListComponent::setWidthAndHeight(int width, int)
{
    m_width = width;
    for (const auto& row : m_rows)
        row->setWidthAndHeight(width);
    drawView();
}

void GroupListComponent::drawView()
{
    // A width may be set before add; it is kept and used once there is a header.
    if (!m_header)
        return;
    const int finger = Config::FINGER_SIZE();
    const int gap = Config::DOUBLE_MARGIN();
    UI::replaceBitmap(*m_header,
        UI::renderText({
            .text = m_headerText,
            .width = double(m_width),
            .multiline = false,
            .align = Align::Left,
            .fontSize = double(int(0.3 * finger)),
            .textColor = AppTheme::GREY_MEDIUM,
            .isTransparent = true,
            .customName = QStringLiteral("GroupListComponent.header"),
        }));
    m_header->setPosition(gap, int((finger - m_header->height()) / 2));

    // With a finger of 100, a gap of 20 and a header 30 high, the header stands at 35 and the rows
    // begin at 35 + 30 + 20 = 85. Without a header text they begin at 40.
    const double top = m_headerText.isEmpty() ? 2 * gap : m_header->y() + m_header->height() + gap;
    m_line->setY(top);
    m_line->setWidth(m_width);
    double y = top;
    for (const auto& row : m_rows) {
        row->setY(y);
        y += row->height();
    }

    graphics().clear();
    // Paints nothing visible, but gives the block its full width and at least a finger of height.
    graphics().fillRect(0, 0, m_width, finger, 0, 0);
    graphics().fillRect(0, top, m_width, y - top, AppTheme::WHITE);
}

double GroupListComponent::height() const
{
    // Relies on the places set by drawView, so it holds only after a layout with the current rows.
    return m_rows.empty() ? Sprite::height() : m_rows.back()->y() + m_rows.back()->height();
}

void GroupListComponent::changeState(const QString& type, const QString& id, bool selected)
{
    const auto row = findFirst(m_rows, [&](const auto& each) { return each->type() == type && each->id() == id; });
    // A row of another kind has no option row, and a type and id that match nothing change
    // nothing.
    if (row && row->optionRow())
        row->optionRow()->toggler->setIsSelected(selected);
}

void GroupListComponent::dispose()
{
    UI::destroy(m_header);
    UI::destroy(m_line);
    for (const auto& row : m_rows)
        row->dispose();
    m_rows.clear();
}
