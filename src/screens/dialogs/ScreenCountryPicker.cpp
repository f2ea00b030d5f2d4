/*
 * Lists the countries under letter titles and scrolls to the row that matches the typed text,
 * without filtering the others out. initScreen() fills the list; search() reads the rows back from
 * it, both for typed text and for the current country on activation.
 */
#include "screens/dialogs/ScreenCountryPicker.h"

#include "data/CountriesData.h"
#include "data/SectionTitle.h"
#include "gui/list/List.h"
#include "gui/list/renderers/ListCountry.h"
#include "langs/Lang.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"

namespace {
// All countries, each letter's under its own title.
List::Rows rows()
{
    List::Rows rows;
    QString letter;
    for (const auto& country : CountriesData::COUNTRIES()) {
        const QString first = country->name.left(1).toUpper();
        // A title is made only where the letter changes, so the countries have to come sorted by
        // name: A, B, A would give two titles A.
        if (first != letter)
            rows.push_back(make<SectionTitle>(first));
        letter = first;
        rows.push_back(country);
    }
    return rows;
}

// startsWith() minds the case, and a title is compared in lower case, so "a" matches the title A
// itself.
QString searched(const std::shared_ptr<Object>& row)
{
    if (const auto country = std::dynamic_pointer_cast<Country>(row))
        return country->name;
    return std::dynamic_pointer_cast<SectionTitle>(row)->title.toLower();
}
}

void ScreenCountryPicker::initScreen(const std::shared_ptr<ScreenData>& data)
{
    SearchPickerBase::initScreen(data);
    list->setData(rows(), rendererOf<ListCountry>);
}

void ScreenCountryPicker::activateScreen()
{
    SearchPickerBase::activateScreen();
    // The base class may have left the screen inactive; then nothing is scrolled.
    if (const auto current = CountriesData::getCurrentCountry(); current && _isActivated)
        search(current->name);
}

QString ScreenCountryPicker::title() const { return Lang::selectCountry; }

QString ScreenCountryPicker::searchLabel() const { return Lang::TEXT_SEARCH_COUNTRY; }

void ScreenCountryPicker::search(const QString& text)
{
    const List::Rows& all = list->data();
    const auto found = std::find_if(
        all.begin(), all.end(), [&text](const std::shared_ptr<Object>& row) { return searched(row).startsWith(text); });
    if (found != all.end())
        list->navigateToItem(int(found - all.begin()));
}

void ScreenCountryPicker::onItemTap(const std::shared_ptr<Object>& row)
{
    const auto country = std::dynamic_pointer_cast<Country>(row);
    // A tap on a title ends here, with the dialog still open.
    if (_isDisposed || !country)
        return;
    // The data is read after closeDialog(), so closing has to leave it in place.
    DialogManager::closeDialog();
    if (const auto picker = dataAs<CountryPickerData>())
        picker->onCountrySelected(country);
}
