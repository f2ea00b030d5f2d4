/*
 * Fills a row of the call history: the other person, what kind of call it was and when, and a
 * button at the right that shares its place with a tap zone.
 */
#include "gui/list/renderers/ListCallRenderer.h"

#include "gui/list/ListItem.h"
#include "langs/Lang.h"
#include "type/HitZoneType.h"
#include "utils/DateUtils.h"
#include "vo/CallsHistoryItemVO.h"

namespace {
QString dateOf(const CallsHistoryItemVO& call)
{
    // A call without a time gets no date. The separating space is added here, so that the line
    // then ends cleanly after the kind of call.
    if (std::isnan(call.sTime()))
        return {};
    return ' '
        + DateUtils::getComfortDateRepresentationWithMinutes(
            QDateTime::fromMSecsSinceEpoch(qint64(call.sTime() * 1000)));
}
}

void ListCallRenderer::fill(const ListItem& item)
{
    const auto call = item.dataAs<CallsHistoryItemVO>();
    if (!call)
        return;
    const bool isSupport = call->pid() > 0;
    const bool isMissed = call->state() == "missed";
    // Missed comes before the direction; otherwise any type but zero counts as outgoing.
    const QString what = isMissed ? Lang::missedCall : call->type() ? Lang::textOutgoing : Lang::textIncoming;
    addPerson({.icon = isSupport ? IconId::SupportAvatar : IconId::None,
        .user = isSupport ? nullptr : call->user(),
        .name = call->title(),
        .line = what + dateOf(*call),
        .lineColour = isMissed ? AppTheme::RED_MEDIUM : AppTheme::GREY_MEDIUM,
        .right = double(Config::FINGER_SIZE())});

    const int side = Config::fingers(0.4);
    const int x = width() - Config::FINGER_SIZE();
    // Centred in a strip one finger wide: with a finger of 80 and an icon of 32 it is moved in by
    // 24.
    addIcon(isSupport ? IconId::ChatRowIcon : IconId::CallRowIcon, x + (Config::FINGER_SIZE() - side) / 2, side);
    addZone(HitZoneType::CALL_USER, x, Config::FINGER_SIZE());
}
