/*
 * Fills three pages with bars, strips, banners and input fields in their various states, from
 * made-up data. The usual path is to build a widget, size it for the board's column and add it;
 * where just a view or a drawn result goes on the board, keep() holds the object behind it. Some
 * states are set after the widget is placed, since the board measures it once and does not lay it
 * out again. The screen bars and the notices write to the shared AuthState and UsersManager, so
 * what they set there outlasts the filling of the page.
 */
#include "Config.h"
#include "Gallery.h"
#include "data/screenAction/ScreenAction.h"
#include "gui/components/StatusClip.h"
#include "gui/input/Input.h"
#include "gui/notifications/BannerPlane.h"
#include "gui/tabs/FilterTabs.h"
#include "gui/tabs/TabBar.h"
#include "gui/tabs/TabsPay.h"
#include "gui/topBar/TopBar.h"
#include "gui/topBar/TopBarProfile.h"
#include "langs/Lang.h"
#include "sys/auth/AuthState.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/notificationManager/NotificationVO.h"
#include "sys/theme/AppTheme.h"
#include "sys/usersManager/UsersManager.h"

namespace {
// Cuts down to whole pixels: with a finger of 75, 0.85 gives 63 and not 63.75.
int fingers(double count) { return int(count * Config::FINGER_SIZE()); }
int column(const GalleryBoard& board) { return board.viewWidth() - 2 * Config::MARGIN(); }

// The board shows the bar's view and not the bar, so keep() holds the bar itself for as long as
// the board lives.
template <class Bar> void addBar(GalleryBoard& board, const std::shared_ptr<Bar>& bar, int height)
{
    board.keep(bar);
    board.add(bar->view(), column(board), height);
}

// --- Along the bottom ---

std::shared_ptr<TabBar> bottomBar(GalleryBoard& board, const TabBarLook& look, bool named = false)
{
    // With named set the tabs get a name and no icons, otherwise two icons and no name. The bar
    // comes back already placed, for the caller to add marks and counts.
    const auto bar = make<TabBar>(look);
    const int size = fingers(0.5);
    const auto add = [&](const char* id, const QString& name, IconId selected, IconId icon) {
        bar->add({.id = id,
            .name = named ? name : QString(),
            .icon = named ? IconId::None : selected,
            .notSelectedIcon = named ? IconId::None : icon,
            .iconSize = size});
    };
    add("chats", Lang::textChats, IconId::MainMenuIconChatsSelected, IconId::MainMenuIconChats);
    add("channels", Lang::textChannels, IconId::MainMenuIconChannelsSelected, IconId::MainMenuIconChannels);
    add("contacts", Lang::textContacts, IconId::MainMenuIconContactsSelected, IconId::MainMenuIconContacts);
    add("pay", Lang::textPayments, IconId::MainMenuIconPaySelected, IconId::MainMenuIconPay);
    // The size has to be set before addBar() below is given the bar's height.
    bar->setWidthAndHeight(column(board), Config::TOP_BAR_HEIGHT(), Config::APPLE_BOTTOM_OFFSET());
    bar->activate();
    addBar(board, bar, bar->height());
    return bar;
}

void tabBars(GalleryBoard& board)
{
    board.row("Bottom bar: marks and counts, names, collapsed");
    // The first bar carries the marks: a selected tab, a notification, a count of one digit and
    // one of four. The second shows names, the third is collapsable with its last tab selected.
    const auto bar = bottomBar(board, {.itemColour = AppTheme::GREY_LIGHT, .line = true});
    bar->selectTap("chats");
    bar->selectNotification("channels");
    bar->displayNewItemsInTab("contacts", 7);
    bar->displayNewItemsInTab("pay", 1250);
    bottomBar(board, {.itemColour = AppTheme::GREY_LIGHT, .line = true}, true);
    bottomBar(board, {.itemColour = AppTheme::GREY_LIGHT, .collapsable = true})->selectTap("pay");
}

// --- Filters and strips ---

void filters(GalleryBoard& board)
{
    board.row("Filters: four, two, as wide as their texts");
    const QStringList names {say("All"), say("Favourites"), say("Ravlo"), say("My channels")};
    // The flag goes to the tab at count / 2: index 2 of four, 1 of two and 1 of three. The first
    // tab is LEFT and the last RIGHT, so with two there is none between them. Four uses up the
    // names, and a larger count would read past the list.
    for (const int count : {4, 2, 3}) {
        const auto tabs = make<FilterTabs>();
        for (int i = 0; i < count; ++i)
            tabs->add(names[i], names[i], i == count / 2,
                i == 0               ? FilterTabs::LEFT
                    : i == count - 1 ? FilterTabs::RIGHT
                                     : "");
        // True in the last round alone, the one with three tabs.
        tabs->setTabsWidthByText(count == 3);
        tabs->setWidthAndHeight(column(board), fingers(0.85));
        tabs->activate();
        addBar(board, tabs, tabs->height());
    }
}

// Builds a strip from the first count of six names. The ids stay in English while the names go
// through say(), so the caller can give selected as an id whichever language is shown.
template <class Strip>
void addStrip(GalleryBoard& board, int count, const char* selected, TabsItemMaker maker = tabsItemOf<TabsItem>)
{
    TabsLook look {.item = {.backgroundColour = AppTheme::GREY_LIGHT, .textColour = AppTheme::GREY_DARK}};
    look.itemMaker = maker;
    look.arrowColour = AppTheme::RED_MEDIUM;
    look.arrowGround = AppTheme::GREY_LIGHT;
    const auto strip = make<Strip>(look);
    std::vector<TabsItemVO> tabs;
    // Once count is reached the loop goes on without adding: two gives Accounts and Cards, and
    // more than six still gives six.
    for (const char* name : {"Accounts", "Cards", "Investments", "History", "Exchange", "Deposits"})
        if (int(tabs.size()) < count)
            tabs.push_back({.name = say(name), .id = name});
    // A count of four stands for the icon case: the first tab gets an icon and loses its name, but
    // keeps its id, so it can still be selected as Accounts. front() needs a count of at least
    // one.
    tabs.front().icon = tabs.size() == 4 ? IconId::GalleryIcon : IconId::None;
    if (tabs.size() == 4)
        tabs.front().name.clear();
    strip->adds(tabs);
    strip->setSelectionPosition(1);
    strip->setWidthAndHeight(column(board), fingers(0.8));
    addBar(board, strip, strip->height());
    strip->activate();
    // Selected last, once the strip has its tabs, its size and its place on the board.
    strip->select(selected, false);
}

void strips(GalleryBoard& board)
{
    board.row("Strips: one that moves, one that fits, an icon");
    addStrip<Tabs>(board, 6, "Investments");
    addStrip<Tabs>(board, 2, "Cards");
    addStrip<Tabs>(board, 4, "Accounts");
    board.row("Strips with arrows: at the start, in the middle, at the end; all fit, and fill the row");
    // Accounts is the first of the six tabs, Investments the third and Deposits the last, which
    // gives the start, middle and end of the caption.
    addStrip<TabsPay>(board, 6, "Accounts");
    addStrip<TabsPay>(board, 6, "Investments");
    addStrip<TabsPay>(board, 6, "Deposits");
    addStrip<TabsPay>(board, 2, "Cards");
    addStrip<TabsPay>(board, 3, "Cards", tabsItemOf<TabsItemNew>);
}

// --- Along the top ---

template <class Bar> void addScreenBar(GalleryBoard& board, const std::shared_ptr<Bar>& bar)
{
    // The bar is drawn for the column's width before trueHeight() is read. That height is named to
    // the board, which would otherwise take the bar's height().
    bar->drawView(column(board));
    bar->activate();
    board.add(bar, column(board), bar->trueHeight());
}

void screenBars(GalleryBoard& board)
{
    board.row("Bars of screens: without a way back, with actions and a title too long, loading, a user's");
    const auto plain = make<TopBarScreen>();
    plain->setData(say("Settings"), false);
    addScreenBar(board, plain);
    const std::vector<TopBarAction> actions {
        {.id = "search", .img = IconId::SearchButtonIconWhite},
        {.id = "refresh", .img = IconId::RefreshIcon, .imgColor = AppTheme::WHITE},
        {.id = "trash", .img = IconId::TrashIcon, .imgColor = AppTheme::WHITE},
    };
    const auto full = make<TopBarScreen>();
    full->setData(say("Settings of the channel and its members"), true, actions);
    addScreenBar(board, full);
    const auto loading = make<TopBarScreen>();
    // Gets the refresh action alone, so the id given to showAnimationOverButton() below is one
    // this bar has.
    loading->setData(say("Settings"), true, {actions[1]});
    addScreenBar(board, loading);
    loading->showAnimationOverButton("refresh");

    // Replaces the shared list of blocked users before the profiles are made; the second uid below
    // is in it.
    AuthState::get().blocked = {"blocked"};
    for (const char* uid : {"online", "blocked"}) {
        // Registered first, because the result of isOnline() is dereferenced at once.
        UsersManager::registrateUserUID(uid);
        // Wrapped so that the texts are compared; two plain char pointers would compare addresses.
        // The flag becomes true for the first uid and false for the second.
        UsersManager::isOnline(uid)->online = QLatin1String(uid) == QLatin1String("online");
        const auto profile = make<TopBarProfile>();
        profile->setStatusUserUID(uid);
        profile->setData(say("Maria Magdalena von Habsburg"));
        addScreenBar(board, profile);
    }
}

// Carries an icon and does nothing when executed, which is enough for a bar to have a button to
// show.
class Action : public ScreenAction {
public:
    explicit Action(IconId icon) { setIconClass(icon); }
    void execute() override {}
};

void homeBars(GalleryBoard& board)
{
    board.row("Bars of the home screen: with actions, with a search, with an icon, searching");
    // Made once, so the three bars below share the same two action objects.
    const TopBar::Actions actions {make<Action>(IconId::AddItemButton), make<Action>(IconId::PaymentsRefreshIcon)};
    // Kind 0 has a title and actions, 1 has the search as well, and 2 has an icon in place of the
    // title and passes 0.7 instead of 1 with its actions.
    for (const int kind : {0, 1, 2}) {
        const auto bar = make<TopBar>();
        bar->setSize(column(board), Config::APPLE_TOP_OFFSET() + Config::TOP_BAR_HEIGHT());
        addBar(board, bar, bar->height());
        bar->setSearchBarVisibility(kind == 1);
        bar->setActions(actions, kind == 2 ? 0.7 : 1);
        kind == 2 ? bar->setTitleIcon(IconId::IconRavlo)
                  : bar->setTitle(say("Settings of the channel and its members"));
        bar->activate();
    }
}

// --- Passing ---

void notices(GalleryBoard& board)
{
    board.row("Strip of a list that loads");
    AuthState::get().companyID = "gallery";
    const auto clip = make<StatusClip>();
    clip->setSize(column(board), fingers(0.5));
    clip->show(say("Updating conversations..."));
    // board.add() sets the position of what it is given, so the clip goes into a sprite that takes
    // the place on the board, and its own y is counted from there.
    const auto place = make<Sprite>();
    clip->setY(fingers(0.5));
    place->addChild(clip);
    board.add(place, column(board), fingers(0.5));

    board.row("Banners: a message, a long one, from a business, a file, without an icon");
    // Icon 0 stands for no icon. A business message gets a red ground, the other types the plane's
    // own colour. What draw() returns goes on the board, and the plane is kept beside it.
    const auto add = [&board](int type, const QString& text, int icon) {
        const auto banner = make<NotificationVO>();
        banner->type = type;
        banner->message = text;
        banner->hasIcon = icon != 0;
        banner->iconType = icon;
        banner->NOTIFICATION_BG_COLOR
            = type == NotificationVO::TYPE_BUISSINESS_MESSAGE ? 0xFF0000 : BannerPlane::colour;
        banner->NOTIFICATION_TEXT_COLOR = AppTheme::WHITE;
        const auto plane = make<BannerPlane>();
        board.keep(plane);
        board.add(plane->draw(*banner, column(board)));
    };
    const QString name = say("Maria Magdalena von Habsburg");
    add(NotificationVO::TYPE_NEW_MESSAGE, say("Anna") + Lang::sentYouMessage, 12);
    add(NotificationVO::TYPE_NEW_MESSAGE, name + ", " + name + Lang::sentYouMessage, 12);
    add(NotificationVO::TYPE_BUISSINESS_MESSAGE, say("Anna") + Lang::sentYouMessage, 14);
    add(NotificationVO::TYPE_FILE, Lang::fileLoadedNotificationTitle + ": report.pdf", 1);
    add(NotificationVO::TYPE_NEW_MESSAGE, say("Anna") + Lang::sentYouMessage, 0);
}

// A tap opens the keypad of the field's kind.
void keypads(GalleryBoard& board)
{
    board.row("Tap for the keypad: phone, digits, amount");
    for (const QString& mode :
        {QString(Input::MODE_PHONE), QString(Input::MODE_DIGIT), QString(Input::MODE_DIGIT_DECIMAL)}) {
        // As in addBar(), the view goes on the board and the input itself is kept.
        const auto input = make<Input>();
        input->setParams(mode, mode);
        input->setWidth(fingers(1.8));
        input->activate();
        board.keep(input);
        board.add(input->view());
    }
}

// Constructing a page enters it into GalleryPage::all(), so a global is enough to register it. The
// sections stand below each other in the order of these calls.
const GalleryPage tabsPage {"tabs", [](GalleryBoard& board) {
                                tabBars(board);
                                filters(board);
                                strips(board);
                            }};
const GalleryPage barsPage {"bars", [](GalleryBoard& board) {
                                screenBars(board);
                                homeBars(board);
                                notices(board);
                            }};
const GalleryPage keypadsPage {"keypads", &keypads};
}
