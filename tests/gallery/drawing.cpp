/*
 * Draws samples of texts, boxes, buttons, settings rows, shapes and icons, to be looked at side by
 * side. The sample functions open a row on the board with a caption, fill a look struct, call a
 * drawing helper and add the result; the GalleryPage objects at the end join these functions to
 * page names. Look structs are changed step by step between samples, so moving a line changes what
 * the later ones show.
 */
#include "Config.h"
#include "Gallery.h"
#include "gui/lightbox/UI.h"
#include "sys/assets/makeIcon.h"
#include "sys/theme/AppTheme.h"

namespace {
double fingers(double count) { return count * Config::FINGER_SIZE(); }

// The size is cut, not rounded, to whole units and used for both sides: 22.5 gives a square of 22.
// Each call makes a new Picture, so setting a position on one does not move another.
std::shared_ptr<Picture> icon(IconId id, double size, std::optional<Rgb> colour = {})
{
    return make<Picture>(makeIcon(id, int(size), int(size), colour));
}

// --- Texts ---

void labels(GalleryBoard& board)
{
    board.row("Text: as wide as itself, of a given width, cut, slanted, wrapped");
    const TextLook look {
        .text = say("Grey foxes jump"),
        .width = fingers(2.6),
        .height = fingers(0.5),
        .multiline = false,
        .fontSize = fingers(0.28),
        .backgroundColor = AppTheme::GREY_SEMI_LIGHT,
    };
    board.add(UI::renderText(look));
    TextLook other = look;
    other.autoSize = AutoSize::Center;
    board.add(UI::renderText(other));
    other.autoSize = AutoSize::None;
    other.truncate = true;
    other.width = fingers(1.5);
    board.add(UI::renderText(other));
    // Copied afresh, as the struct still has the narrow width and the cut from the sample above;
    // without this the slanted text would be cut too.
    other = look;
    other.isItalic = true;
    board.add(UI::renderText(other));
    other = look;
    other.width = fingers(1.5);
    other.multiline = true;
    other.wordWrap = true;
    board.add(UI::renderText(other));

    board.row("The largest size that fits a height: half a finger, one finger");
    // Only the height differs between the passes. The font size of 0.8 finger and the last
    // argument of 0.27 finger stay, so a change in the letters comes from the height alone.
    for (const double height : {0.5, 1.0}) {
        board.add(UI::renderTextByHeightWithMinMaxFontSize(
            {
                .text = say("Maria Magdalena von Habsburg"),
                .width = fingers(2.9),
                .height = fingers(height),
                .fontSize = fingers(0.8),
                .wordWrap = true,
                .backgroundColor = AppTheme::GREY_SEMI_LIGHT,
            },
            fingers(0.27)));
    }

    board.row("With a shadow: plain, bold markup, underlined, hidden");
    TextLook shadowed {
        .text = say("Balance"),
        .width = fingers(1.3),
        .multiline = false,
        .fontSize = fingers(0.3),
        .textColor = 0x84251B,
        .backgroundColor = AppTheme::RED_MEDIUM,
    };
    const TextShadow shadow {.shadowColor = AppTheme::WHITE, .lineColor = AppTheme::WHITE, .solid = 2};
    board.add(UI::renderTextShadowed(shadowed, shadow));
    board.add(UI::renderTextShadowedUnderline(shadowed, shadow));
    shadowed.isPass = true;
    board.add(UI::renderTextShadowedUnderline(shadowed, shadow));
    shadowed.text = "<b>" + say("Balance") + "</b>";
    board.add(UI::renderHtmlTextShadowed(shadowed, shadow));
}

void planes(GalleryBoard& board)
{
    board.row("Text on a box: wrapped, with an icon, a chip, without a box");
    TextLook look {
        .text = say("Delivery to the address of the contract"),
        .width = fingers(2.6),
        .align = Align::Left,
        .fontSize = fingers(0.25),
        .wordWrap = true,
        .textColor = AppTheme::GREY_DARK,
        .backgroundColor = AppTheme::GREY_LIGHT,
    };
    TextPlane plane {
        .borderColor = AppTheme::GREY_MEDIUM,
        .borderRadius = fingers(0.2),
        .borderThickness = 2,
        .paddingH = fingers(0.15),
        .paddingV = fingers(0.1),
    };
    board.add(UI::renderTextPlane(look, plane));
    plane.icon = icon(IconId::LockIcon, fingers(0.3));
    // These offsets repeat paddingH and paddingV of the plane, so the icon begins at the corner
    // where the padding ends. Change the paddings and these numbers together.
    plane.icon->setPosition(fingers(0.15), fingers(0.1));
    board.add(UI::renderTextPlane(look, plane));
    // One plain unit, not a finger. Wrapping has to go off with it, since a line one unit wide has
    // no room for a word.
    look.width = 1;
    look.text = say("Chip");
    look.wordWrap = false;
    plane.isIconCenter = true;
    board.add(UI::renderTextPlane(look, plane));
    look.isTransparent = true;
    board.add(UI::renderTextPlane(look, plane));

    board.row("Labels of rows: plain, with an icon, between two icons");
    const TextLook label {
        .text = say("Notifications of this chat"),
        .width = double(board.column()),
        .height = fingers(0.7),
        .multiline = false,
        .align = Align::Left,
        .autoSize = AutoSize::None,
        .fontSize = fingers(0.34),
        .textColor = AppTheme::GREY_DARK,
    };
    RowFrame row {.paddingV = fingers(0.15)};
    board.add(UI::renderSettingsText(label, row));
    row.icon = icon(IconId::LockIcon, fingers(0.3));
    board.add(UI::renderSettingsText(label, row));
    row.icon2 = icon(IconId::IconArrowRight, fingers(0.3));
    board.add(UI::renderSettingsTextAdvanced(label, row));
}

void titles(GalleryBoard& board)
{
    board.row("Titles of bars: short, cut; of dialogs");
    for (const char* text : {"Chats", "Settings of the channel and its members"}) {
        // The title gets one finger less than the plate, so red ground stays free beside it: a
        // column of 400 and a finger of 80 leave 320 for the text.
        const auto bar = plate(board.column(), Config::TOP_BAR_HEIGHT(), AppTheme::RED_MEDIUM);
        bar->addChild(make<Picture>(UI::renderTopBarTitle(say(text), board.column() - fingers(1))));
        board.add(bar);
    }
    board.add(UI::renderTopBarDialogTitle(say("Settings of the channel and its members"), board.column() - fingers(1)));
}

// --- Buttons and rows ---

void raisedButtons(GalleryBoard& board)
{
    board.row("Raised buttons: plain, with an icon, as wide as the content, above the home indicator");
    ButtonLook look {
        .text = say("Continue"),
        .width = fingers(2.6),
        .height = fingers(0.85),
        .textColor = AppTheme::WHITE,
        .fillColor = AppTheme::RED_MEDIUM,
        .sideColor = AppTheme::RED_DARK,
        .borderRadius = fingers(0.1),
        .fontSize = fingers(0.28),
        .icon = icon(IconId::IconSend, fingers(0.35), AppTheme::WHITE),
        .horizontalPadding = fingers(0.3),
    };
    // The look already holds an icon here; the plain sample comes from calling renderButton(), not
    // from an empty icon field.
    board.add(UI::renderButton(look));
    board.add(UI::renderButtonWithIcon(look));
    look.autoSize = true;
    board.add(UI::renderButtonWithIcon(look));
    // Takes back the setting of the sample above, so that the width of 2.6 fingers counts again
    // for the last button.
    look.autoSize = false;
    look.icon = nullptr;
    look.bottomOffset = fingers(0.3);
    board.add(UI::renderButtonWithIcon(look));
}

void flatButtons(GalleryBoard& board)
{
    board.row("Flat buttons: with a border, a drop-down, the pair of a dialog, with an icon");
    const FlatButtonLook look {
        .text = say("Continue"),
        .width = fingers(2.6),
        .height = fingers(0.8),
        .borderRadius = fingers(0.2),
    };
    board.add(UI::renderButtonOld(look));
    board.add(UI::renderDropdownButton(look));
    DialogButtonLook pair {
        .text = say("Cancel"),
        .width = fingers(2),
        .height = fingers(0.8),
        .textColor = 0x1381F9,
        .fillColor = 0xDEDEDE,
        .borderColor = 0xB1B1B1,
        .bottomLeftRadius = fingers(0.3),
    };
    board.add(UI::renderDialogButton(pair));
    // Moves the 0.3 finger radius from the left corner to the right one and the unset radius the
    // other way, so one look serves both halves of the pair.
    std::swap(pair.bottomLeftRadius, pair.bottomRightRadius);
    board.add(UI::renderDialogButton(pair));
    board.add(UI::renderIconButton({
        .icon = icon(IconId::PhotoIcon, fingers(0.4), AppTheme::WHITE),
        .width = fingers(0.8),
        .height = fingers(0.8),
        .fillColor = AppTheme::RED_MEDIUM,
        .borderColor = AppTheme::RED_DARK,
    }));

    board.row("Locks, check boxes");
    board.add(UI::renderLockButton(fingers(0.6), fingers(0.6)));
    board.add(UI::renderUnlockButton(fingers(0.6), fingers(0.6)));
    board.add(UI::renderLockButtonRound(fingers(0.8), AppTheme::GREY_SEMI_LIGHT));
    board.add(UI::renderCheckBox({}));
    board.add(UI::renderCheckBox({.check = true, .backgroundColor = AppTheme::WHITE}));
}

void settingsRows(GalleryBoard& board)
{
    board.row("Settings rows: title, with all there can be, cut");
    const double size = fingers(0.34);
    SettingsRowLook look {
        .width = double(board.column()),
        .height = fingers(1),
        .title = {say("Leave the chat"), AppTheme::RED_MEDIUM, size},
        .iconPosition = fingers(0.4),
        .textPosition = fingers(1),
        .iconLeft = icon(IconId::LockIcon, fingers(0.4)),
    };
    board.add(UI::renderSettingsButtonCustomPositions(look));
    look.title = {say("Members"), AppTheme::GREY_DARK, size};
    look.subtitle = TextFieldSettings {say("You are the owner"), AppTheme::GREEN_MEDIUM, fingers(0.24)};
    look.rightText = TextFieldSettings {"128", AppTheme::GREY_MEDIUM, size};
    look.iconRight = icon(IconId::IconArrowRight, fingers(0.25));
    board.add(UI::renderSettingsButtonCustomPositions(look));
    look.title.text = say("Settings of the channel and its members");
    // Goes through the subtitle set for the row before, so it must stay after that line. Only the
    // text is replaced; the colour and the size remain.
    look.subtitle->text = say("You are the owner") + ", " + say("Settings of the channel and its members");
    board.add(UI::renderSettingsButtonCustomPositions(look));
}

// --- Shapes ---

void shapes(GalleryBoard& board)
{
    board.row("Corners: a radius for each, left and right, superellipses of three radii, a picture in one");
    const double side = fingers(1);
    // Runs the given function at once on the graphics of a new Sprite, then adds the sprite. As
    // the function is not stored, it may hold references to local values such as the loop's
    // radius.
    const auto add = [&board](const auto& draw) {
        const auto shape = make<Sprite>();
        draw(shape->graphics());
        board.add(shape);
    };
    // Three corners get 0.1, 0.3 and 0.5 of the side and the fourth keeps its default, so a mix-up
    // of corners can be seen.
    add([side](Graphics& graphics) {
        UI::drawRoundRect(graphics,
            {.color = AppTheme::GREY_SEMI_LIGHT,
                .width = side,
                .height = side,
                .topRight = side * 0.1,
                .bottomLeft = side * 0.3,
                .bottomRight = side * 0.5,
                .thick = 1});
    });
    add([side](Graphics& graphics) {
        UI::drawSegmentRoundRect(graphics, AppTheme::GREEN_MEDIUM, side, side, side / 4, 0);
    });
    // A share of the side, not a length: with a side of 80 the radii are 0, 20 and 40. Half the
    // side is the largest at which two corners still fit along one edge.
    for (const double radius : {0.0, 0.25, 0.5})
        add([&](Graphics& graphics) {
            UI::drawRoundRectSuperEllipse(graphics, {0, 0, side, side}, side * radius, {.color = AppTheme::RED_MEDIUM});
        });
    board.add(UI::drawAssetToRoundRect(icon(IconId::EmptyAvatar, side), int(side)));

    board.row("Lines of a thickness of 2 and 6, underline of an input, rounded and half clear, tinted");
    for (const double thickness : {2.0, 6.0}) {
        const auto line = make<Picture>(UI::getHorizontalLine(thickness));
        line->setWidth(side);
        board.add(line);
    }
    board.add(UI::drawInputUnderLine(AppTheme::GREY_MEDIUM, int(side), int(side / 6), 2));
    board.add(UI::drawRoundedSqareBitmap(AppTheme::RED_MEDIUM, int(side), int(side / 2), side / 5, 0.5));
    const auto tinted = icon(IconId::FlagEUR, side / 2);
    UI::colorize(*tinted, AppTheme::GREEN_MEDIUM);
    board.add(tinted);

    board.row("Ground with bands, a repeated picture, a picture that covers an area");
    board.add(UI::getTopBarLayeredBitmapData({
        .width = int(side),
        .height = int(side),
        .topOffset = int(side / 4),
        .bottomOffset = int(side / 8),
        .baseColor = AppTheme::GREY_SEMI_LIGHT,
        .topColor = AppTheme::RED_MEDIUM,
        .bottomColor = AppTheme::GREY_DARK,
    }));
    // Made with makeIcon() and not with icon(), since the three calls below take the image itself
    // and not a Picture. Set edge to edge, it would fit 8 times across and 4 times down the first
    // area.
    const auto flag = makeIcon(IconId::FlagCHF, int(side / 4), int(side / 4));
    board.add(UI::renderPlaneWidthLogo(int(2 * side), int(side), flag));
    board.add(UI::renderPlaneWidthLogo(int(2 * side), int(side), flag, 1.5, side / 8));
    board.add(UI::drawAreaCentered(*flag, int(side), int(side / 2)));
}

// --- Icons ---

void icons(GalleryBoard& board)
{
    const double size = fingers(0.6);
    board.row("Icon strip, empty avatar");
    for (const int frame : {12, 14, 15, 16, 17, 19, 20}) {
        // Some are white.
        const auto ground = plate(size, size, AppTheme::GREY_DARK);
        ground->addChild(make<Picture>(UI::getIconByFrame(frame, size, size)));
        board.add(ground);
    }
    board.add(UI::getEmptyAvatarBitmapData(size, size));

    board.row("Kinds of payments");
    for (const char* type : {"reverse fee", "Transfer fee", "deposit", "withdrawal", "transaction", "internal transfer",
             "incoming transfer", "outgoing transfer", "order of prepaid card", "refund", "debit", "credit"})
        board.add(icon(UI::getIconByType(type), size));

    board.row("Currencies, the last one unknown");
    // The last entry is "eur" in small letters. The caption counts it as unknown although "EUR"
    // stands first in the list, so the case of the letters matters in this row.
    for (const char* code : {"EUR", "CHF", "USD", "GBP", "AUD", "CAD", "PLN", "RUB", "JPY", "CNH", "DKK", "SEK", "NOK",
             "SGD", "HKD", "MXN", "NZD", "TRY", "ZAR", "RON", "ILS", "CHZ", "HUF", "eur"})
        board.add(icon(UI::getFlagByCurrency(code), size));

    board.row("Letter avatars");
    int i = 0;
    for (const char* letter : {"A", "W", "Й", "Щ", "g"}) {
        // Takes the two helpers by turns: A, Й and g go to the first, W and Щ to the second. The
        // choice compiles only while both have matching signatures. The colour depends on the
        // letter, not on its place in the list.
        const auto draw = i++ % 2 == 0 ? &UI::renderLetterAvatar : &UI::renderLetterAvatar2;
        board.add(draw(letter, fingers(0.4), fingers(0.5), AppTheme::getColorFromPallete(letter)));
    }
}

// The whole table, but for the backgrounds; what is white shows on grey.
void pictures(GalleryBoard& board)
{
    const double size = fingers(0.9);
    board.row("All pictures");
    // Goes by the numbers of the enum: it skips 0 and stops before CHAT_BACK_1. A picture inserted
    // between them shows up here by itself, one placed after CHAT_BACK_1 does not.
    for (int id = 1; id < int(IconId::CHAT_BACK_1); ++id) {
        const auto ground = plate(size, size, AppTheme::GREY_SEMI_LIGHT);
        if (iconColour(IconId(id)) == int(AppTheme::WHITE))
            ground->graphics().fillRect(0, 0, size, size, AppTheme::GREY_DARK);
        ground->addChild(icon(IconId(id), size));
        board.add(ground);
    }
}

// Nothing here reads these objects, and the unnamed namespace hides their names from other files,
// so a page can become known only through what its constructor does. The language fixes no order
// of construction between files. Within a page, the order of the calls is the order of the rows.
const GalleryPage textsPage {"labels", [](GalleryBoard& board) {
                                 labels(board);
                                 planes(board);
                                 titles(board);
                             }};
const GalleryPage facesPage {"faces", [](GalleryBoard& board) {
                                 raisedButtons(board);
                                 flatButtons(board);
                                 settingsRows(board);
                             }};
const GalleryPage shapesPage {"shapes", &shapes};
const GalleryPage iconsPage {"icons", &icons};
const GalleryPage picturesPage {"pictures", &pictures};
}
