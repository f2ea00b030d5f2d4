/*
 * Finds icons by frame number, payment type or currency, and draws round avatars with letters. The
 * lookups by type and currency return only an IconId, while the others return a bitmap that
 * belongs to the caller. An unknown key is no error: it leads to an empty bitmap, IconId::None or
 * the neutral flag. Both avatar functions differ only in the ground that they prepare for
 * letterAvatar.
 */
#include "gui/lightbox/UILayout.h"

#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"

#include <algorithm>
#include <iterator>

namespace {
constexpr Rgb white = AppTheme::WHITE;

struct StripFrame {
    int frame;
    IconId icon;
};
// A frame that is not listed here gives an empty bitmap, so a new one needs its own entry.
constexpr StripFrame strip[] = {
    {12, IconId::StripMessage},
    {14, IconId::StripBusiness},
    {15, IconId::StripPlus},
    {16, IconId::StripOk},
    {17, IconId::StripEdit},
    {19, IconId::StripCancel},
    {20, IconId::StripClose},
};

struct PaymentType {
    const char* type;
    IconId icon;
};
// Types must be in upper case here, as they are compared with the upper-case form of what is asked
// for. The whole text has to match.
constexpr PaymentType paymentTypes[] = {
    {"DEPOSIT", IconId::TransactionDeposit},
    {"WITHDRAWAL", IconId::TransactionWithdrawal},
    {"TRANSACTION", IconId::TransactionPending},
    {"INTERNAL TRANSFER", IconId::TransactionInternal},
    {"INCOMING TRANSFER", IconId::TransactionIncoming},
    {"OUTGOING TRANSFER", IconId::TransactionOutgoing},
    {"PREPAID CARD WITHDRAWAL", IconId::TransactionPrepaidCard},
    {"ORDER OF PREPAID CARD", IconId::TransactionPrepaidCard},
    {"REFUND", IconId::TransactionRefund},
    {"CORRECTION", IconId::TransactionRefund},
    {"DEBIT", IconId::TransactionDebit},
    {"CREDIT", IconId::TransactionCredit},
};

// The ground has to be drawn from 0 to twice the radius, as it is placed at the corner of the
// bitmap. It goes in first and the letters on top, in a field as wide as the avatar and with its
// middle at the radius.
std::shared_ptr<ImageBitmapData> letterAvatar(const QString& text, double fontSize, double radius, const Sprite& ground)
{
    auto bitmap = make<ImageBitmapData>(QStringLiteral("UI.renderLetterAvatar"), int(2 * radius), int(2 * radius));
    UILayout::draw(*bitmap, ground, {0, 0});
    const TextField& field = TextUtils::layOut({
        .text = text,
        .width = 2 * radius,
        .multiline = false,
        .autoSize = AutoSize::None,
        .fontSize = fontSize,
        .textColor = white,
    });
    UILayout::drawAround(*bitmap, field, 0, radius);
    return bitmap;
}
}

std::shared_ptr<ImageBitmapData> UI::getIconByFrame(
    int frame, double fitWidth, double fitHeight, const QString& customName)
{
    const auto found = std::ranges::find(strip, frame, &StripFrame::frame);
    const QString name = "UI.getIconByFrame." + customName;
    // The caller gets a bitmap even for an unknown frame, so it needs no check for null and can
    // dispose the result in either case.
    return found == std::end(strip) ? make<ImageBitmapData>(name, 1, 1)
                                    : UILayout::ownIcon(found->icon, fitWidth, fitHeight, name);
}

std::shared_ptr<ImageBitmapData> UI::getEmptyAvatarBitmapData(double fitWidth, double fitHeight)
{
    return UILayout::ownIcon(IconId::EmptyAvatar, fitWidth, fitHeight, QStringLiteral("UI.getEmptyAvatarBitmapData"));
}

// The order decides where several rules match. "Reverse fee" is a reversal because the start is
// checked first, and "Deposit fee" is a fee although deposits have an icon too. Upper and lower
// case make no difference, and an unknown or empty type gives IconId::None.
IconId UI::getIconByType(const QString& type)
{
    if (type.startsWith(QLatin1String("reverse"), Qt::CaseInsensitive))
        return IconId::TransactionReverse;
    if (type.contains(QLatin1String("fee"), Qt::CaseInsensitive))
        return IconId::TransactionFee;
    const QString upper = type.toUpper();
    for (const PaymentType& known : paymentTypes)
        if (upper == QLatin1String(known.type))
            return known.icon;
    return IconId::None;
}

IconId UI::getFlagByCurrency(const QString& currency)
{
    // Only a text of three characters is looked up, so "EUR" asks for "FlagEUR". Other lengths,
    // and codes without a flag, end at the neutral one.
    const IconId flag = currency.size() == 3 ? iconByName("Flag" + currency) : IconId::None;
    return flag == IconId::None ? IconId::FlagNeutral : flag;
}

std::shared_ptr<ImageBitmapData> UI::renderLetterAvatar(
    const QString& text, double fontSize, double radius, Rgb backgroundColor)
{
    const auto ground = make<Sprite>();
    // The side is twice the radius, which makes the shape as large as the bitmap in letterAvatar.
    drawElipseSquare(ground->graphics(), 2 * radius, radius, {.color = backgroundColor});
    return letterAvatar(text, fontSize, radius, *ground);
}

std::shared_ptr<ImageBitmapData> UI::renderLetterAvatar2(
    const QString& text, double fontSize, double radius, Rgb backgroundColor)
{
    const auto ground = make<Sprite>();
    ground->graphics().beginFill(backgroundColor);
    ground->graphics().drawCircle(radius, radius, radius);
    ground->graphics().endFill();
    return letterAvatar(text, fontSize, radius, *ground);
}
