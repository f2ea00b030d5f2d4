/*
 * Lays out a pill of icon and text whose width follows its content, and uses it as the button's
 * face. The drawing is static and needs no button, so a list row can show the same pill. The
 * constructor only keeps the text; draw() or setValue() makes the face.
 */
#include "gui/button/InviteContactButton.h"

#include "Config.h"
#include "gui/lightbox/UIFactory.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"

InviteContactButton::InviteContactButton(const Callback<QString>& callback, const QString& text)
    : m_text(text.isEmpty() ? Lang::textInvite + QStringLiteral("!") : text)
{
    tapCallback = callback;
}

int InviteContactButton::getHeight() { return int(2.8 * Config::MARGIN()); }

void InviteContactButton::setValue(const QString& text)
{
    // Only a null text brings the default; an empty one that is not null stays empty, unlike in
    // the constructor.
    m_text = text.isNull() ? Lang::textInvite : text;
    draw();
}

std::shared_ptr<Sprite> InviteContactButton::drawPill(const QString& text, bool isInvited)
{
    const int margin = Config::MARGIN();
    const double height = 2.8 * margin;
    const auto pill = make<Sprite>();
    double x = 0.8 * margin;
    if (!isInvited) {
        const int iconHeight = Config::fingers(0.25);
        const auto icon = make<Picture>(makeIcon(IconId::IconSend, 4 * iconHeight, iconHeight));
        icon->setPosition(int(x), int((height - icon->height()) / 2));
        x += icon->width() + 0.9 * margin;
        pill->addChild(icon);
    }
    const auto field = UIFactory::createTextField(
        Config::fingers(0.2), false, true, isInvited ? AppTheme::GREY_MEDIUM : AppTheme::WHITE);
    field->setText(text);
    field->setPosition(int(x), int((height - field->height()) / 2));
    pill->addChild(field);

    // The background waits for the text, which decides the width. With a margin of 10, an icon 20
    // wide and a text of 60, the text starts at 37 and the pill is 105 wide; without the icon it
    // is 76.
    const int width = int(x + field->textWidth() + 0.8 * margin);
    pill->graphics().beginFill(isInvited ? AppTheme::GREY_SEMI_LIGHT : AppTheme::GREEN_MEDIUM);
    pill->graphics().drawRoundRect(0, 0, width, height, 1.1 * margin);
    return pill;
}

void InviteContactButton::draw()
{
    const auto pill = drawPill(m_text);
    setFace("InviteContactButton.draw", *pill, int(pill->width()), getHeight());
}
