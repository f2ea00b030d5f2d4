/*
 * Fills four pages with buttons, option rows, settings and closed fields, at rest and in states
 * such as pressed or blinking. Each section has a local helper that builds one widget from a
 * description, sizes it and adds it to the board, and some return the widget so that its state can
 * be changed afterwards. Pressing goes through the stage at a real position, so a widget has to be
 * placed before it is pressed. Long labels are mixed in to show what happens when the text does
 * not fit easily.
 */
#include "Config.h"
#include "Gallery.h"
#include "gui/button/BitmapToggleSwitch.h"
#include "gui/button/DDAccountButton.h"
#include "gui/button/DDButton.h"
#include "gui/button/HidableButton.h"
#include "gui/button/OptionSwitcher.h"
#include "gui/button/RoundedButton.h"
#include "gui/components/PayMessagePreviewBox.h"
#include "gui/components/PersonAvatar.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/SettingsColumn.h"
#include "gui/components/groupList/GroupListComponent.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Stage.h"
#include "sys/assets/makeIcon.h"
#include "sys/theme/AppTheme.h"

namespace {
// Also serves as an id in groupLists(), where it is used untranslated.
constexpr const char* longLabel = "Settings of the channel and its members";

// --- Buttons ---

std::shared_ptr<ImageBitmapData> face(Rgb colour)
{
    // A new bitmap is rendered on each call, 1.4 fingers wide and 0.8 high, with corners of 0.2 of
    // a finger.
    return UI::renderButton({
        .text = say("Button"),
        .width = double(Config::fingers(1.4)),
        .height = double(Config::fingers(0.8)),
        .textColor = AppTheme::WHITE,
        .fillColor = colour,
        .sideColor = AppTheme::GREEN_DARK,
        .borderRadius = 0.2 * Config::FINGER_SIZE(),
    });
}

// The button is measured and placed while at rest. Hiding it or making it blink later does not
// move its neighbours, because the board does not lay out again.
std::shared_ptr<BitmapButton> addButton(GalleryBoard& board)
{
    const auto button = make<BitmapButton>();
    button->setBitmapData(face(AppTheme::GREEN_MEDIUM));
    button->activate();
    board.add(button);
    return button;
}

void bitmapButtons(GalleryBoard& board)
{
    board.row("At rest, grey, blinking, growing in, going away");
    addButton(board);
    addButton(board)->setDesatureted(true);
    addButton(board)->setIsBlinking(true);
    const auto shown = addButton(board);
    // Hidden first, so that show() has something to bring in.
    shown->hide();
    shown->show(2);
    addButton(board)->hide(4);

    board.row("Pressed: as made, standard, without moving, with a picture");
    const auto plain = addButton(board);
    const auto standard = addButton(board);
    standard->setStandartButtonParams();
    const auto tinted = addButton(board);
    tinted->setStandartButtonParams(BitmapButton::Press::Darkens);
    const auto pictured = addButton(board);
    // This replaces the green face that addButton() gave it.
    pictured->setUpState(face(AppTheme::RED_MEDIUM));
    // The presses come after the four buttons are placed and set up, since pressDown() aims at
    // where the widget's middle is on the stage at that moment. Nothing releases them, so they
    // stay down.
    for (const auto& button : {plain, standard, tinted, pictured})
        pressDown(*button);
}

void roundedButtons(GalleryBoard& board)
{
    board.row("Rounded: plain, with an icon, as narrow as allowed, flat, wide and pressed");
    const auto add = [&board](const RoundedLook& one, int minimum = 0, int maximum = 0) {
        const auto button = make<RoundedButton>(one);
        // Limits, then drawing, then adding: the board reads the button's size, which has to be
        // final by then.
        button->setSizeLimits(minimum, maximum);
        button->draw();
        button->activate();
        board.add(button);
        return button;
    };
    const RoundedLook look {
        .label = say("Continue"),
        .topColor = AppTheme::GREEN_MEDIUM,
        .bottomColor = AppTheme::GREEN_DARK,
    };
    add(look);
    // The variants are copies, so look itself stays as it is for the wide buttons at the end.
    RoundedLook withIcon = look;
    withIcon.icon = IconId::IconSend;
    add(withIcon);
    // Equal limits leave no choice of width: the button is 1.5 fingers wide whatever its label
    // needs.
    add(withIcon, Config::fingers(1.5), Config::fingers(1.5));
    // Copied from look and not from withIcon, so the flat one has no icon.
    RoundedLook flat = look;
    flat.shadowHeight = 0;
    add(flat, Config::fingers(2), Config::fingers(3));
    add(look, board.column(), board.column());
    pressDown(*add(look, board.column(), board.column()));
}

void floatingButtons(GalleryBoard& board)
{
    board.row("Floating: parked, peeking out, slid in");
    // State 0 is left parked, 1 wiggles, and 2 goes on past the continue to be tapped.
    for (const int state : {0, 1, 2}) {
        const auto button = make<HidableButton>();
        // board.add() would overwrite the button's own position, so a line as wide as the column
        // is placed instead and the button moves within it. The line's size is named, and being a
        // full column wide it pushes the next one to a new row.
        const auto line = make<Sprite>();
        line->addChild(button);
        board.add(line, board.column(), Config::FINGER_SIZE());
        // Leaves a finger and a margin to the right end of the line: with a column of 300, a
        // finger of 40 and a margin of 10 the position is 250.
        button->setPosition(board.column() - Config::FINGER_SIZE() - Config::MARGIN());
        button->activate();
        if (state == 1)
            button->startWiggle();
        if (state < 2)
            continue;
        // Five pixels in from the right end of the line and half a finger down. It is counted from
        // the line and not from the button, so it does not depend on where the button has moved.
        // The line must already be on the board for the point to be right.
        const QPointF seenPart = line->toStage({board.column() - 5.0, Config::FINGER_SIZE() / 2.0});
        // Press and release at the same point make a tap.
        Stage::current()->press(seenPart);
        Stage::current()->release(seenPart);
    }
}

// --- Rows ---

void switches(GalleryBoard& board)
{
    board.row("Option rows: on, off, both pressed");
    // The look is copied to give it the column's width, so callers leave the width out. The row is
    // returned for its toggler to be pressed later.
    const auto add = [&board](const OptionRow& look) {
        const auto row = make<OptionSwitcher>();
        OptionRow wide = look;
        wide.width = board.column();
        row->create(wide);
        row->activate();
        board.add(row, board.column());
        return row;
    };
    // Called anew for each row that wants an icon, so every such row is handed its own result.
    const auto icon = [] { return makeIcon(IconId::LockIcon, Config::fingers(0.4), Config::fingers(0.4)); };
    add({.icon = icon(), .label = say("Notifications"), .selected = true});
    add({.icon = icon(), .label = say("Notifications")});
    const auto on = add({.label = say("Notifications"), .selected = true});
    const auto off = add({.label = say("Notifications")});
    board.row("With a long label, without one, with the switch beside it, coloured");
    add({.icon = icon(), .label = say(longLabel)});
    // A row with nothing but the defaults of OptionRow, apart from the width that add() sets.
    add({});
    add({.label = Lang::doNotShowAgain, .expand = false});
    add({.label = say(longLabel), .expand = false, .textColor = AppTheme::RED_MEDIUM});
    // The toggler is pressed and not the row, whose middle lies elsewhere.
    pressDown(*on->toggler);
    pressDown(*off->toggler);
}

void groupLists(GalleryBoard& board)
{
    board.row("Group lists, with a title and without");
    const auto row = [](IconId icon, const char* label, const char* type) {
        // The id is the untranslated label, so changeState() below can name the Fingerprint row in
        // any language.
        return make<ItemGroupList>(
            ItemGroupList::Content {.icon = icon, .label = say(label), .id = label, .type = type});
    };
    const auto add = [&board](const QString& header, const GroupListComponent::Rows& rows) {
        const auto list = make<GroupListComponent>();
        list->add(header, rows);
        // The width is set before the board reads the list's height.
        list->setWidthAndHeight(board.column());
        board.add(list);
        return list;
    };
    add(say("SECURITY"),
        {
            row(IconId::LockIcon, "Change the password", ItemGroupList::TYPE_ARRAW),
            row(IconId::None, "Add a card", ItemGroupList::TYPE_PLUS),
            row(IconId::IconPerson, "Fingerprint", ItemGroupList::TYPE_SWITCH),
        })
        ->changeState(ItemGroupList::TYPE_SWITCH, "Fingerprint", true);
    add({},
        {
            row(IconId::LockIcon, longLabel, ItemGroupList::TYPE_ARRAW),
            row(IconId::IconPerson, longLabel, ItemGroupList::TYPE_SWITCH),
            row(IconId::None, "Version", "text"),
        });
}

void settings(GalleryBoard& board)
{
    // The column is filled first, then laid out, which gives the height for the panel. The panel
    // is made exactly that high, so the whole column shows without scrolling. Just the panel's
    // view goes on the board, so the panel and the column are both kept.
    const auto show = [&board](SettingsRow::Room room, const std::function<void(SettingsColumn&)>& fill) {
        const auto panel = make<ScrollPanel>();
        const auto column = make<SettingsColumn>(panel, room);
        fill(*column);
        const int height = column->layOut({0, 0}, board.column());
        panel->setWidthAndHeight(board.column(), height);
        panel->update();
        column->activate();
        board.add(panel->view(), board.column(), height);
        board.keep(panel);
        board.keep(column);
    };
    board.row("Settings: a way on, a switch, too long a text, a warning");
    show(SettingsRow::Room::ForIcons, [&](SettingsColumn& column) {
        column.addRow({.icon = IconId::IconPerson, .title = say("Change the password"), .hasArrow = true});
        column.addRow({.icon = IconId::LockIcon, .title = say("Notifications"), .isOn = true});
        column.addRow({.icon = IconId::LockIcon, .title = say(longLabel), .hasArrow = true});
        column.addRow({.icon = IconId::LockIcon, .title = say(longLabel), .isOn = false});
        column.addRow({.icon = IconId::IconPerson, .title = say("Finance"), .isRed = true});
    });
    board.row("The same beside pictures, with lines and a caption, a line below and a number");
    show(SettingsRow::Room::ForPictures, [&](SettingsColumn& column) {
        column.addRow({.icon = IconId::LockIcon, .title = say("Notifications"), .isOn = true});
        column.addLine();
        column.addCaption(say("Finance"));
        column.addLine();
        // Gives an avatar 0.7 of a finger across.
        const double radius = Config::fingers(0.35);
        column.addRow({.picture = PersonAvatar::draw({.radius = radius, .name = say("Anna")}),
            .title = say("Anna"),
            .subtitle = Lang::textOwner,
            .hasArrow = true});
        column.addRow({.icon = IconId::IconPerson, .title = say(longLabel), .rightText = "12", .hasArrow = true});
        column.addRow({.title = say("Change the password")});
    });
}

// --- Fields ---

void dropDowns(GalleryBoard& board)
{
    board.row("Closed fields: nothing chosen, a text, a long one");
    // Generic, so that DDButton and DDAccountButton both go through it. A field takes the full
    // column, which puts the next one on a new line.
    const auto add = [&board](const auto& field) {
        field->setSize(board.column(), Config::fingers(0.8));
        field->activate();
        board.add(field);
    };
    add(make<DDButton>(nullptr));
    add(make<DDButton>(nullptr, say("Finance")));
    add(make<DDButton>(nullptr, say(longLabel)));
    const QJsonObject account {{"ACCOUNT_NUMBER", "1234567890123"}, {"BALANCE", "93250.75"}, {"CURRENCY", "CHF"}};
    // A copy with one more key, so the two objects differ in nothing but the IBAN.
    QJsonObject iban = account;
    iban["IBAN"] = "CH9300762011623852957";
    // Two styles with four values make eight fields: null, a plain text, an account without an
    // IBAN and one with it.
    for (const auto style : {DDAccountButton::STYLE_DEFAULT, DDAccountButton::STYLE_1}) {
        board.row(style == DDAccountButton::STYLE_1 ? "Accounts, underlined" : "Accounts: none, a text, two kinds");
        for (const QJsonValue& value :
            {QJsonValue(QJsonValue::Null), QJsonValue(say(longLabel)), QJsonValue(account), QJsonValue(iban)})
            add(make<DDAccountButton>(nullptr, value, style));
    }
}

void payMessages(GalleryBoard& board)
{
    board.row("Payment message: none, short, of three lines, longer");
    const QString sentence = say("The bank keeps what is said and written here for as long as the law asks for it.");
    // The third text has its own line breaks, while the last is one sentence twice over and has to
    // be wrapped to fit.
    for (const QString& text : {QString(""), say("Finance"), QString("1\n2\n3"), sentence + " " + sentence}) {
        const auto box = make<PayMessagePreviewBox>();
        box->setEmptyLabelText(Lang::addYourDescription);
        box->setTextValue(text);
        // The width is set after the text and before the board reads the box's height.
        box->setViewWidth(board.column());
        board.add(box);
    }
}

// The sections are stacked in this order. The taps of the floating buttons are released again,
// while the presses of the two later sections are held.
const GalleryPage buttonsPage {"buttons", [](GalleryBoard& board) {
                                   floatingButtons(board);
                                   bitmapButtons(board);
                                   roundedButtons(board);
                               }};
const GalleryPage rowsPage {"rows", [](GalleryBoard& board) {
                                switches(board);
                                groupLists(board);
                            }};
// One function fills this page by itself, so it is passed directly without a lambda around it.
const GalleryPage settingsPage {"settings", &settings};
const GalleryPage dropDownsPage {"dropdowns", [](GalleryBoard& board) {
                                     dropDowns(board);
                                     payMessages(board);
                                 }};
}
