/*
 * Builds one row of the addressee list from its item: avatar and name, a second line and devices
 * if presence is known, and a ring if the row can be chosen. The small functions at the top are
 * shared measures, so that avatar, text and ring keep their places relative to left() and the
 * finger size.
 */
#include "screens/chat/selectAdressee/ListItemSelectableChatsOrContacts.h"

#include "data/IContactsChatsSelectionListItem.h"
#include "gui/components/PersonAvatar.h"
#include "gui/list/ListItem.h"
#include "langs/Lang.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"
#include "sys/usersManager/UsersManager.h"

namespace {
constexpr const char* avatarField = "avatarURL";
constexpr Rgb blockedColour = AppTheme::GREY_MEDIUM;
constexpr Rgb ringColour = AppTheme::GREY_MEDIUM;

int left() { return int(Config::MARGIN() * 1.58); }
int radius() { return Config::fingers(0.4); }
// Leaves a gap of left() on either side of the avatar: with left() 16 and radius() 40 the avatar
// ends at 16 + 80 = 96 and the text begins at 2 * (16 + 40) = 112.
int textColumn() { return 2 * (left() + radius()); }
int deviceSide() { return Config::fingers(0.35); }
int markRadius() { return Config::fingers(0.17); }
}

void ListItemSelectableChatsOrContacts::fill(const ListItem& item)
{
    const auto row = item.dataAs<IContactsChatsSelectionListItem>();
    if (!row || row->uid().isEmpty())
        return;
    addAvatar(item, *row);
    const auto presence = row->onlineStatus();
    // The text has to end before the devices, so what addDevices() returns and one more gap are
    // added to the margin when presence is known.
    const double right = Config::MARGIN() + (presence ? left() + addDevices(*presence, left(), deviceSide()) : 0);
    const auto name = addText({.text = row->title(),
        .x = double(textColumn()),
        .right = right,
        .colour = row->status == IContactsChatsSelectionListItem::Blocked ? blockedColour : AppTheme::GREY_DARK});
    // A status text of the row's own goes before the online or offline word. Without presence the
    // name stands alone.
    if (presence) {
        const QString text = presence->online ? Lang::textOnline : Lang::textOffline;
        const auto line = addText({.text = row->statusText.isEmpty() ? text : row->statusText,
            .x = double(textColumn()),
            .right = right,
            .size = smallSize(),
            .colour = AppTheme::RED_MEDIUM});
        stack(*name, *line);
    }
    if (row->isListSelectable)
        addMark(row->status == IContactsChatsSelectionListItem::Chosen);
}

void ListItemSelectableChatsOrContacts::addAvatar(const ListItem& item, const IContactsChatsSelectionListItem& row)
{
    const auto avatar = PersonAvatar::draw({
        .radius = double(radius()),
        .picture = item.getLoadedImage(avatarField),
        .name = row.title(),
        .letterSize = 1.4 * radius(),
        .presenceOf = row.onlineStatus() ? row.uid() : QString(),
        .dotAngle = 45,
        .dotRadius = 0.11 * Config::FINGER_SIZE(),
    });
    avatar->setPosition(left(), int(height() / 2.0 - radius()));
    add(avatar);
}

void ListItemSelectableChatsOrContacts::addMark(bool isChosen)
{
    const QPointF centre(left() + markRadius(), height() / 2.0);
    const auto ring = make<Sprite>();
    ring->graphics().lineStyle(1, ringColour);
    // The fill has to begin before the circle is drawn, otherwise the ring stays hollow.
    if (isChosen)
        ring->graphics().beginFill(AppTheme::GREEN_LIGHT);
    ring->graphics().drawCircle(centre.x(), centre.y(), markRadius());
    ring->graphics().endFill();
    add(ring);
    if (isChosen)
        addIcon(IconId::IconDone, centre.x() - markRadius() / 2.0, markRadius());
}
