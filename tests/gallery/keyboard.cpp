/*
 * Fills two gallery pages with screens of the app: emoji, stickers and attachments on one, the
 * invoice and puzzle dialogs and a puzzle game on the other. A function writes a caption row and
 * then adds its widgets under it, so the order of the calls in a page's lambda is the order on the
 * board. The screens go through open(), which sizes, fills, clips and activates them, while the
 * game is set up and placed by hand.
 */
#include "Config.h"
#include "gui/puzzle/PuzzleGame.h"
#include "openScreen.h"
#include "screens/dialogs/ScreenAddInvoiceDialog.h"
#include "screens/dialogs/ScreenAddPuzzleDialog.h"
#include "screens/keyboardScreens/SmilesScreen.h"
#include "screens/keyboardScreens/StickersScreen.h"
#include "screens/keyboardScreens/attachScreen/AttachGiftScreen.h"
#include "screens/keyboardScreens/attachScreen/AttachScreen.h"
#include "screens/keyboardScreens/attachScreen/AttachVoiceScreen.h"
#include "sys/assets/makeIcon.h"

namespace {
// Worked out on each call, so the finger size is read while a page is being filled and not when
// the static page objects are built.
int panelHeight() { return 4 * Config::FINGER_SIZE(); }

void cells(GalleryBoard& board)
{
    board.row("Emoji and stickers");
    open<SmilesScreen>(board, nullptr, panelHeight());
    open<StickersScreen>(board, nullptr, panelHeight());
}

void attachments(GalleryBoard& board)
{
    board.row("Attachments, gifts, voice");
    open<AttachScreen>(board, nullptr, panelHeight());
    open<AttachGiftScreen>(board, nullptr, panelHeight());
    open<AttachVoiceScreen>(board, nullptr, panelHeight());
}

void composers(GalleryBoard& board)
{
    board.row("What others are to pay for");
    const auto invoice = make<InvoiceDialogData>();
    invoice->title = say("Invoice");
    invoice->currency = "EUR";
    invoice->buttons = {say("Send"), say("Cancel")};
    // The data has to be complete by now, because open() hands it to initScreen() before it
    // activates the dialog.
    open<ScreenAddInvoiceDialog>(board, invoice, Config::fingers(6));
    const auto puzzle = make<PuzzleDialogData>();
    puzzle->title = say("Puzzle");
    puzzle->amount = "2.50";
    puzzle->currency = "EUR";
    puzzle->image = drawIcon(IconId::Gift_25, 600, 600);
    puzzle->buttons = {say("Send"), say("Cancel")};
    open<ScreenAddPuzzleDialog>(board, puzzle, Config::fingers(9));
}

void puzzle(GalleryBoard& board)
{
    board.row("A puzzle");
    const auto game = make<PuzzleGame>();
    game->setTitle(say("Puzzle"));
    game->show();
    game->setupGame("gallery", ImageUse(drawIcon(IconId::Gift_25, 900, 900)), {3, 4, 6});
    game->activate();
    board.add(game, board.column(), board.column());
    game->setSize(board.column(), board.column());
}

const GalleryPage keyboard {"keyboard", [](GalleryBoard& board) {
                                cells(board);
                                attachments(board);
                            }};

const GalleryPage prices {"prices", [](GalleryBoard& board) {
                              composers(board);
                              puzzle(board);
                          }};
}
