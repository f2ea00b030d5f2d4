#include "gui/list/renderers/ListReferralInviteRenderer.h"

#include "gui/list/ListItem.h"
#include "sys/promocodes/ReferralProgramInviteData.h"

void ListReferralInviteRenderer::fill(const ListItem& item, int height, int width)
{
    const auto invite = item.dataAs<ReferralProgramInviteData>();
    if (!invite)
        return;
    const int side = int(0.4 * Config::FINGER_SIZE());
    const IconId mark = invite->status == ReferralProgramInviteData::STATUS_COMPLETED ? IconId::StatusCompleteIcon
        : invite->status == ReferralProgramInviteData::STATUS_REJECTED                ? IconId::StatusRejectcon
                                                                                      : IconId::StatusPendingIcon;
    addIcon(mark, width - Config::DOUBLE_MARGIN() - side, side, height);

    Person person = personOf(invite->user());
    person.picture = item.getLoadedImage("avatarURL");
    person.right += side + Config::MARGIN();
    addPerson(person, height, width);
}
