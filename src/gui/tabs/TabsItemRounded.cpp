/*
 * Draws one segment of a joined row: an accent-coloured shape, rounded only at the row's ends,
 * with a white face over it unless it is selected. The name is only stored by setName(); rebuild()
 * draws the text, takes the width from it if asked to, and then draws the shapes.
 */
#include "gui/tabs/TabsItemRounded.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"

namespace {
constexpr Rgb accent = 0x6E92AF;
constexpr Rgb ground = AppTheme::WHITE;
constexpr int textMargin = 8; // a text field keeps half of it

int cornerRadius() { return Config::fingers(0.1); }
double fontSize() { return std::max(9.0, Config::FINGER_SIZE() * 0.25); }

// The question service is written the way it writes itself.
const QString brand = QStringLiteral("Ravlo");
}

TabsItemRounded::TabsItemRounded(QString id, QString name, const QString& end)
    : m_id(std::move(id))
    , m_name(std::move(name))
    , m_isLeft(end == QLatin1String(LEFT))
    , m_isRight(end == QLatin1String(RIGHT))
{
}

void TabsItemRounded::construct()
{
    m_face = make<Sprite>();
    addChild(m_face);
    m_text = make<TextField>();
    addChild(m_text);
    setName(m_name);
}

void TabsItemRounded::setName(const QString& name)
{
    m_name = name;
    // The new name itself is drawn by the next rebuild().
    m_text->setVisible(!name.isEmpty());
}

void TabsItemRounded::drawText(double scale)
{
    m_text->setText(m_name);
    m_text->setFormat({.size = fontSize() * scale,
        .colour = m_isSelected ? ground : accent,
        .italic = m_name == brand,
        .align = Align::Center});
}

double TabsItemRounded::fittingTextScale(int width)
{
    drawText(1);
    // Measured at full size: a text of 115 in a width of 100 gives (100 - 8) / 115 = 0.8. The
    // floor of 1 keeps an empty name from dividing by zero.
    return std::min(1.0, (width - textMargin) / std::max(1.0, m_text->textWidth()));
}

void TabsItemRounded::rebuild(int width, int height, bool widthByText)
{
    const int corner = cornerRadius();
    height = std::max(1, height);
    drawText(m_textScale);
    // A text 50 wide with corners of 4 gives 50 + 4 + 8 = 62, so nothing has to be cut.
    m_width = widthByText ? int(m_text->textWidth() + 4 + 2 * corner) : width;
    m_text->setWidth(m_width);
    m_text->setHeight(m_text->textHeight() + 4);
    m_text->setY(int((height - m_text->height()) / 2));
    if (!widthByText)
        TextUtils::truncate(*m_text);

    const double left = m_isLeft ? corner : 0;
    const double right = m_isRight ? corner : 0;
    UI::drawSegmentRoundRect(graphics(), accent, m_width, height, left, right);
    m_face->graphics().clear();
    if (m_isSelected)
        return;
    // Neighbours share the line between them.
    m_face->setPosition(1, 1);
    // Of a width of 80 the face takes 79 and runs to the right edge, where the next segment's left
    // line follows; the right end takes 78 and keeps a line of its own.
    UI::drawSegmentRoundRect(m_face->graphics(), ground, m_width - (m_isRight ? 2 : 1), height - 2, left, right);
}
