/*
 * Draws an optional title bar with an icon and a paragraph below it. Parts are stacked downwards
 * from y = 0, and where they end is kept as the height that the parent reads. A call with the same
 * content and width does nothing; any other rebuilds the whole.
 */
#include "screens/payments/card/CardNotice.h"

#include "Config.h"
#include "gui/lightbox/UIFactory.h"
#include "platform/Picture.h"
#include "platform/TextField.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr double iconPart = 1.4; // of the text's size
constexpr double textSize = 0.21; // fingers

// The caller reads the height of the result, so width and text are both set before it is returned.
std::shared_ptr<TextField> addText(Sprite& parent, const QString& text, Rgb colour, int x, int y, int width)
{
    const auto field = UIFactory::createParagraph(textSize, colour, Align::Left);
    field->setWidth(width);
    field->setText(text);
    field->setPosition(x, y);
    parent.addChild(field);
    return field;
}
}

void CardNotice::draw(const Content& content, int width)
{
    if (content == m_content && width == m_width)
        return;
    m_content = content;
    m_width = width;
    removeChildren();
    graphics().clear();
    int y = 0;
    if (!content.title.isEmpty()) {
        const int margin = Config::MARGIN();
        const int side = int(iconPart * textSize * Config::FINGER_SIZE());
        const auto icon = make<Picture>(makeIcon(content.icon, side, side));
        // Margins stand left of the icon, between icon and title, and on the right: with a width
        // of 300, a margin of 10 and a side of 20 the title starts at 40 and is 250 wide.
        const auto title
            = addText(*this, content.title, AppTheme::GREY_DARK, side + 2 * margin, margin, width - side - 3 * margin);
        // First this is the height of the plane, by which the icon is centred; the gap to the text
        // is added only after the plane is filled.
        y = int(title->height()) + 2 * margin;
        icon->setPosition(margin, int((y - icon->height()) / 2));
        addChild(icon);
        graphics().fillRect(0, 0, width, y, AppTheme::GREY_SEMI_LIGHT);
        y += margin;
    }
    m_height = y + int(addText(*this, content.text.trimmed(), AppTheme::GREY_MEDIUM, 0, y, width)->height());
}
