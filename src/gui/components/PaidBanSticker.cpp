/*
 * Draws a rounded plate with a jail icon at the left and two wrapped texts, the reason and the
 * payer, kept to the right margin. construct() makes the icon and two empty pictures once. Each
 * draw() fills those pictures anew, measures them and sizes the plate around them, so it may be
 * repeated for another ban or width.
 */
#include "gui/components/PaidBanSticker.h"

#include "Config.h"
#include "data/paidBan/PaidBanReasons.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"
#include "utils/isolated.h"
#include "vo/users/adds/UserBanRavloVO.h"

namespace {
constexpr Rgb plateColour = 0x93A5AF;
constexpr Rgb payerColour = 0xD9EEFF;

int iconSide() { return Config::fingers(0.55); }
int iconMargin() { return Config::fingers(0.12); }
int lineGap() { return Config::fingers(0.08); }
int textInset() { return Config::fingers(0.1); }
double reasonSize() { return 0.26 * Config::FINGER_SIZE(); }
double payerSize() { return 0.22 * Config::FINGER_SIZE(); }

std::shared_ptr<ImageBitmapData> drawText(const QString& text, double size, Rgb colour, int room)
{
    // Null takes away what the picture showed before, as after a ban whose payer had a name.
    if (text.isEmpty())
        return nullptr;
    return TextUtils::createTextFieldData({
        .text = text,
        .width = double(room),
        .align = Align::Left,
        .fontSize = size,
        .wordWrap = true,
        .textColor = colour,
        .backgroundColor = plateColour,
    });
}

QString payerText(const UserBanRavloVO& ban)
{
    // The name of an incognito payer is not even read. With an empty name the whole line goes, not
    // just its end.
    const QString name = ban.incognito ? QString(Lang::textIncognito) : ban.payerName();
    return name.isEmpty() ? QString() : Lang::banBy + ' ' + isolated(name);
}
}

void PaidBanSticker::construct()
{
    Sprite::construct();
    const auto icon = make<Picture>(makeIcon(IconId::JailIconRound, iconSide(), iconSide()));
    icon->setPosition(iconMargin(), iconMargin());
    addChild(icon);
    m_reason = make<Picture>();
    m_payer = make<Picture>();
    addChild(m_reason);
    addChild(m_payer);
}

void PaidBanSticker::draw(const UserBanRavloVO& ban, int width)
{
    const int rightMargin = 2 * Config::MARGIN();
    const int room = width - 2 * iconMargin() - iconSide() - rightMargin;
    UI::replaceBitmap(*m_reason, drawText(PaidBanReasons::getReason(ban.reason), reasonSize(), AppTheme::WHITE, room));
    UI::replaceBitmap(*m_payer, drawText(payerText(ban), payerSize(), payerColour, room));

    const int oneLine = iconSide() + 2 * iconMargin();
    const double textHeight = m_reason->height() + lineGap() + m_payer->height();
    // Low texts are centred beside the icon, higher ones stretch the plate. With an icon of 55,
    // margins of 12 and an inset of 10, texts of 45 start at 17 on a plate of 79; texts of 70
    // start at 10 on a plate of 90.
    const bool fits = textHeight < iconSide();
    const double top = fits ? int(iconMargin() + (iconSide() - textHeight) / 2) : textInset();
    // Needs the new bitmaps in place, as the picture's own width decides where it starts.
    m_reason->setPosition(width - m_reason->width() - rightMargin, top);
    m_payer->setPosition(width - m_payer->width() - rightMargin, top + m_reason->height() + lineGap());

    graphics().clear();
    graphics().beginFill(plateColour);
    graphics().drawRoundRect(0, 0, width, fits ? oneLine : textHeight + 2 * textInset(), oneLine);
    graphics().endFill();
}

void PaidBanSticker::dispose()
{
    UI::replaceBitmap(*m_reason, nullptr);
    UI::replaceBitmap(*m_payer, nullptr);
}
