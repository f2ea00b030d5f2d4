#include "DialogTest.h"

#include "Config.h"
#include "data/CountriesData.h"
#include "data/LinkRow.h"
#include "data/Value.h"
#include "gui/list/renderers/ListDropdown.h"
#include "gui/list/renderers/ListLink.h"
#include "gui/list/renderers/ListPayCurrency.h"
#include "sys/dialogManager/PickerData.h"
#include "type/Screens.h"

class PickersTest : public DialogTest {
protected:
    void openLinks()
    {
        DialogManager::showDialog(Screens::ScreenLinksDialog,
            pickerData<LinkRow>({
                .title = "Menu",
                .rows = {make<LinkRow>("Copy", 3), make<LinkRow>("Delete", 5)},
                .renderer = rendererOf<ListLink>,
                .callback = [this](const std::shared_ptr<LinkRow>& row) { answers += row->id; },
            }));
        wait();
    }
    void openPay()
    {
        DialogManager::showDialog(Screens::ScreenPayDialog,
            pickerData<TextValue>({
                .title = "Select currency",
                .rows = {make<TextValue>("EUR"), make<TextValue>("CHF")},
                .renderer = rendererOf<ListPayCurrency>,
                .callback = [this](const std::shared_ptr<TextValue>& row) { texts += row ? row->text : "none"; },
            }));
        wait();
    }
    void openSelect()
    {
        DialogManager::showSelectItemDialog(pickerData<LinkRow>({
            .title = "Type",
            .rows = {make<LinkRow>("Paid", 7), make<LinkRow>("Free", 8)},
            .renderer = rendererOf<ListLink>,
            .onIndex = [this](int index) { answers += index; },
        }));
        wait();
    }
    void openCountries()
    {
        const auto data = make<CountryPickerData>();
        data->onCountrySelected = [this](const std::shared_ptr<Country>& country) { texts += country->phoneCode; };
        DialogManager::showDialog(Screens::ScreenCountryPicker, data);
        wait();
    }
    QList<int> answers {};
    QStringList texts {};
};

TEST_F(PickersTest, reportTheRowOrTheirClosingAndNothingOnTheBackKey)
{
    openLinks();
    tap("Delete");
    wait();
    openLinks();
    tapClose();
    openLinks();
    back();
    EXPECT_EQ(answers, (QList<int> {5, -1}));

    openPay();
    tap("CHF");
    wait();
    openPay();
    tapClose();
    openPay();
    back();
    EXPECT_EQ(texts, (QStringList {"CHF", "none"}));
    EXPECT_FALSE(DialogManager::hasOpenedDialog);
}

TEST_F(PickersTest, theSelectItemPopupGivesAnIndexAndLeavesTheScreenBelow)
{
    openSelect();
    tap("Free");
    wait();
    openSelect();
    tapClose();
    EXPECT_EQ(answers, (QList<int> {1, -1}));
    openSelect();
    back();
    wait();
    EXPECT_FALSE(sees("Free"));
    EXPECT_EQ(mainScreen(), "AuthScreen");
    EXPECT_EQ(answers.size(), 2);
}

TEST_F(PickersTest, aHeadingIsNoChoice)
{
    openCountries();
    const QPointF first = centre("Afghanistan");
    tap(first.x(), first.y() - Config::FINGER_SIZE_DOT_75());
    wait();
    EXPECT_TRUE(sees("SELECT COUNTRY"));
    tap("Albania");
    wait();
    EXPECT_EQ(texts, QStringList {"355"});
    EXPECT_FALSE(sees("SELECT COUNTRY"));
}

TEST_F(PickersTest, theSearchMovesToTheFirstCountryThatBeginsSo)
{
    openCountries();
    tap("Search country...");
    type("ge");
    EXPECT_TRUE(sees("Georgia"));
    EXPECT_FALSE(sees("Gabon"));
    type("zz");
    EXPECT_TRUE(sees("Georgia"));
    back();

    for (const auto& country : CountriesData::COUNTRIES())
        if (country->title == "Switzerland")
            CountriesData::setCurrentCountry(country);
    back();
    openCountries();
    EXPECT_TRUE(sees("Switzerland"));
}

TEST_F(PickersTest, aDropDownHasOneLook)
{
    DialogManager::showDialog(Screens::DialogDropDown,
        pickerData<TextValue>({
            .title = "Source",
            .rows = {make<TextValue>("Salary"), make<TextValue>("Savings")},
            .callback = [this](const std::shared_ptr<TextValue>& row) { texts += row->text; },
        }));
    wait();
    tap("Savings");
    wait();
    EXPECT_EQ(texts, QStringList {"Savings"});
    EXPECT_FALSE(sees("Salary"));
}
