#include "Config.h"
#include "Gallery.h"
#include "data/ChatBackgroundCollection.h"
#include "data/SectionTitle.h"
#include "gui/list/List.h"
#include "gui/list/renderers/ChannelBannedUserListRenderer.h"
#include "gui/list/renderers/ContactListRenderer.h"
#include "gui/list/renderers/ListCallRenderer.h"
#include "gui/list/renderers/ListChatUsersSelect.h"
#include "gui/list/renderers/ListConversation.h"
#include "gui/list/renderers/ListItemBackgrounds.h"
#include "gui/list/renderers/ListItemSmiles.h"
#include "gui/list/renderers/ListPhonesSearch.h"
#include "platform/Clock.h"
#include "sys/auth/AuthState.h"
#include "sys/crypter/Crypter.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/usersManager/UsersManager.h"
#include "type/ChatRoomType.h"
#include "vo/CallsHistoryItemVO.h"
#include "vo/ChatVO.h"
#include "vo/company/EntryPointVO.h"
#include "vo/users/ChatUserlistModel.h"
#include "vo/users/ContactSearchVO.h"
#include "vo/users/ContactVO.h"
#include "vo/users/PhonebookUserVO.h"

namespace {
using Rows = std::vector<std::shared_ptr<Object>>;

constexpr const char* key = "abcdefghijklmnopqrstuvwxyz012345";

void show(GalleryBoard& board, const QString& caption, const Rows& rows, RendererClass renderer)
{
    board.row(caption);
    const auto list = make<List>("gallery");
    list->setWidthAndHeight(board.viewWidth() - 2 * Config::MARGIN(), 10);
    list->setData(rows, renderer);
    list->setWidthAndHeight(list->width(), list->innerHeight());
    list->refresh();
    board.keep(list);
    board.add(list->view(), list->width(), list->height());
}

QJsonObject person(const QString& uid, const QString& name)
{
    return {{"uid", uid}, {"name", name}, {"username", "login." + uid}};
}

void setOnline(const QString& uid, const QString& status, int web = 0, int mob = 1)
{
    UsersManager::registrateUserUID(uid);
    const auto record = UsersManager::isOnline(uid);
    record->online = true;
    record->status = status;
    record->web = web;
    record->mob = mob;
}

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
    static int number = 0;
    const QString uid = "c" + QString::number(++number);
    const QString partner = "p" + QString::number(number);
    const double time = double(Clock::unixMilliseconds()) / 1000 - sample.age * 3600;
    const QJsonObject message {{"id", sample.isOwn && sample.age == 0 ? -5 : 5}, {"created", time},
        {"text", Crypter::crypt(sample.text, key)}, {"user_uid", sample.isOwn ? "me" : partner}};
    return make<ChatVO>(QJsonObject {{"uid", uid}, {"type", sample.type}, {"title", sample.title}, {"securityKey", key},
        {"unreaded", sample.unread}, {"message", message},
        {"users", QJsonArray {person(partner, sample.type == ChatRoomType::GROUP ? "Ivan" : sample.title)}}});
}

void chats(GalleryBoard& board)
{
    AuthState::get().uid = "me";
    const QString longText
        = "The meeting moves to Thursday, 14:30, in the big room on the second floor. Please bring the "
          "figures of the last quarter.\nAnd tell the others.";
    const auto online = chat({ChatRoomType::PRIVATE, "Anna Keller", "Good morning! Did you sleep well?", 3});
    setOnline(online->partner()->uid(), "online");
    const auto away = chat(
        {ChatRoomType::PRIVATE, "Александра Константиновна Воскресенская", "Ёлка стоит, подарки готовы 🎂🎉", 12, 20});
    setOnline(away->partner()->uid(), "away");
    away->partner()->userVO()->updateRating(4);
    Rows rows {online, away, chat({ChatRoomType::PRIVATE, "Marco Rossi", longText, 0, 2, true}),
        chat({ChatRoomType::PRIVATE, "王芳", "On my way 🏃‍♀️", 0, 0, true}),
        chat({ChatRoomType::GROUP, "Hiking club in the mountains of Switzerland and Austria", longText, 1234, 400}),
        chat({ChatRoomType::COMPANY, "Support", "Welcome! How may I help you?", 0, 9000}),
        make<ChatVO>(QJsonObject {{"type", ChatRoomType::COMPANY}, {"title", "Open account"}}),
        make<ChatVO>(QJsonObject {{"type", ChatRoomType::CHANNEL}, {"title", "Add new channel"}})};
    show(board, "Conversations", rows, rendererOf<ListConversation>);

    QuestionsManager::answersDialogOpened = true;
    show(board, "An answer, with the dialog of answers open",
        Rows {chat({ChatRoomType::QUESTION, "Tom 🎸", "Try the second one, it has helped me a lot", 2, 30})},
        rendererOf<ListConversation>);
    QuestionsManager::answersDialogOpened = false;
}

void people(GalleryBoard& board)
{
    const auto point = make<EntryPointVO>();
    point->title = "Support";
    point->description = "Questions about cards and payments";
    const auto invited = make<PhonebookUserVO>(QJsonObject {{"name", "Bob"}, {"phone", "41790000002"}});
    invited->setInvited();
    const auto anna = make<ContactVO>(person("a1", "Anna Keller"));
    setOnline("a1", "dnd");
    show(board, "Contacts",
        Rows {make<SectionTitle>("Help"), point, make<SectionTitle>("Friends"), anna,
            make<ContactVO>(person("a2", "Екатерина")), make<ContactVO>(QJsonObject {{"uid", "a3"}}),
            make<SectionTitle>("Other"),
            make<PhonebookUserVO>(
                QJsonObject {{"name", "Marie-Claire Dubois de la Fontaine-Beauregard"}, {"phone", "41790000001"}}),
            invited},
        rendererOf<ContactListRenderer>);
    show(board, "Found: \"ell\"", Rows {make<ContactSearchVO>("ELL", anna)}, rendererOf<ListPhonesSearch>);
}

void members(GalleryBoard& board)
{
    setOnline("m1", "online", 1, 1);
    const auto model = [](const char* uid, const char* name, UserStatusType status) {
        const auto row = make<ChatUserlistModel>();
        row->contact = UsersManager::getUserByContactObject(person(uid, name));
        row->status = status;
        return row;
    };
    const Rows rows {make<SectionTitle>("Members"), model("m1", "Anna Keller", UserStatusType::SELECTED),
        model("m2", "Иван Петров", UserStatusType::UNSELECTED), model("m3", "Blocked Person", UserStatusType::BLOCKED)};
    show(board, "Members", rows, rendererOf<ListChatUsers>);
    show(board, "Choosing members", rows, rendererOf<ListChatUsersSelect>);

    const auto member = [](QJsonObject data, const char* role, double banEnd = -1) {
        data["role"] = role;
        const auto user = make<ChatUserVO>(data);
        if (banEnd >= 0) {
            user->banned = true;
            user->banData = make<UserBanData>();
            user->banData->banEndTime = banEnd;
        }
        return user;
    };
    QJsonObject secret = person("m7", "Nobody");
    secret["anonym"] = 1;
    show(board, "A channel",
        Rows {member(person("m4", "Owner"), "owner"),
            member(person("m5", "Moderator with a name that is too long for the row"), "moderator"),
            member(person("m6", "Reader"), "user"), member(secret, "user")},
        rendererOf<ChannelUserListRenderer>);
    const double now = double(Clock::unixMilliseconds()) / 1000;
    show(board, "Banned from it",
        Rows {member(person("m8", "For ever"), "user", 0), member(person("m9", "For days"), "user", now + 500'000)},
        rendererOf<ChannelBannedUserListRenderer>);
}

void calls(GalleryBoard& board)
{
    const double now = double(Clock::unixMilliseconds()) / 1000;
    const auto call = [=](const char* name, bool outgoing, const char* state) {
        const auto item
            = make<CallsHistoryItemVO>(QJsonObject {{"type", outgoing}, {"state", state}, {"sTime", now - 8000}});
        item->setUser(UsersManager::getUserByContactObject(person(name, name)));
        return item;
    };
    const auto support = call("Support", true, "start");
    support->setData({{"pid", 30}, {"pidTitle", "Support"}});
    show(board, "Calls", Rows {call("Anna Keller", false, "missed"), call("Marco", true, "start"), support},
        rendererOf<ListCallRenderer>);
}

void grids(GalleryBoard& board)
{
    const auto& smiles = RichTextSmilesCodes::emojiCategories().front();
    const int columns = (board.viewWidth() - Config::FINGER_SIZE()) / int(0.8 * Config::FINGER_SIZE());
    show(board, "Smiles",
        Rows {make<SmileRow>(Smiles(smiles.begin(), smiles.begin() + columns), columns),
            make<SmileRow>(Smiles(smiles.begin(), smiles.begin() + 2), columns)},
        rendererOf<ListItemSmiles>);
    std::vector<BackgroundCell> cells;
    for (const BackgroundModel& model : ChatBackgroundCollection::getCollection())
        cells.push_back({model, "2"});
    show(board, "Backgrounds",
        Rows {make<BackgroundRow>(std::vector(cells.begin(), cells.begin() + 3), 3),
            make<BackgroundRow>(std::vector(cells.begin() + 3, cells.begin() + 4), 3)},
        rendererOf<ListItemBackgrounds>);
}

const GalleryPage conversations {"conversations", &chats};
const GalleryPage contacts {"contacts", &people};
const GalleryPage membersPage {"members", [](GalleryBoard& board) {
                                   members(board);
                                   calls(board);
                               }};
const GalleryPage gridsPage {"grids", &grids};
}
