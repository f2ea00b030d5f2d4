/*
 * Draws a plain row of fixed height on one reused sprite: an optional pressed ground, a hairline
 * at the bottom, and whatever fill adds. getView stores the size and clears the sprite before it
 * calls fill, since the helpers place texts and icons by that size. Subclasses either return a
 * string from textOf or override fill and combine the helpers themselves.
 */
#include "gui/list/renderers/TextRow.h"

#include "gui/list/ListItem.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/usersManager/OnlineStatus.h"
#include "utils/TextUtils.h"
#include "utils/placeOf.h"

namespace {
constexpr Rgb pressedColour = AppTheme::GREY_LIGHT;
}

int TextRow::getHeight(ListItem&, int) { return Config::FINGER_SIZE(); }

std::shared_ptr<Node> TextRow::getView(ListItem& item, int height, int width, bool highlight)
{
    m_width = width;
    m_height = height;
    m_view->removeChildren();
    Graphics& graphics = m_view->graphics();
    graphics.clear();
    if (highlight)
        graphics.fillRect(0, 0, width, height, pressedColour);
    graphics.fillRect(0, height - 1, width, 1, AppTheme::GREY_SEMI_LIGHT);
    fill(item);
    return m_view;
}

void TextRow::fill(const ListItem& item) { addText({.text = textOf(item)}); }

std::shared_ptr<TextField> TextRow::addText(const Label& label)
{
    const auto field = make<TextField>();
    field->setFormat({.font = Config::defaultFontName, .size = label.size, .colour = label.colour});
    // Keeps the field at least one pixel wide when the margins take more than the row has.
    field->setWidth(std::max(1.0, m_width - label.x - label.right));
    if (label.isHtml)
        field->setHtml(label.text);
    else
        field->setText(label.text);
    TextUtils::truncate(*field);
    // The height is taken after the cut, so that the centring below fits the text that is left.
    field->setHeight(field->textHeight() + 4);
    // The field stands two pixels left of label.x; code that moves a field afterwards has to allow
    // for this.
    field->setPosition(label.x - 2, int((m_height - field->height()) / 2));
    m_view->addChild(field);
    return field;
}

std::shared_ptr<Node> TextRow::addIcon(IconId icon, double x, int side, std::optional<Rgb> colour)
{
    const auto picture = make<Picture>(makeIcon(icon, side, side, colour));
    picture->setPosition(x + int((side - picture->width()) / 2), int((m_height - picture->height()) / 2));
    m_view->addChild(picture);
    return picture;
}

double TextRow::addDevices(const OnlineStatus& status, double right, int side)
{
    const std::pair<int, IconId> devices[] = {{status.web, IconId::IconOnlineStatusWeb},
        {status.desk, IconId::DesktopOnlineButton}, {status.mob, IconId::MobileOnlineButton}};
    double taken = 0;
    for (const auto& [connections, icon] : devices) {
        if (connections <= 0)
            continue;
        addIcon(icon, m_width - right - taken - side, side);
        // With a side of 20 and a margin of 5, two icons start 20 and 45 pixels left of `right`,
        // and 50 is returned: the margin after the last icon counts too.
        taken += side + Config::MARGIN();
    }
    return taken;
}

void TextRow::stack(Node& upper, Node& lower) const
{
    // In a row of 100, heights of 40 and 30 put the upper node at 15 and the lower one at 55.
    upper.setY(int((m_height - upper.height() - lower.height()) / 2));
    lower.setY(upper.y() + upper.height());
}

void TextRow::mark(TextField& field, const QString& searched)
{
    const auto from = searched.isEmpty() ? -1 : placeOf(searched, field.text());
    if (from < 0)
        return;
    // Starts from the field's own format, so that only the colour of the found part changes.
    TextFormat format = field.format();
    format.colour = AppTheme::RED_MEDIUM;
    field.setFormat(format, int(from), int(from + searched.size()));
}
