/*
 * Fills the text rows of menus, choices, countries and phone entries. Each fill looks at the type
 * of the item's data, picks the words and hands them to TextRow's helpers, which place them in the
 * row. Where the data may be a bare text or a record, textOrField settles which one supplies the
 * words. Several rows add a field first and move it afterwards, because its measured size decides
 * where it or its neighbour goes.
 */
#include "data/Country.h"
#include "data/LinkRow.h"
#include "data/SectionTitle.h"
#include "data/SelectorItemData.h"
#include "data/Value.h"
#include "gui/list/ListItem.h"
#include "gui/list/RecordFields.h"
#include "gui/list/renderers/ListCountry.h"
#include "gui/list/renderers/ListDropdown.h"
#include "gui/list/renderers/ListLinkWithIcon.h"
#include "gui/list/renderers/ListPayCurrency.h"
#include "gui/list/renderers/ListPhonebook.h"
#include "gui/list/renderers/ListSimpleText.h"
#include "vo/users/ContactSearchVO.h"

namespace {
QString textOrField(const ListItem& item, const QString& field)
{
    const QString text = TextValue::of(item.data());
    // Only a null text falls back to the record's field; an empty one that is not null counts as
    // an answer and is kept. Without data the null text itself is returned.
    return text.isNull() && item.data() ? recordField(*item.data(), field) : text;
}
}

// --- Menus ---

TextRow::Label ListLink::labelOf(const ListItem& item) const
{
    Label label {.text = textOrField(item, "fullLink"), .isHtml = true};
    if (const auto link = item.dataAs<LinkRow>()) {
        // A link without words still shows something: its id.
        if (label.text.isEmpty())
            label.text = QString::number(link->id);
        if (link->disabled)
            label.colour = AppTheme::GREY_MEDIUM;
    }
    return label;
}

void ListLink::fill(const ListItem& item) { addText(labelOf(item)); }

void ListLinkWithIcon::fill(const ListItem& item)
{
    Label label = labelOf(item);
    const auto link = item.dataAs<LinkRow>();
    if (link && link->icon != IconId::None) {
        // What is white for the buttons of a swiped row would not show here.
        const bool isWhite = iconColour(link->icon) == int(AppTheme::WHITE);
        addIcon(
            link->icon, label.x, Config::fingers(0.4), isWhite ? std::optional(AppTheme::GREY_MEDIUM) : std::nullopt);
        // Moves the text past the icon. A link without an icon keeps the default margin, so its
        // words start where the icon would.
        label.x += Config::fingers(0.4) + Config::DOUBLE_MARGIN();
    }
    addText(label);
}

// --- Choices ---

QString ListPayCurrency::textOf(const ListItem& item) const { return textOrField(item, "label"); }

QString ListDropdown::textOf(const ListItem& item) const { return textOrField(item, "name"); }

void ListSimpleText::fill(const ListItem& item)
{
    const auto choice = item.dataAs<SelectorItemData>();
    if (!choice)
        return;
    // The list has margins already: all of the row is for the words.
    const int tick = Config::fingers(0.3);
    if (choice->selected)
        addIcon(IconId::acceptButtonIcon, width() - tick, tick, AppTheme::RED_MEDIUM);
    // The tick's width stays free even when nothing is ticked, so choosing an item does not change
    // where its text is cut.
    addText({.text = choice->label,
        .x = 2,
        .right = double(Config::MARGIN() + tick),
        .size = 0.28 * Config::FINGER_SIZE()});
}

// --- Countries and phones ---

int ListCountry::getHeight(ListItem& item, int)
{
    return item.dataAs<SectionTitle>() ? Config::fingers(0.5) : Config::FINGER_SIZE();
}

void ListCountry::fill(const ListItem& item)
{
    if (const auto section = item.dataAs<SectionTitle>()) {
        addText({.text = section->title, .size = smallSize(), .colour = AppTheme::GREY_MEDIUM});
        return;
    }
    const auto country = item.dataAs<Country>();
    if (!country)
        return;
    // Added at the left first, only to learn its width, and then moved to the right end.
    const auto code = addText({.text = "+" + country->phoneCode, .colour = AppTheme::GREY_MEDIUM});
    const double codeWidth = code->textWidth();
    code->setX(width() - Config::DOUBLE_MARGIN() - codeWidth - 2);
    // With a double margin of 10 and a code 40 wide, the code's field starts 52 pixels from the
    // row's end and the title's field ends 62 from it, which leaves 10 between them.
    addText({.text = country->title, .right = codeWidth + 2.0 * Config::DOUBLE_MARGIN()});
}

void ListPhonebook::fill(const ListItem& item)
{
    const auto hit = item.dataAs<ContactSearchVO>();
    // The item holds either a search hit that wraps an entry or the entry itself; only a hit
    // carries words to mark.
    const auto entry = hit ? hit->entry() : item.dataAs<UserView>();
    if (!entry)
        return;
    const QString phone = entry->userVO() ? entry->userVO()->phone() : QString();
    const auto name = addText({.text = entry->name()});
    const auto number = addText({.text = "+" + phone, .size = smallSize(), .colour = AppTheme::GREY_MEDIUM});
    stack(*name, *number);
    if (!hit)
        return;
    mark(*name, hit->searchText);
    // The search runs over the shown text, plus sign included, so the marked range fits what the
    // field displays.
    mark(*number, hit->searchText);
}
