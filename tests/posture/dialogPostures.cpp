/*
 * Opens alerts, pickers, popups and the text editor, one to a row, for PostureTest to look at. A
 * row calls DialogManager itself or goes through dialog(), which pairs a screen with a maker of
 * its data. The makers supply sample links, currencies, a member or a ban. They run when the
 * posture opens, not when the table is built, so texts and users are looked up late and each
 * opening through dialog() gets fresh data.
 */
#include "Posture.h"

#include "data/LinkRow.h"
#include "data/UserPopupData.h"
#include "data/Value.h"
#include "gui/list/renderers/ListLink.h"
#include "gui/list/renderers/ListLinkWithIcon.h"
#include "gui/list/renderers/ListPayCurrency.h"
#include "langs/Lang.h"
#include "screens/base/FullscreenTextEditor.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "sys/payments/vo/PayRecord.h"
#include "sys/softKeyboard/Keyboard.h"
#include "sys/usersManager/UsersManager.h"
#include "type/Screens.h"

namespace {
using Open = std::function<void(Phone&)>;

// The row longAlert expects a complaint with the words "The bank keeps", so the beginning can't
// change without that row.
const QString longText
    = QStringLiteral("The bank keeps what is said and written here for as long as the law asks for it.\n").repeated(20);

void ask(const QStringList& buttons, const QString& text = Lang::areYouSureQuitApplication)
{
    // No buttons at all is a case of its own, which the row alert tries with an empty list.
    DialogManager::alert({.title = Lang::textWarning, .text = text, .buttons = buttons});
}

Open dialog(const ScreenClass& screen, std::function<std::shared_ptr<ScreenData>()> data)
{
    // The screen is kept by reference and has to outlive the table. The maker is copied, and
    // called anew for each opening.
    return [&screen, data](Phone&) { DialogManager::showDialog(screen, data()); };
}

std::shared_ptr<ScreenData> titled(const QString& title, const QString& button)
{
    const auto data = make<DialogData>();
    data->title = title;
    data->buttons = {button};
    return data;
}

// It opens with the dialog, and ends when the phone is turned.
Open withoutKeypad(void (*show)())
{
    // Without the rest, the keypad might not be open yet when it is closed, and would come up
    // afterwards. show is a plain function pointer, so a lambda given here can't capture anything.
    return [show](Phone& phone) {
        show();
        phone.rest();
        Keyboard::close();
    };
}

// --- Choices ---

std::shared_ptr<ScreenData> menu(RendererClass renderer, int count)
{
    std::vector<std::shared_ptr<LinkRow>> rows;
    // Odd rows copy, even ones choose from the gallery: a count of 3 gives gallery, copy, gallery,
    // with the values 0, 1 and 2.
    for (int i = 0; i < count; ++i)
        rows.push_back(make<LinkRow>(i % 2 ? Lang::textCopy : Lang::selectFromGallery, i, IconId::GalleryIcon));
    return pickerData<LinkRow>({.title = Lang::selectImage, .rows = rows, .renderer = renderer});
}

std::shared_ptr<ScreenData> currencies(RendererClass renderer)
{
    // The pay dialog and the drop-down list share these eleven codes. The drop-down list names no
    // renderer, and the null pointer goes on into the picker data as it is.
    std::vector<std::shared_ptr<TextValue>> rows;
    for (const char* code : {"EUR", "CHF", "USD", "GBP", "JPY", "PLN", "SEK", "NOK", "CZK", "HUF", "DKK"})
        rows.push_back(make<TextValue>(code));
    return pickerData<TextValue>({.title = Lang::selectCurrency, .rows = rows, .renderer = renderer});
}

// --- Members of a channel ---

Open member(const ScreenClass& popup)
{
    return dialog(popup, [] {
        const auto data = make<UserPopupData>();
        // Looked up when the popup opens. The table itself is built before main() runs, too early
        // to ask for users.
        data->data = UsersManager::getFullUserData("u2001");
        data->resultData = make<UserBanData>();
        return data;
    });
}

std::shared_ptr<ScreenData> ban()
{
    const auto what = make<UserBanData>();
    what->uid = "u2001";
    what->moderator = "u2003";
    what->reason = "Advertising";
    // In seconds: the ban lasts one day, from 1'700'000'000 to 1'700'086'400. Both times are
    // fixed, so they don't depend on the day of the test.
    what->banCreatedTime = 1'700'000'000;
    what->banEndTime = what->banCreatedTime + 86400;
    const auto data = make<RecordDialogData>();
    data->record = what;
    return data;
}

// Stays as long as the process.
void compose(Phone&)
{
    // Made at the first call, not with the table. A second call gets the same editor and sets its
    // text again.
    static const auto editor = make<FullscreenTextEditor>();
    editor->editText("Dear Ann", nullptr);
}

// The pairs after an opener are complaints to be expected: a part of the message, and the reason
// why it may pass. WalkTest looks for that part anywhere in the complaint, so a short one also
// lets others through. Its ROW is compared with the name in front.
const Posture rows[] = {
    {"alert", [](Phone&) { ask({}); }},
    {"question",
        [](Phone&) {
            ask({Lang::textQuit, Lang::textCancel});
        }},
    {"threeButtons",
        [](Phone&) {
            ask({Lang::textQuit, Lang::textCopy, Lang::textCancel});
        }},
    {"longAlert",
        [](Phone&) {
            ask({Lang::textOk, Lang::textCancel}, longText);
        },
        {{"The bank keeps", "it is drawn in pieces"}}},
    {"textOnly", [](Phone&) { DialogManager::alertText({.title = Lang::textWarning, .text = longText}); }},
    {"infoDialog", [](Phone&) { DialogManager::showInfoDialog(nullptr, Lang::textWarning); }},
    {"invited", [](Phone&) { DialogManager::showInvitedNotification("Anna Keller"); }},

    {"menu", dialog(Screens::ScreenLinksDialog, [] { return menu(rendererOf<ListLinkWithIcon>, 2); })},
    {"longMenu", dialog(Screens::ScreenLinksDialog, [] { return menu(rendererOf<ListLink>, 12); })},
    {"selectItem", [](Phone&) { DialogManager::showSelectItemDialog(menu(rendererOf<ListLink>, 3)); }},
    {"selectOfMany", [](Phone&) { DialogManager::showSelectItemDialog(menu(rendererOf<ListLink>, 12)); }},
    {"currencies", dialog(Screens::ScreenPayDialog, [] { return currencies(rendererOf<ListPayCurrency>); })},
    {"dropDown", dialog(Screens::DialogDropDown, [] { return currencies(nullptr); })},
    {"countries", dialog(Screens::ScreenCountryPicker, [] { return make<CountryPickerData>(); })},
    {"phones", dialog(Screens::ScreenPhonePicker, [] { return make<PhonePickerData>(); })},

    {"addInvoice", [](Phone&) { DialogManager::showAddInvoice(nullptr); }},
    {"addPuzzle", [](Phone&) { DialogManager::showAddPuzzle(nullptr); }},
    {"chatByPhone", [](Phone&) { DialogManager::showPhone(nullptr); }},
    {"pin", [](Phone&) { DialogManager::showPin(nullptr); }},
    {"userName", dialog(Screens::EditUserNameDialog, [] { return titled(Lang::enterName, Lang::confirm); })},
    {"email", dialog(Screens::SendEmailDialog, [] { return titled(Lang::instructionsToEmail, Lang::textSend); })},
    {"payPassword", [](Phone&) { DialogManager::showPayPass(nullptr); }},
    {"payPasswordByFinger", [](Phone&) { DialogManager::showPayPassTouchID(nullptr); }},
    {"newPayPassword", [](Phone&) { DialogManager::showChangePayPass(nullptr); }},
    {"useFinger", [](Phone&) { DialogManager::showUseTouchID(nullptr); }},
    {"securityCode", [](Phone&) { DialogManager::showSecureCode(nullptr, true); }},
    {"verifyCard", withoutKeypad([] {
         DialogManager::showVerify(nullptr, make<PayRecord>(QJsonObject {{"ccy", "EUR"}}));
     })},
    {"activateCard", withoutKeypad([] { DialogManager::showActivateCard(nullptr, nullptr, "4000 **** **** 1234"); })},
    {"cameraQuality", [](Phone&) { DialogManager::showVideoSettings(); }},
    {"composer", &compose,
        {{"is written over", "the screen below shows through, but dark"}, {"lies half under", "so does its button"}}},

    {"banOfMember", dialog(Screens::BanInfoPopup, &ban)},
    {"banMember", member(Screens::BanUserPopup)},
    {"unbanMember", member(Screens::UnbanUserPopup)},
    {"kickMember", member(Screens::KickUserPopup)},
    {"setModerator", member(Screens::SetModeratorUserPopup)},
    {"removeModerator", member(Screens::RemoveModeratorUserPopup)},
};
}

// gtest accepts only letters, digits and underscores in the names from nameOf(), and none twice
// within this group.
INSTANTIATE_TEST_SUITE_P(dialog, PostureTest, PostureTest::all(rows), &PostureTest::nameOf);
