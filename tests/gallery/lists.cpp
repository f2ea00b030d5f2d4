#include "Config.h"
#include "Gallery.h"
#include "data/CountriesData.h"
#include "data/LinkRow.h"
#include "data/SectionTitle.h"
#include "data/SelectorItemData.h"
#include "data/Value.h"
#include "gui/list/ExpandedList.h"
#include "gui/list/renderers/ListCountry.h"
#include "gui/list/renderers/ListLinkWithIcon.h"
#include "gui/list/renderers/ListPayCurrency.h"
#include "gui/list/renderers/ListSimpleText.h"
#include "gui/megaText/MegaText.h"
#include "type/HitZoneType.h"

namespace {
int fingers(double count) { return int(count * Config::FINGER_SIZE()); }

class SwipedText : public ListPayCurrency {
public:
    std::vector<ContextAction> getContextActions(const Object&) const override
    {
        return {{HitZoneType::KICK, "Kick", AppTheme::GREY_MEDIUM, IconId::DeleteIcon},
            {HitZoneType::BAN, "Ban for ever", AppTheme::RED_MEDIUM, IconId::KickIcon}};
    }
};

template <class ListType = List>
std::shared_ptr<ListType> addList(GalleryBoard& board, const char* name, int width, int height)
{
    const auto list = make<ListType>(name);
    list->setMask();
    list->setBackground(true);
    list->setWidthAndHeight(width, height);
    list->setContextAvaliable(true);
    board.add(list->view(), width, height);
    board.keep(list);
    list->activate();
    return list;
}

List::Rows countries()
{
    List::Rows rows;
    QString initial;
    for (const auto& country : CountriesData::COUNTRIES()) {
        if (country->title.left(1) != initial) {
            initial = country->title.left(1);
            rows.push_back(make<SectionTitle>(initial));
        }
        rows.push_back(country);
    }
    return rows;
}

void fillLists(GalleryBoard& board)
{
    const int width = board.viewWidth() - 2 * Config::MARGIN();
    board.row("Countries");
    addList(board, "Countries", width, fingers(3.2))->setData(countries(), rendererOf<ListCountry>);

    board.row("Menu; rows to swipe; choices");
    const List::Rows menu {make<LinkRow>("Copy the <b>text</b>", 0, IconId::EditIcon),
        make<LinkRow>("Paste from the clipboard", 1, IconId::GalleryIcon, true), make<LinkRow>("", 2)};
    addList(board, "Menu", width, fingers(3))->setData(menu, rendererOf<ListLinkWithIcon>);

    List::Rows swiped;
    for (int i = 1; i <= 40; ++i)
        swiped.push_back(make<TextValue>(QString("Row %1 with a text too long for one line of a phone").arg(i)));
    addList(board, "Swiped", width, fingers(3.5))->setData(swiped, rendererOf<SwipedText>);

    const auto chosen = make<SelectorItemData>("Spam", QJsonValue());
    chosen->selected = true;
    const List::Rows reasons {make<SelectorItemData>("Rude <b>words</b>", QJsonValue()), chosen};
    addList(board, "Reasons", width, fingers(2))->setData(reasons, rendererOf<ListSimpleText>);
}

void fillTexts(GalleryBoard& board)
{
    const int width = board.viewWidth() - 2 * Config::MARGIN();
    for (const QString& text : {QString("No smiles at all, but <b>signs</b> & more."), QString("Hello 😀!"),
             QString("Several lines of text 😍 with smiles 🎉🎉🎉 between the words, and one at the end ❤️\nand ☕ "
                     "below"),
             QString("Привет 👋, как дела? 😎"), QString("שלום 😀 עולם")}) {
        for (const double size : {0.24, 0.4}) {
            const auto view = make<MegaText>();
            view->setText({.width = width, .text = text, .color = AppTheme::GREY_DARK, .size = fingers(size)});
            view->render();
            board.add(view, width);
        }
    }
}

const GalleryPage lists {"lists", &fillLists};
const GalleryPage texts {"texts", &fillTexts};
}
