#include "DialogTest.h"

#include "Config.h"
#include "data/CountriesData.h"
#include "data/LinkRow.h"
#include "data/Value.h"
#include "gui/list/renderers/ListLink.h"
#include "gui/list/renderers/ListPayCurrency.h"
#include "platform/AddressBook.h"
#include "platform/TextField.h"
#include "support/LocalServer.h"
#include "sys/auth/Auth.h"
#include "sys/dialogManager/PickerData.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "type/Screens.h"

#include <QInputMethodEvent>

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
    for (int i = 0; i < 4; ++i)
        pressKey("backspace");
    stage().focus()->compose(QInputMethodEvent("alb", {})); // the keyboard holds the word back
    frames();
    EXPECT_TRUE(sees("Albania"));
    EXPECT_FALSE(sees("Georgia"));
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

TEST_F(PickersTest, aPhoneIsFoundByNameOrNumber)
{
    const LocalServer server;
    AddressBook::provide({.isAllowed = [] { return true; },
        .read =
            [](const Answer<AddressBook::Entries>& answer) {
                answer({{"Zoe", "+41 79 999 99 99"}, {"Anna", "+41 79 000 20 01"}, {"Yuki", "+41 78 000 20 10"}});
            }});
    static bool asked;
    Auth::S_GET_SMS_CODE_RESPOND.add(+[](bool error) { asked = !error; });
    Auth::authorize_requestCode("41791234567");
    ASSERT_TRUE(untilTrue([] { return asked; }));
    Auth::authorize_sendCode("41791234567", LocalServer::code);
    ASSERT_TRUE(untilTrue([] { return PhonebookManager::getMyPhones().size() == 3; }));
    seconds(1);
    const auto data = make<PhonePickerData>();
    data->onPhoneSelected = [this](const QString& phone) { texts += phone; };
    DialogManager::showDialog(Screens::ScreenPhonePicker, data);
    wait();
    tap("Search...");
    type("41790");
    EXPECT_TRUE(sees("Anna"));
    EXPECT_FALSE(sees("Zoe") || sees("Yuki"));
    tap("Anna");
    wait();
    EXPECT_EQ(texts, QStringList {"+41790002001"});
}
