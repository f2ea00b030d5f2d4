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

int InviteContactButton::getHeight() const { return int(2.8 * Config::MARGIN()); }

void InviteContactButton::setValue(const QString& text)
{
    m_text = text.isNull() ? Lang::textInvite : text;
    draw();
}

void InviteContactButton::draw()
{
    const int margin = Config::MARGIN();
    const double height = 2.8 * margin;
    const int iconHeight = Config::fingers(0.25);
    const auto icon = make<Picture>(makeIcon(IconId::IconSend, 4 * iconHeight, iconHeight));
    icon->setPosition(int(0.8 * margin), int((height - icon->height()) / 2));

    const auto field = UIFactory::createTextField(Config::fingers(0.2), false, true, AppTheme::WHITE);
    field->setText(m_text);
    field->setPosition(int(0.9 * margin + icon->x() + icon->width()), int((height - field->height()) / 2));

    const int width = int(icon->width() + field->textWidth() + 2.5 * margin);
    const auto pill = make<Sprite>();
    pill->graphics().beginFill(AppTheme::GREEN_MEDIUM);
    pill->graphics().drawRoundRect(0, 0, width, height, 1.1 * margin);
    pill->addChild(icon);
    pill->addChild(field);
    setFace("InviteContactButton.draw", *pill, width, getHeight());
}
