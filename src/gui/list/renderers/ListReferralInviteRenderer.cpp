/*
 * Draws one invited user with the state of the invitation as an icon at the right.
 */
#include "gui/list/renderers/ListReferralInviteRenderer.h"

#include "gui/list/ListItem.h"
#include "sys/promocodes/ReferralProgramInviteData.h"

void ListReferralInviteRenderer::fill(const ListItem& item)
{
    const auto invite = item.dataAs<ReferralProgramInviteData>();
    if (!invite)
        return;
    const int side = Config::fingers(0.4);
    addIcon(invite->statusIcon(), width() - Config::DOUBLE_MARGIN() - side, side);

    Person person = personOf(invite->user());
    // Ends the person's texts before the icon and its gap.
    person.right += side + Config::MARGIN();
    addPerson(person);
}
