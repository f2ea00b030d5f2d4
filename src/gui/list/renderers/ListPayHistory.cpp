/*
 * Draws an account operation: icon, type, description, date and amount, with a status tag below
 * when the operation is secured. layOut() places the texts and finds the row's height, and paint()
 * adds the icon, the line and the tag. The tag's position passes between them in m_tagTop, so
 * layOut() has to run for the same item before paint().
 */
#include "gui/list/renderers/ListPayHistory.h"

#include "gui/lightbox/UI.h"
#include "gui/list/ListItem.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/payments/vo/PayRecord.h"
#include "type/TransferType.h"
#include "utils/Convert.h"
#include "utils/TextUtils.h"

namespace {
constexpr Rgb noteColour = 0x999999;
constexpr Rgb pendingColour = 0xFFC600;
constexpr double dateSize = 0.2;
constexpr double descriptionSize = 0.23;
constexpr double tagCorner = 12; // twice the radius
int iconSide() { return Config::fingers(0.4); }
int inset() { return Config::fingers(0.3); }
int textColumn() { return iconSide() + 2 * Config::DOUBLE_MARGIN(); }
int tagHeight() { return int(dateSize * Config::FINGER_SIZE() + 8); }

bool isStatus(const PayRecord& operation, const char* status)
{
    return operation.text("STATUS").compare(QLatin1String(status), Qt::CaseInsensitive) == 0;
}

// Asked both in layOut(), which makes room, and in paint(), which draws, so that the two agree.
bool hasTag(const PayRecord& operation)
{
    return Convert::truthy(operation.value("CODE_SECURED"))
        && (isStatus(operation, "pending") || isStatus(operation, "completed"));
}

QString labelOf(const PayRecord& operation)
{
    // The first letter is kept and the rest made lower-case before the lookup: "DEPOSIT" becomes
    // "Deposit".
    const QString type = operation.text("TYPE");
    return TransferType::getTextByType(type.left(1) + type.mid(1).toLower());
}

Rgb colourOf(const PayRecord& operation)
{
    // The sign goes before the type: an internal transfer with a minus is red, not grey.
    if (operation.text("AMOUNT").startsWith('-'))
        return AppTheme::RED_MEDIUM;
    return operation.text("TYPE") == TransferType::INTERNAL_TRANSFER ? AppTheme::GREY_MEDIUM : AppTheme::GREEN_MEDIUM;
}

std::optional<Rgb> tintOf(const PayRecord& operation)
{
    if (isStatus(operation, "cancelled"))
        return AppTheme::RED_MEDIUM;
    return isStatus(operation, "pending") ? std::optional(pendingColour) : std::nullopt;
}

std::shared_ptr<ImageBitmapData> renderTag(const PayRecord& operation)
{
    // hasTag() lets through only pending and completed, so the other colours here are those of a
    // completed operation.
    const bool isPending = isStatus(operation, "pending");
    const Rgb colour = isPending ? AppTheme::WHITE : AppTheme::GREY_MEDIUM;
    const Rgb ground = isPending ? AppTheme::GREEN_MEDIUM : AppTheme::WHITE;
    const int lock = Config::fingers(dateSize);
    return UI::renderTextPlane(
        {
            .text = operation.text("STATUS"),
            .width = 1,
            .multiline = false,
            .fontSize = dateSize * Config::FINGER_SIZE(),
            .textColor = colour,
            .backgroundColor = ground,
        },
        {
            .borderColor = ground,
            .borderRadius = tagCorner,
            .paddingH = 4,
            .paddingV = 4,
            .icon = make<Picture>(makeIcon(IconId::LockIcon, lock, lock, colour)),
            .isIconCenter = true,
        });
}
}

int ListPayHistory::layOut(ListItem& item)
{
    const auto operation = item.dataAs<PayRecord>();
    if (!operation)
        return Config::FINGER_SIZE();
    const double left = textColumn();
    const double top = Config::MARGIN();
    const bool hasAmount = operation->text("AMOUNT") != "0.00";
    // An amount of exactly "0.00" is laid out empty, but its text fields still exist and their
    // positions can be used below.
    const AmountTexts amount
        = addAmount(hasAmount ? Amount::of(operation->text("AMOUNT"), operation->text("CURRENCY"), colourOf(*operation))
                              : Amount());
    const auto date
        = addText({.text = createDateString(operation->number("CREATED_TS")), .size = dateSize, .colour = noteColour});
    date->setX(width() - Config::DOUBLE_MARGIN() - date->width());
    // The type and the description must end before whichever starts further left, the date or the
    // amount.
    const double right = std::min(date->x(), amount.whole->x());

    const auto type = addText({.text = labelOf(*operation), .x = left, .y = top});
    // Measured while the field still fits itself to its text, since automatic sizing is switched
    // off next to give it a fixed width for truncating.
    const double typeEnd = bottom(*type);
    type->setAutoSize(AutoSize::None);
    // With a right limit of 180, a margin of 10 and a left edge of 60 the width is 110. It never
    // falls below 1, even if the amount takes up the whole row.
    type->setWidth(std::max(1.0, right - Config::MARGIN() - left));
    TextUtils::truncate(*type);
    // The date ends one pixel above the end of the type, and the amount follows right below it.
    date->setY(typeEnd - 1 - date->height());
    amount.placeAt(bottom(*date));

    const QString description = operation->text("DESCRIPTION");
    double end = hasAmount ? bottom(*amount.whole) : 0;
    // The tag goes under the type, or under the description if there is one.
    m_tagTop = typeEnd;
    if (!description.isEmpty())
        end = m_tagTop = bottom(*addText({
            .text = description,
            .x = left,
            .y = typeEnd,
            .room = std::max(1.0, right - left - inset()),
            .size = descriptionSize,
            .colour = noteColour,
        }));
    const bool isTagged = hasTag(*operation);
    // Rounded up so that a part of a pixel is not lost: an end of 40.2 with a margin of 10 gives
    // 51, unless a finger is higher.
    const int rowHeight = std::max(Config::FINGER_SIZE(), int(std::ceil(end + Config::MARGIN())));
    // Alone it stands in the row's middle, unless the tag comes below it.
    if (description.isEmpty() && !isTagged)
        centre(*type, rowHeight / 2.0);
    // The tag's height comes on top of the row's, after the row has been measured without it.
    return rowHeight + (isTagged ? tagHeight() : 0);
}

void ListPayHistory::paint(const ListItem& item)
{
    if (isPressed())
        fillRow(AppTheme::GREY_SEMI_LIGHT);
    addBottomLine();
    const auto operation = item.dataAs<PayRecord>();
    if (!operation)
        return;
    // Cancelled and pending operations tint the icon; for others no tint is passed.
    addIcon(UI::getIconByType(operation->text("TYPE")), inset(), iconSide(), tintOf(*operation));
    if (!hasTag(*operation))
        return;
    const auto tag = make<Picture>(renderTag(*operation));
    tag->setPosition(textColumn(), int(m_tagTop));
    add(tag);
}
