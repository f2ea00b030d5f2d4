/*
 * Gives generic list code text from records of unrelated classes. A table pairs field names with
 * readers, and each reader tries a cast to its own class and gives null when that fails.
 * recordField() walks the table until a reader answers, and isSameRow() compares the "rowUID"
 * found this way.
 */
#include "gui/list/RecordFields.h"

#include "data/Country.h"
#include "data/Entry.h"
#include "data/LinkRow.h"
#include "data/ListUsersItemModel.h"
#include "data/SelectorItemData.h"
#include "sys/promocodes/ReferralProgramInviteData.h"
#include "vo/CallsHistoryItemVO.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"
#include "vo/chat/LinkVO.h"
#include "vo/chat/QuestionUserReactions.h"
#include "vo/company/EntryPointVO.h"
#include "vo/users/ChatUserVO.h"
#include "vo/users/ChatUserlistModel.h"
#include "vo/users/ContactSearchVO.h"
#include "vo/users/UserView.h"
#include "vo/users/adds/UserBanRavloVO.h"

#include <functional>
#include <typeinfo>

namespace {
struct Field {
    const char* name;
    QString (*read)(const Object& record); // null for a record of another kind
};

// Makes a table entry from a class and a way to read it. The member is a template argument, so the
// lambda captures nothing and converts to a plain function pointer. std::invoke takes data
// members, methods and free functions such as partnerOf() alike.
template <class Record, auto member> Field field(const char* name)
{
    return {name, [](const Object& record) {
                // The cast also accepts derived classes, so an entry for a base serves them too.
                const auto* found = dynamic_cast<const Record*>(&record);
                return found ? QString(std::invoke(member, *found)) : QString();
            }};
}

// Of whom the rows show that he is online.
QString partnerOf(const ChatVO& chat)
{
    // A chat of more people has no single partner, so it gives null and is not redrawn when
    // somebody comes or goes.
    const auto partner = chat.isBetweenTwo() ? chat.partner() : nullptr;
    return partner ? partner->uid() : QString();
}

QString memberOf(const ChatUserlistModel& row) { return row.contact ? row.contact->uid() : QString(); }

QString foundIn(const ContactSearchVO& hit) { return hit.entry() ? hit.entry()->uid() : QString(); }

// Order counts where a record fits several entries of one name: the first text that isn't null
// wins. A class may stand under several names, as SelectorItemData does with "label" and "name". A
// new kind of record needs an entry here for each field that rows or ListUpdater ask for.
const Field fields[] = {
    field<ChatVO, &ChatVO::avatarURL>("avatarURL"),
    field<UserView, &UserView::avatarURL>("avatarURL"),
    field<ChatUserlistModel, &ChatUserlistModel::avatarURL>("avatarURL"),
    field<ContactSearchVO, &ContactSearchVO::avatarURL>("avatarURL"),
    field<QuestionVO, &QuestionVO::avatarURL>("avatarURL"),
    field<CallsHistoryItemVO, &CallsHistoryItemVO::avatarURL>("avatarURL"),
    field<UserVO, &UserVO::getAvatarURL>("avatarURL"),
    field<EntryPointVO, &EntryPointVO::avatarURL>("avatarURL"),
    field<ReferralProgramInviteData, &ReferralProgramInviteData::avatarURL>("avatarURL"),
    field<UserBanRavloVO, &UserBanRavloVO::avatarURL>("avatarURL"),
    field<IContactsChatsSelectionListItem, &IContactsChatsSelectionListItem::avatarURL>("avatarURL"),
    field<QuestionUserReactions, &QuestionUserReactions::avatar>("avatar"),
    field<ListUsersItemModel, &ListUsersItemModel::uid>("userUID"),
    field<ChatVO, &partnerOf>("userUID"),
    field<UserView, &UserView::uid>("userUID"),
    field<UserVO, &UserVO::uid>("userUID"),
    field<ChatUserlistModel, &memberOf>("userUID"),
    field<ContactSearchVO, &foundIn>("userUID"),
    field<QuestionVO, &QuestionVO::userUID>("userUID"),
    field<CallsHistoryItemVO, &CallsHistoryItemVO::userUID>("userUID"),
    field<IContactsChatsSelectionListItem, &IContactsChatsSelectionListItem::uid>("rowUID"),
    field<UserView, &UserView::uid>("rowUID"),
    field<ChatUserlistModel, &memberOf>("rowUID"),
    field<ContactSearchVO, &foundIn>("rowUID"),
    field<ChatMessageVO, &ChatMessageVO::avatarForChat>("avatarForChat"),
    field<ChatMessageVO, &ChatMessageVO::imageThumbURLWithKey>("imageThumbURLWithKey"),
    field<LinkRow, &LinkRow::fullLink>("fullLink"),
    field<LinkVO, &LinkVO::fullLink>("fullLink"),
    field<UserView, &UserView::name>("name"),
    field<Country, &Country::title>("name"),
    field<Entry, &Entry::title>("label"),
    field<SelectorItemData, &SelectorItemData::label>("label"),
    field<SelectorItemData, &SelectorItemData::label>("name"),
};
}

QString recordField(const Object& record, const QString& name)
{
    for (const Field& field : fields) {
        if (name != QLatin1String(field.name))
            continue;
        // Null means "not this kind, or nothing to tell" and the search goes on; an empty text
        // that isn't null ends it.
        if (const QString text = field.read(record); !text.isNull())
            return text;
    }
    return {};
}

bool isSameRow(const Object& one, const Object& other)
{
    if (&one == &other)
        return true;
    // The exact classes must agree: a UserView and a ContactSearchVO with the same uid are
    // different rows.
    const QString uid = typeid(one) == typeid(other) ? recordField(one, "rowUID") : QString();
    // Without the check for empty, all records of one class that lack a uid would count as the
    // same row.
    return !uid.isEmpty() && uid == recordField(other, "rowUID");
}
