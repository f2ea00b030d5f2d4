/*
 * Opens dialogs and pickers on the board, with made-up texts and rows, to show them at chosen
 * heights. A page's function builds the data object first, then passes it to open() with the
 * screen's type and a height in fingers. Several dialogs appear more than once, with short and
 * long content or with different heights, so that the layouts can be compared. Nothing here reads
 * an answer back from a dialog.
 */
#include "Config.h"
#include "Gallery.h"
#include "data/LinkRow.h"
#include "data/SectionTitle.h"
#include "data/Value.h"
#include "gui/list/renderers/ListDropdown.h"
#include "gui/list/renderers/ListLink.h"
#include "gui/list/renderers/ListLinkWithIcon.h"
#include "gui/list/renderers/ListPayCurrency.h"
#include "gui/progress/UserWritingAnimation.h"
#include "langs/Lang.h"
#include "openScreen.h"
#include "screens/dialogs/DialogDropDown.h"
#include "screens/dialogs/InfoDialog.h"
#include "screens/dialogs/ScreenAlertDialog.h"
#include "screens/dialogs/ScreenAlertTextDialog.h"
#include "screens/dialogs/ScreenChangePayPassDialog.h"
#include "screens/dialogs/ScreenCountryPicker.h"
#include "screens/dialogs/ScreenCreateChatByPhoneDialog.h"
#include "screens/dialogs/ScreenLinksDialog.h"
#include "screens/dialogs/ScreenPayDialog.h"
#include "screens/dialogs/ScreenPayPassDialog.h"
#include "screens/dialogs/ScreenPhonePicker.h"
#include "screens/dialogs/loader/DotLoader.h"
#include "screens/dialogs/loader/DotPicker.h"
#include "screens/dialogs/newDialogs/ScreenSelectItemPopup.h"
#include "screens/dialogs/questions/ScreenAlertQuestionActionsDialog.h"
#include "screens/dialogs/questions/ScreenLanguagesPopup.h"
#include "sys/dialogManager/PickerData.h"

namespace {
// --- Alerts ---

void alert(GalleryBoard& board, int height, const QString& title, const QString& text, const QStringList& buttons,
    bool showFullTitle = false)
{
    // Made anew for each alert, so no two dialogs share their data.
    const auto data = make<DialogData>();
    data->title = title;
    data->text = text;
    data->buttons = buttons;
    data->showFullTitle = showFullTitle;
    open<ScreenAlertDialog>(board, data, height);
}

void alerts(GalleryBoard& board)
{
    const QString question = say("Do you really want to leave the chat? Its messages are lost.");
    // The three alerts grow from a bare question to a long title with three buttons, and the
    // height grows with them from 3.2 to 7.5 fingers.
    alert(board, Config::fingers(3.2), {}, question, {});
    alert(board, Config::fingers(3.8), say("Warning"), question, {say("Leave"), say("Cancel")});
    alert(board, Config::fingers(7.5), say("Settings of the channel and its members"), question,
        {say("Delete it for everybody"), say("Only for me"), say("Cancel")});
}

void alertsWithLinks(GalleryBoard& board)
{
    // The same question as in alerts(), shown by another dialog with two buttons.
    const auto answer = make<DialogData>();
    answer->title = say("Warning");
    answer->text = say("Do you really want to leave the chat? Its messages are lost.");
    answer->buttons = QStringList {say("Agree"), say("Cancel")};
    open<ScreenAlertQuestionActionsDialog>(board, answer, Config::fingers(6));
}

void languages(GalleryBoard& board)
{
    const auto popup = make<DialogData>();
    popup->title = Lang::addLanguages;
    open<ScreenLanguagesPopup>(board, popup, Config::fingers(6));
}

void longAlerts(GalleryBoard& board)
{
    // Twenty copies of the sentence, each ending its line, make at least twenty lines for a dialog
    // six fingers high.
    QString terms;
    for (int i = 0; i < 20; ++i)
        terms += say("The bank keeps what is said and written here for as long as the law asks for it.") + "\n";
    alert(board, Config::fingers(6), say("Settings of the channel and its members"), terms,
        {say("Agree"), say("Cancel")}, true);
    // Gets data with nothing filled in, and a height of just one finger.
    open<ScreenAlertTextDialog>(board, make<DialogData>(), Config::fingers(1));
    const auto choice = make<InfoDialogData>();
    choice->title = say("Where to?");
    open<InfoDialog>(board, choice, Config::fingers(5));
}

// --- Pickers ---

using Rows = std::vector<std::shared_ptr<Object>>;

void menus(GalleryBoard& board)
{
    // The second argument numbers the rows from 0, and the last row alone passes true as well. The
    // three menus below get copies of the list but share these row objects.
    const Rows links {make<LinkRow>(say("Copy"), 0, IconId::GalleryIcon),
        make<LinkRow>(say("Delete it for everybody"), 1, IconId::PhotoShotIcon),
        make<LinkRow>(say("Only for me"), 2, IconId::LockIcon, true)};
    open<ScreenLinksDialog>(board,
        pickerData<Object>({.title = say("Message"), .rows = links, .renderer = rendererOf<ListLink>}),
        Config::fingers(4));
    // The same rows as above with a longer title and another renderer, which makes the two
    // renderers easy to compare.
    open<ScreenLinksDialog>(board,
        pickerData<Object>({.title = say("Settings of the channel and its members"),
            .rows = links,
            .renderer = rendererOf<ListLinkWithIcon>}),
        Config::fingers(4));
    // Back to the first renderer, this time inside a different popup.
    open<ScreenSelectItemPopup>(board,
        pickerData<Object>(
            {.title = say("Settings of the channel and its members"), .rows = links, .renderer = rendererOf<ListLink>}),
        Config::fingers(4));
}

void pickers(GalleryBoard& board)
{
    Rows currencies;
    for (const char* code : {"EUR", "CHF", "USD", "GBP", "JPY", "PLN"})
        currencies.push_back(make<TextValue>(code));
    // Returns the first count currencies as a new list: 2 gives EUR and CHF. The count must not
    // exceed the six there are, or the range would run past the end.
    const auto some = [&](std::size_t count) { return Rows(currencies.begin(), currencies.begin() + int(count)); };
    // Two rows here and six in the next dialog, both at 3.2 fingers, so the difference lies in the
    // content and not in the height.
    open<ScreenPayDialog>(board,
        pickerData<Object>({.title = say("Currency"), .rows = some(2), .renderer = rendererOf<ListPayCurrency>}),
        Config::fingers(3.2));
    open<ScreenPayDialog>(board,
        pickerData<Object>({.title = say("Settings of the channel and its members"),
            .rows = currencies,
            .renderer = rendererOf<ListPayCurrency>}),
        Config::fingers(3.2));
    // Names no renderer, unlike the two above, so the picker data keeps its default one.
    open<DialogDropDown>(
        board, pickerData<Object>({.title = say("Currency"), .rows = currencies}), Config::fingers(3.2));
}

void searches(GalleryBoard& board)
{
    open<ScreenCountryPicker>(board, make<CountryPickerData>(), Config::fingers(5));
    open<ScreenPhonePicker>(board, make<PhonePickerData>(), Config::fingers(3.5));
    board.row("Dots: pages, waiting, writing");
    // The index is set before the dots are placed on the board.
    const auto pages = make<DotPicker>(5);
    pages->setPosByIndex(2);
    board.add(pages);
    // Left without startAnim(), to compare with the loader at the end of the row.
    board.add(make<DotLoader>());
    const int side = Config::fingers(0.7);
    // The size is named because the board would otherwise measure the widget itself, which may not
    // have drawn yet.
    board.add(make<UserWritingAnimation>(side), side, side);
    const auto loader = make<DotLoader>();
    // This second loader differs from the one above in that it is started.
    loader->startAnim();
    board.add(loader);
}

// --- Payment passwords ---

void passwords(GalleryBoard& board)
{
    // The title, text and button come from the app's own texts and do not go through say().
    const auto data = make<DialogData>();
    data->title = Lang::paymentsPassword;
    data->text = Lang::pleaseEnterPassword;
    data->buttons = {Lang::textOk};
    open<ScreenPayPassDialog>(board, data, Config::fingers(7));
}

void phones(GalleryBoard& board)
{
    // The same dialog twice, the second time with half the height, to show how it copes with less
    // room.
    for (const double fingers : {6.0, 3.0})
        open<ScreenCreateChatByPhoneDialog>(board, make<DialogData>(), Config::fingers(fingers));
}

void newPasswords(GalleryBoard& board)
{
    open<ScreenChangePayPassDialog>(board, make<DialogData>(), Config::fingers(8));
    // The lower of the two also passes a further size of 3.5 fingers, which the first leaves to
    // its default.
    open<ScreenChangePayPassDialog>(board, make<DialogData>(), Config::fingers(5), Config::fingers(3.5));
}

// Each global registers one page under its name. The page keeps the name as a pointer, so it
// should be a literal or something else that lives as long as the page.
const GalleryPage passwordsPage {"passwords", &passwords};
const GalleryPage newPasswordsPage {"new-passwords", &newPasswords};
const GalleryPage phonesPage {"phones", &phones};
const GalleryPage alertsPage {"alerts", &alerts};
const GalleryPage alertsWithLinksPage {"alerts-with-links", &alertsWithLinks};
const GalleryPage languagesPage {"languages", &languages};
const GalleryPage longAlertsPage {"long-alerts", &longAlerts};
const GalleryPage menusPage {"menus", &menus};
const GalleryPage pickersPage {"pickers", &pickers};
const GalleryPage searchesPage {"searches", &searches};
}
