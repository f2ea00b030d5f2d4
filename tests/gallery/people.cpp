/*
 * Shows rows and cells about people on seven gallery pages: chats, contacts, avatars, members,
 * calls, and grids of smiles, stickers and backgrounds. Small builders turn a few values into the
 * JSON that the app's value objects are made from, and showRows() lists the results with one
 * renderer. Presence, marks and registered users aren't part of the rows but live in shared
 * services such as UsersManager, so a page sets them by uid before it shows the rows. Times are
 * counted from Clock, which makes ages and bans come out the same under a manual clock.
 */
#include "Config.h"
#include "Gallery.h"
#include "data/ChatBackgroundCollection.h"
#include "data/SectionTitle.h"
#include "gui/components/PersonAvatar.h"
#include "gui/list/List.h"
#include "gui/list/renderers/ChannelBannedUserListRenderer.h"
#include "gui/list/renderers/ContactListRenderer.h"
#include "gui/list/renderers/ListBanUserRenderer.h"
#include "gui/list/renderers/ListCallRenderer.h"
#include "gui/list/renderers/ListChatUsersSelect.h"
#include "gui/list/renderers/ListConversation.h"
#include "gui/list/renderers/ListItemBackgrounds.h"
#include "gui/list/renderers/ListItemSmiles.h"
#include "gui/list/renderers/ListItemStickers.h"
#include "gui/list/renderers/ListPhonesSearch.h"
#include "gui/list/renderers/ListReferralInviteRenderer.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "platform/Picture.h"
#include "showRows.h"
#include "sys/auth/AuthState.h"
#include "sys/crypter/Crypter.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/promocodes/ReferralProgramInviteData.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/stickerManager/StickerManager.h"
#include "sys/usersManager/QuestionMarks.h"
#include "sys/usersManager/UsersManager.h"
#include "sys/ws/WSClient.h"
#include "type/ChatRoomType.h"
#include "vo/CallsHistoryItemVO.h"
#include "vo/ChatVO.h"
#include "vo/company/EntryPointVO.h"
#include "vo/users/ChatUserlistModel.h"
#include "vo/users/ContactSearchVO.h"
#include "vo/users/ContactVO.h"
#include "vo/users/PhonebookUserVO.h"
#include "vo/users/adds/UserBanRavloVO.h"

namespace {
using Rows = List::Rows;

// Used to encrypt the last message in chat() and also given to the chat as its "securityKey"; both
// must be equal for the preview to be readable.
constexpr const char* key = "abcdefghijklmnopqrstuvwxyz012345";

// The login is derived from the uid, for example "login.a1" for "a1", so it differs between people
// who share a name.
QJsonObject person(const QString& uid, const QString& name)
{
    return {{"uid", uid}, {"name", name}, {"username", "login." + uid}};
}

// Changes the shared record of this uid in place, so whatever is drawn later for the same uid
// shows it. The online flag is set for "away" and "dnd" as well; the status text tells them apart.
// By default the person is there by mobile only.
void setOnline(const QString& uid, const QString& status, int web = 0, int mob = 1)
{
    // isOnline() is asked for the record right after and its result is used unchecked, so the uid
    // is registered first.
    UsersManager::registrateUserUID(uid);
    const auto record = UsersManager::isOnline(uid);
    record->online = true;
    record->status = status;
    record->web = web;
    record->mob = mob;
}

// Filled by position in chats(), so the order of the fields matters: {type, title, text, 3} is a
// chat with three unread messages, of age 0 and not written by the user.
struct Sample {
    QString type {};
    QString title {};
    QString text {};
    int unread = 0;
    double age = 0; // hours
    bool isOwn = false;
};

std::shared_ptr<ChatVO> chat(const Sample& sample)
{
    // Numbers the chats over all calls, so each has a chat uid and a partner uid of its own: c1
    // with p1, then c2 with p2. Presence set for one partner can't show up at another.
    static int number = 0;
    const QString uid = "c" + QString::number(++number);
    const QString partner = "p" + QString::number(number);
    // In seconds, as the message expects: an age of 2 hours lies 7200 seconds before now.
    const double time = double(Clock::unixMilliseconds()) / 1000 - sample.age * 3600;
    // The id is negative just for a message of the user with age 0. In chats() that is the one of
    // 王芳, while the user's message to Marco Rossi, two hours old, has the id 5.
    const QJsonObject message {{"id", sample.isOwn && sample.age == 0 ? -5 : 5}, {"created", time},
        {"text", Crypter::crypt(sample.text, key)}, {"user_uid", sample.isOwn ? "me" : partner}};
    // Only the partner is listed under users. In a group the title names the group, so its member
    // gets a name of its own; otherwise title and partner's name are the same.
    return make<ChatVO>(QJsonObject {{"uid", uid}, {"type", sample.type}, {"title", sample.title}, {"securityKey", key},
        {"unreaded", sample.unread}, {"message", message},
        {"users", QJsonArray {person(partner, sample.type == ChatRoomType::GROUP ? "Ivan" : sample.title)}}});
}

void chats(GalleryBoard& board)
{
    AuthState::get().uid = "me";
    const QString longText = say("The meeting moves to Thursday, 14:30, in the big room on the second floor.") + "\n"
        + say("The bank keeps what is said and written here for as long as the law asks for it.");
    const QString longName = say("Maria Magdalena von Habsburg");
    const auto online = chat({ChatRoomType::PRIVATE, say("Anna"), say("Good morning! Did you sleep well?"), 3});
    // The uid is read back from the finished chat, because chat() hands out the numbers itself.
    setOnline(online->partner()->uid(), "online");
    const auto away = chat({ChatRoomType::PRIVATE, longName, say("Finance") + " 🎂🎉", 12, 20});
    setOnline(away->partner()->uid(), "away");
    away->partner()->userVO()->updateRating(4);
    // The ages cover several ways to write a time: 20 hours, about 17 days (400 hours) and 375
    // days (9000 hours). The last two chats have neither users nor a message, just a type and a
    // title.
    showRows(board, "Chats; the second is pressed",
        Rows {online, away, chat({ChatRoomType::PRIVATE, "Marco Rossi", longText, 0, 2, true}),
            chat({ChatRoomType::PRIVATE, "王芳", say("Good morning! Did you sleep well?") + " 🏃‍♀️", 0, 0,
                true}),
            chat({ChatRoomType::GROUP, say("Settings of the channel and its members"), longText, 1234, 400}),
            chat({ChatRoomType::COMPANY, Lang::textSupport, longText, 0, 9000}),
            make<ChatVO>(QJsonObject {{"type", ChatRoomType::COMPANY}, {"title", QString(Lang::openAccount)}}),
            make<ChatVO>(QJsonObject {{"type", ChatRoomType::CHANNEL}, {"title", QString(Lang::addNewChannel)}})},
        rendererOf<ListConversation>, 1);

    // A global flag that affects how an answer's row looks. It is raised for the time of
    // showRows() and lowered right after, so rows drawn later see it lowered.
    QuestionsManager::answersDialogOpened = true;
    showRows(board, "An answer, with the dialog of answers open",
        Rows {chat({ChatRoomType::QUESTION, longName + " 🎸", longText, 2, 30})}, rendererOf<ListConversation>);
    QuestionsManager::answersDialogOpened = false;
}

void people(GalleryBoard& board)
{
    const auto point = make<EntryPointVO>();
    point->title = Lang::textSupport;
    point->description = say("The bank keeps what is said and written here for as long as the law asks for it.");
    const QString longName = say("Maria Magdalena von Habsburg");
    const auto invited = make<PhonebookUserVO>(QJsonObject {{"name", longName}, {"phone", "41790000002"}});
    invited->setInvited();
    const auto anna = make<ContactVO>(person("a1", say("Anna")));
    setOnline("a1", "dnd");
    // The index counts headings as well: 4 is the long name, the third person after the entry
    // point at 1 and Anna at 3. The contact a3 has nothing but a uid, to show a row without a
    // name.
    showRows(board, "Contacts; the third person is pressed",
        Rows {make<SectionTitle>(Lang::textHelp), point, make<SectionTitle>(Lang::textContacts), anna,
            make<ContactVO>(person("a2", longName)), make<ContactVO>(QJsonObject {{"uid", "a3"}}),
            make<PhonebookUserVO>(QJsonObject {{"name", longName}, {"phone", "41790000001"}}), invited},
        rendererOf<ContactListRenderer>, 4);
    // The search text is taken from the same say() call as the name, so the two fit together, and
    // is in capitals: for "Anna" it is "AN", which differs from the name in case.
    showRows(board, "Found", Rows {make<ContactSearchVO>(say("Anna").left(2).toUpper(), anna)},
        rendererOf<ListPhonesSearch>);
}

// Every mark that the question service gives.
void marks(GalleryBoard& board)
{
    QuestionMarks::init();
    // The toad comes as an event for the uid b1, raised after init() and before the contact with
    // that uid is made. The crown, the jail and the rating are set on the user objects directly.
    WSClient::S_USER_TOAD.invoke({{"uid", "b1"}});
    const auto missed = make<ContactVO>(person("b2", say("Anna")));
    missed->userVO()->setData({{"missMV", true}});
    const auto jailed = make<ContactVO>(person("b3", say("Anna")));
    jailed->userVO()->setBanRavloVO(make<UserBanRavloVO>());
    jailed->userVO()->updateRating(5);
    showRows(board, "Toad, crown, jail and rating", Rows {make<ContactVO>(person("b1", say("Anna"))), missed, jailed},
        rendererOf<UserListRenderer>);

    const double now = double(Clock::unixMilliseconds()) / 1000;
    // An empty name leaves the record without a user, which is the case of somebody unknown. The
    // end is in seconds; 500'000 is a little under six days, added to now for those still in jail
    // and subtracted for the one who has left.
    const auto ban = [](const char* uid, const QString& name, double end) {
        const auto record = make<UserBanRavloVO>();
        if (!name.isEmpty())
            record->setUser(UsersManager::getUserByContactObject(person(uid, name)));
        record->reason = 10;
        record->canceled = end;
        return record;
    };
    showRows(board, "Who is in jail, somebody unknown among them, and who was there",
        Rows {make<SectionTitle>(Lang::inJail), ban("b5", say("Maria Magdalena von Habsburg"), now + 500'000),
            ban("b6", {}, now + 500'000), make<SectionTitle>(Lang::jailOver), ban("b7", say("Anna"), now - 500'000)},
        rendererOf<ListBanUserRenderer>);

    Rows invites;
    // The same person three times, so that only the status makes a difference between the rows.
    for (const char* status : {"completed", "rejected", "new"})
        invites.push_back(make<ReferralProgramInviteData>(
            QJsonObject {{"status", status}, {"user", person("b4", say("Maria Magdalena von Habsburg"))}}));
    showRows(board, "Invited by the user", invites, rendererOf<ListReferralInviteRenderer>);
}

void avatars(GalleryBoard& board)
{
    setOnline("v1", "away");
    setOnline("v2", "online");
    // A user made by hand with the uid v2, so its marks go together with the presence set for v2
    // above. It carries crown, rating and jail at once to show how they share the space around one
    // avatar.
    const auto marked = make<UserVO>();
    marked->setData({{"uid", "v2"}, {"missMV", true}});
    marked->updateRating(3);
    marked->setBanRavloVO(make<UserBanRavloVO>());
    // A plain colour, wider than high, so it shows how a picture that isn't square is fitted into
    // the round shape.
    const auto photo = make<ImageBitmapData>("gallery", 80, 60, false, 0xFF336699);
    for (const double fingers : {0.33, 0.46, 0.9}) {
        board.row("Avatars, radius " + QString::number(fingers));
        const double radius = Config::fingers(fingers);
        // Takes the look by value and fills in the sizes, so the calls below name only what sets
        // an avatar apart. The cell is a fifth of the radius wider than the avatar: with a radius
        // of 50 it is 110 by 100.
        const auto add = [&](PersonAvatar::Look look) {
            look.radius = radius;
            look.letterSize = radius;
            board.add(PersonAvatar::draw(look), 2.2 * radius, 2 * radius);
        };
        // Letter with presence, then picture with marks and a dot at a chosen angle, then a name
        // that is a digit, then an icon in place of a person.
        add({.name = say("Anna"), .presenceOf = "v1"});
        add({.picture = photo, .name = say("Anna"), .marksOf = marked, .presenceOf = "v2", .dotAngle = 45});
        add({.name = "7"});
        add({.icon = IconId::IncognitoAvatar, .presenceOf = "v2"});
    }
}

void members(GalleryBoard& board)
{
    setOnline("m1", "online", 1, 1);
    const QString longName = say("Maria Magdalena von Habsburg");
    // The user is looked up or created by UsersManager from the uid, while the status belongs to
    // the row. That is why one person could be selected in one list and not in another.
    const auto model = [](const char* uid, const QString& name, UserStatusType status) {
        const auto row = make<ChatUserlistModel>();
        row->contact = UsersManager::getUserByContactObject(person(uid, name));
        row->status = status;
        return row;
    };
    // The same row objects go into both lists, once for display and once for choosing, so
    // differences come from the renderer.
    const Rows rows {make<SectionTitle>(Lang::textContacts), model("m1", longName, UserStatusType::SELECTED),
        model("m2", say("Anna"), UserStatusType::UNSELECTED), model("m3", longName, UserStatusType::BLOCKED)};
    showRows(board, "Members", rows, rendererOf<ListChatUsers>);
    showRows(board, "Choosing members", rows, rendererOf<ListChatUsersSelect>);

    // The data comes in by value, so adding the role doesn't touch the caller's object. banEnd
    // decides three cases: the default of -1 is no ban, 0 is a ban for ever, and a positive value
    // is the end in seconds.
    const auto member = [](QJsonObject data, const char* role, double banEnd = -1) {
        data["role"] = role;
        const auto user = make<ChatUserVO>(data);
        // Zero has to pass this test, as it stands for a ban without an end and not for a missing
        // one.
        if (banEnd >= 0) {
            user->banned = true;
            user->banData = make<UserBanData>();
            user->banData->banEndTime = banEnd;
        }
        return user;
    };
    QJsonObject secret = person("m7", longName);
    secret["anonym"] = 1;
    showRows(board, "A channel: owner, moderator, reader, somebody secret",
        Rows {member(person("m4", say("Anna")), "owner"), member(person("m5", longName), "moderator"),
            member(person("m6", longName), "user"), member(secret, "user")},
        rendererOf<ChannelUserListRenderer>);
    const double now = double(Clock::unixMilliseconds()) / 1000;
    showRows(board, "Banned from it, for ever and for days",
        Rows {member(person("m8", longName), "user", 0), member(person("m9", say("Anna")), "user", now + 500'000)},
        rendererOf<ChannelBannedUserListRenderer>);
}

void calls(GalleryBoard& board)
{
    const double now = double(Clock::unixMilliseconds()) / 1000;
    // The name is used as the uid too, so both calls with Anna belong to one user. The direction
    // goes into "type" as a boolean, and the calls lie 100'000 seconds back, nearly 28 hours.
    const auto call = [=](const QString& name, bool outgoing, const char* state) {
        const auto item
            = make<CallsHistoryItemVO>(QJsonObject {{"type", outgoing}, {"state", state}, {"sTime", now - 100'000}});
        item->setUser(UsersManager::getUserByContactObject(person(name, name)));
        return item;
    };
    const auto support = call("support", true, "start");
    // The call to the bank is an ordinary outgoing one that gets a pid and its title afterwards.
    support->setData({{"pid", 30}, {"pidTitle", QString(Lang::textSupport)}});
    showRows(board, "Calls: missed, incoming, outgoing, to the bank",
        Rows {call(say("Anna"), false, "missed"), call(say("Maria Magdalena von Habsburg"), false, "start"),
            call(say("Anna"), true, "start"), support},
        rendererOf<ListCallRenderer>);
}

// --- Cells ---

void stickerGroups(GalleryBoard& board)
{
    // One finger in both directions, so the stickers of a group line up as equal squares under the
    // group's name.
    const int side = Config::fingers(1);
    for (const StickerGroup& group : StickerManager::getAllStickers()) {
        board.row(QLatin1String(group.name));
        for (const auto& sticker : group.stickers)
            board.add(StickerManager::getLocalStickerVector(sticker->id, side, side));
    }
}

void grids(GalleryBoard& board)
{
    const auto& smiles = RichTextSmilesCodes::emojiCategories().front();
    // One finger of the width is left free, and a part of a column is dropped: with a finger of
    // 100 pixels and a view of 700, 600 / 80 = 7.5 makes 7 columns. The first category must hold
    // at least that many smiles, as the range below isn't checked against its end.
    const int columns = (board.viewWidth() - Config::FINGER_SIZE()) / Config::fingers(0.8);
    // The second row has two smiles but is told the same number of columns, so its cells keep the
    // size of those in the full row.
    showRows(board, "Smiles",
        Rows {make<SmileRow>(Smiles(smiles.begin(), smiles.begin() + columns), columns),
            make<SmileRow>(Smiles(smiles.begin(), smiles.begin() + 2), columns)},
        rendererOf<ListItemSmiles>);

    // A flag on the sticker itself marks it as sent, unlike the touched state, which belongs to
    // the row and is set below.
    const auto sent = make<Sticker>(98, 1);
    sent->wasDown = true;
    const auto stickers
        = showRows(board, "Stickers: the first is touched, the second was sent, the last has no picture",
            Rows {make<StickerRow>(std::vector {make<Sticker>(96, 1), sent, make<Sticker>(0, 1)}, 3)},
            rendererOf<ListItemStickers>);
    // The zone type is the index of the touched cell as text. It can be set only after showRows()
    // has made the row, and refresh() then draws the row again with it.
    stickers->getItemByNum(0)->setLastHitZone(HitZoneData {.type = "0"});
    stickers->refresh();

    std::vector<BackgroundCell> cells;
    for (const BackgroundModel& model : ChatBackgroundCollection::getCollection())
        cells.push_back({model, "2"});
    // Three cells in the first row and the fourth alone in the second, which still counts three
    // columns. The collection must have at least four backgrounds for these ranges to be valid.
    showRows(board, "Backgrounds",
        Rows {make<BackgroundRow>(std::vector(cells.begin(), cells.begin() + 3), 3),
            make<BackgroundRow>(std::vector(cells.begin() + 3, cells.begin() + 4), 3)},
        rendererOf<ListItemBackgrounds>);
}

const GalleryPage chatsPage {"chats", &chats};
// Both parts share one board; marks() comes second, so its mark samples stand below the contacts.
const GalleryPage contactsPage {"contacts", [](GalleryBoard& board) {
                                    people(board);
                                    marks(board);
                                }};
const GalleryPage avatarsPage {"avatars", &avatars};
const GalleryPage membersPage {"members", &members};
const GalleryPage callsPage {"calls", &calls};
const GalleryPage gridsPage {"grids", &grids};
const GalleryPage stickersPage {"stickers", &stickerGroups};
}
