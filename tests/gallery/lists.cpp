/*
 * Shows list renderers and the text view on four gallery pages: menus and choices, countries and
 * phone numbers, swiped lists, and texts with smiles. Lists are built by addList(), which puts
 * them on the board, fills and activates them; a page then changes the state of a finished list by
 * drawing a row as pressed, scrolling, or dragging it. Drags go through the one current Stage as
 * real pointer events, so their order matters and the one that keeps the finger down comes last.
 */
#include "Config.h"
#include "Gallery.h"
#include "data/CountriesData.h"
#include "data/Entry.h"
#include "data/LinkRow.h"
#include "data/SectionTitle.h"
#include "data/SelectorItemData.h"
#include "data/Value.h"
#include "gui/list/ExpandedList.h"
#include "gui/list/renderers/ListCountry.h"
#include "gui/list/renderers/ListDropdown.h"
#include "gui/list/renderers/ListLinkWithIcon.h"
#include "gui/list/renderers/ListPayCurrency.h"
#include "gui/list/renderers/ListPhonebook.h"
#include "gui/list/renderers/ListSimpleText.h"
#include "gui/megaText/MegaText.h"
#include "langs/Lang.h"
#include "platform/Stage.h"
#include "type/HitZoneType.h"
#include "vo/users/ContactSearchVO.h"
#include "vo/users/PhonebookUserVO.h"

#include <cmath>

namespace {
// Cuts off the fraction of a pixel: with a finger of 75 pixels, 1.5 fingers are int(112.5) = 112.
int fingers(double count) { return int(count * Config::FINGER_SIZE()); }

int column(const GalleryBoard& board) { return board.viewWidth() - 2 * Config::MARGIN(); }

constexpr const char* longText = "Do you really want to leave the chat? Its messages are lost.";

// Offers the same two actions whatever the row's data is, so that a swipe has something to uncover
// even on plain text rows.
class SwipedText : public ListPayCurrency {
public:
    std::vector<ContextAction> getContextActions(const Object&) const override
    {
        return {{HitZoneType::MODERATOR, Lang::textModerator, AppTheme::GREEN_MEDIUM, IconId::ModeratorIcon},
            {HitZoneType::BAN, Lang::textBan, AppTheme::RED_MEDIUM, IconId::KickIcon}};
    }
};

// The board gets the view to show and, by keep(), the list object behind it, since most callers
// drop the returned pointer at once. The size is set before setData(), so the rows are made for
// the final width. ListType can be a subclass of List with the same constructor, as swipes() does
// with ExpandedList.
template <class ListType = List>
std::shared_ptr<ListType> addList(
    GalleryBoard& board, const List::Rows& rows, RendererClass renderer, double fingersHigh)
{
    const auto list = make<ListType>("gallery");
    list->setMask();
    list->setBackground(true);
    list->setWidthAndHeight(column(board), fingers(fingersHigh));
    list->setContextAvaliable(true);
    board.add(list->view(), list->width(), list->height());
    board.keep(list);
    list->setData(rows, renderer);
    list->activate();
    return list;
}

// Draws a row that already exists once more in its pressed state, without any pointer event. The
// row must be a valid index into the list's data, as the result of getItemByNum() is used
// unchecked.
void hold(const List& list, int row) { list.getItemByNum(row)->draw(list.width(), true); }

List::Rows countries()
{
    List::Rows rows;
    QString initial;
    for (const auto& country : CountriesData::COUNTRIES()) {
        // A heading is added whenever the first letter differs from that of the country before, so
        // Albania, Algeria, Bahrain give A, Albania, Algeria, B, Bahrain. This gives one heading
        // per letter only as long as the table is sorted by title.
        if (country->title.left(1) != initial) {
            initial = country->title.left(1);
            rows.push_back(make<SectionTitle>(initial));
        }
        rows.push_back(country);
    }
    return rows;
}

void menus(GalleryBoard& board)
{
    board.row("Menu: plain, pressed, out of use, a link, without a text; with icons");
    for (const RendererClass renderer : {rendererOf<ListLink>, rendererOf<ListLinkWithIcon>}) {
        const List::Rows rows {make<LinkRow>(say("Copy"), 0, IconId::EditIcon),
            make<LinkRow>(say("Copy"), 1, IconId::EditIcon), make<LinkRow>(say(longText), 2, IconId::GalleryIcon, true),
            make<LinkRow>("<u>" + say(longText) + "</u>", 3, IconId::EditIcon), make<LinkRow>("", 4)};
        // Row 1 has the same text and icon as row 0, so the pressed look stands right below the
        // plain one.
        hold(*addList(board, rows, renderer, 5), 1);
    }
    board.row("Choices: a text and a record, one of several");
    addList(board, {make<TextValue>("EUR"), make<Entry>(say(longText), "")}, rendererOf<ListPayCurrency>, 2);
    const auto chosen = make<SelectorItemData>(say(longText), QJsonValue());
    chosen->selected = true;
    addList(board, {make<SelectorItemData>("Rude <b>words</b>", QJsonValue()), chosen}, rendererOf<ListSimpleText>, 2);
}

void countriesAndPhones(GalleryBoard& board)
{
    board.row("Countries, for a choice and with their codes");
    addList(board, countries(), rendererOf<ListDropdown>, 1.5)->scrollToItem("name", "Bosnia and Herzegovina");
    addList(board, countries(), rendererOf<ListCountry>, 4);
    board.row("Phone book, and found: \"79\"");
    const auto person = [](const QString& name, const char* phone) {
        return make<PhonebookUserVO>(QJsonObject {{"name", name}, {"phone", phone}});
    };
    const auto anna = person(say("Anna"), "41790000001");
    // The search result wraps the same person as the first row, whose number 41790000001 contains
    // the "79" searched for.
    addList(board, {anna, person(say(longText), "41790000002"), make<ContactSearchVO>("79", anna)},
        rendererOf<ListPhonebook>, 3);
}

// Over so many fingers, after the way that still counts as a tap.
void drag(const List& list, QPointF from, QPointF way, bool letGo)
{
    Stage& stage = *Stage::current();
    const QPointF start = list.view()->toStage(from);
    const double finger = Config::FINGER_SIZE();
    // The way is given in fingers, and this is one finger's length in its direction: for (-2.5, 0)
    // the length is 2.5 and the slack is one finger to the left, so the pointer ends 3.5 fingers
    // from its start. A way of zero length would divide by zero.
    const QPointF slack = way * (finger / std::hypot(way.x(), way.y()));
    stage.press(start);
    stage.move(start + slack);
    stage.move(start + slack + way * finger);
    if (letGo)
        stage.release(stage.pointer());
}

void swipes(GalleryBoard& board)
{
    board.row("Swiped: on the way, open");
    // Twenty pointers to one and the same value, which is enough as the rows differ only in their
    // place.
    const List::Rows rows(20, make<TextValue>(say(longText)));
    const double middle = Config::FINGER_SIZE() / 2.0;
    const QPointF start(column(board) - middle, middle);
    const auto open = addList(board, rows, rendererOf<SwipedText>, 2);
    const auto half = addList(board, rows, rendererOf<SwipedText>, 2);
    board.row("Pulled up at its end, the list awaits the next page");
    const auto paging = addList<ExpandedList>(board, rows, rendererOf<ListPayCurrency>, 3);
    paging->totalPages = 2;
    paging->scrollBottom();
    drag(*open, start, {-2.5, 0}, true);
    drag(*paging, start, {0, -1}, true);
    // Has to be the last drag, because the pointer is left pressed to hold the list half open, and
    // another press would start from that state.
    drag(*half, start, {-1.2, 0}, false);
}

void texts(GalleryBoard& board)
{
    board.row("In two sizes");
    const int width = column(board);
    for (const QString& text : {QString("No smiles at all, but <b>signs</b> & more."), QString("Hello 😀!"),
             QString("Several lines of text 😍 with smiles 🎉🎉🎉 between the words, and one at the end ❤️\nand "
                     "☕ "
                     "below"),
             QString("Привет 👋, как дела? 😎"), QString("שלום 😀 עולם")}) {
        for (const double size : {0.24, 0.4}) {
            const auto view = make<MegaText>();
            view->setText({.width = width, .text = text, .color = AppTheme::GREY_DARK, .size = fingers(size)});
            // Rendered before it goes to the board, as add() is told only the width here.
            view->render();
            board.add(view, width);
        }
    }
}

const GalleryPage listsPage {"lists", &menus};
const GalleryPage countriesPage {"countries", &countriesAndPhones};
const GalleryPage swipesPage {"swipes", &swipes};
const GalleryPage textsPage {"texts", &texts};
}
